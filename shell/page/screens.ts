import type { Protocol } from 'devtools-protocol'
import type { Bounds } from '@/contract/window'
import type { Session } from '../engine/connection'

type Screen = Pick<
  Protocol.Emulation.ScreenInfo,
  'availLeft' | 'availTop' | 'availWidth' | 'availHeight' | 'devicePixelRatio'
>

/** The part at the upper right corner of every window that must be seen. */
const BUTTONS = { width: 24, height: 24 }

/** What stays free of a room: a new window as wide or as high as that is a maximised one for KDE, which shrinks it. */
const FREE = 8

const roomOf = ({ availLeft, availTop, availWidth, availHeight }: Screen): Bounds => ({
  x: availLeft,
  y: availTop,
  width: availWidth,
  height: availHeight,
})

/** Asks a page for the screen: older engines know it only there, and the page's process has to come up first. */
async function askPage({ send }: Session) {
  const expression = `(({ availLeft, availTop, availWidth, availHeight }) => ({
    availLeft, availTop, availWidth, availHeight, devicePixelRatio
  }))(screen)`
  const { result } = await send('Runtime.evaluate', { expression, returnByValue: true })
  return result.value as Screen
}

function overlap(a: Bounds, b: Bounds) {
  const along = (start: 'x' | 'y', size: 'width' | 'height') =>
    Math.min(a[start] + a[size], b[start] + b[size]) - Math.max(a[start], b[start])
  return Math.max(along('x', 'width'), 0) * Math.max(along('y', 'height'), 0)
}

/** Where a window stands in the middle of a room, which it never fills. */
export function middleOf(room: Bounds, size: Pick<Bounds, 'width' | 'height'>): Bounds {
  const width = Math.min(size.width, room.width - FREE)
  const height = Math.min(size.height, room.height - FREE)
  return {
    x: room.x + Math.round((room.width - width) / 2),
    y: room.y + Math.round((room.height - height) / 2),
    width,
    height,
  }
}

export type Screens = Awaited<ReturnType<typeof followScreens>>

/** The screens of the computer. They come, go and change their scale while the terminal runs. */
export async function followScreens({ send }: Session, page: Session) {
  const ask = () =>
    send('Emulation.getScreenInfos').then(({ screenInfos }): Screen[] =>
      screenInfos.toSorted((a, b) => Number(b.isPrimary) - Number(a.isPrimary)),
    )
  const atStart = await ask().catch(async () => [await askPage(page)])
  const screens = () => ask().catch(() => atStart)

  /** The screen that shows most of a window, else the main one. */
  async function screenOf(targetId: string) {
    const [all, place] = await Promise.all([
      screens(),
      // The window may have closed.
      send('Browser.getWindowForTarget', { targetId }).catch(() => undefined),
    ])
    const { left: x = 0, top: y = 0, width = 0, height = 0 } = place?.bounds ?? {}
    const shown = (screen: Screen) => overlap(roomOf(screen), { x, y, width, height })
    return all.reduce((best, screen) => (shown(screen) > shown(best) ? screen : best))
  }

  return {
    /** The room for windows on the main screen. */
    main: async () => roomOf((await screens())[0]!),
    /** The room for windows on the screen of this one. */
    around: async (targetId: string) => roomOf(await screenOf(targetId)),
    /** Pixels of the screen to one of the window. */
    pixelRatio: async (targetId: string) => (await screenOf(targetId)).devicePixelRatio,
    /** Whether the user could close a window that stands there: its screen may have gone. */
    async showButtons({ x, y, width }: Bounds) {
      const buttons = { x: x + width - BUTTONS.width, y, ...BUTTONS }
      return (await screens()).some((screen) => overlap(roomOf(screen), buttons) > 0)
    },
  }
}
