import type { Protocol } from 'devtools-protocol'
import type { Bounds } from '@/contract/window'
import type { Session } from '../engine/connection'

type Screen = Pick<
  Protocol.Emulation.ScreenInfo,
  'availLeft' | 'availTop' | 'availWidth' | 'availHeight'
>

/** At the upper right corner of every window; as much of it as must be seen. */
const BUTTONS = { width: 24, height: 24 }

const roomOf = ({ availLeft, availTop, availWidth, availHeight }: Screen): Bounds => ({
  x: availLeft,
  y: availTop,
  width: availWidth,
  height: availHeight,
})

/** Older engines know it in a page only, whose process has to come up first. */
async function askPage({ send }: Session) {
  const expression = `(({ availLeft, availTop, availWidth, availHeight }) => ({
    availLeft, availTop, availWidth, availHeight
  }))(screen)`
  const { result } = await send('Runtime.evaluate', { expression, returnByValue: true })
  return result.value as Screen
}

function overlap(a: Bounds, b: Bounds) {
  const along = (start: 'x' | 'y', size: 'width' | 'height') =>
    Math.min(a[start] + a[size], b[start] + b[size]) - Math.max(a[start], b[start])
  return Math.max(along('x', 'width'), 0) * Math.max(along('y', 'height'), 0)
}

/** Where a window stands in the middle of a room; it is never larger. */
export function middleOf(room: Bounds, size: Pick<Bounds, 'width' | 'height'>): Bounds {
  const width = Math.min(size.width, room.width)
  const height = Math.min(size.height, room.height)
  return {
    x: room.x + Math.round((room.width - width) / 2),
    y: room.y + Math.round((room.height - height) / 2),
    width,
    height,
  }
}

export type Screens = Awaited<ReturnType<typeof followScreens>>

/** The room that each screen has for windows. Screens come and go while the terminal runs. */
export async function followScreens({ send }: Session, page: Session) {
  const ask = () =>
    send('Emulation.getScreenInfos').then(({ screenInfos }) =>
      screenInfos.toSorted((a, b) => Number(b.isPrimary) - Number(a.isPrimary)).map(roomOf),
    )
  const atStart = await ask().catch(async () => [roomOf(await askPage(page))])
  const rooms = () => ask().catch(() => atStart)

  return {
    /** The room around a window: that of the screen which shows most of it, else that of the main one. */
    async around(targetId: string) {
      const [all, place] = await Promise.all([
        rooms(),
        // It may have closed.
        send('Browser.getWindowForTarget', { targetId }).catch(() => undefined),
      ])
      const { left: x = 0, top: y = 0, width = 0, height = 0 } = place?.bounds ?? {}
      const shown = (room: Bounds) => overlap(room, { x, y, width, height })
      return all.reduce((best, room) => (shown(room) > shown(best) ? room : best))
    },
    /** Whether the user could close a window that stands there: its screen may have gone. */
    async showButtons({ x, y, width }: Bounds) {
      const buttons = { x: x + width - BUTTONS.width, y, ...BUTTONS }
      return (await rooms()).some((room) => overlap(room, buttons) > 0)
    },
  }
}
