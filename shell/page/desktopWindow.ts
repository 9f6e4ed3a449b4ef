import type { WindowOptions } from '@/contract/window'
import type { NativeWindow, WindowManager } from '../desktop/types'
import type { Frame } from './frame'
import type { Page } from './page'
import { pull, type Press } from './pull'
import { middleOf, type Screens } from './screens'
import { SET_FRAME } from './scripts/grips'
import type { Zoom } from './zoom'

export interface DesktopSetup {
  targetId: string
  options: WindowOptions
  headless: boolean
  screens: Screens
  /** The window beside which this one comes up, by its target; the first one's is its own. */
  host: string
  manager?: WindowManager
  native?: NativeWindow
  /** The window that this one belongs to. */
  owner?: NativeWindow
}

interface Parts extends DesktopSetup {
  page: Page
  frame: Frame
  zoom: Zoom
  isDestroyed(): boolean
}

/**
 * A window on the desktop: where it comes up, and how it stands among others. Where the system's frame can be taken
 * away, this does what the frame did.
 */
export function putOnDesktop(parts: Parts) {
  const { page, frame, zoom, targetId, options, headless, screens, host, native, owner } = parts
  const isFrameless = !!native && options.frame === false
  let held: Press | undefined
  /** Counts what the application wants: a window may be hidden again before it has come up. */
  let turns = 0

  native?.setFrame(!isFrameless)
  if (options.alwaysOnTop) native?.setOnTop(true)
  if (options.focusable === false) native?.refuseFocus()

  async function pointerOf(press: Press, ratio: number) {
    const point = await parts.manager?.heldPointer()
    if (held !== press) return
    return point && { x: point.x / ratio, y: point.y / ratio }
  }

  /** The engine moves no hidden window: it would come up where it was, and jump. */
  async function moveHidden() {
    const place = frame.newPlace()
    if (!native || !place) return
    const ratio = await screens.pixelRatio(targetId)
    native.moveTo({ x: Math.floor(place.x * ratio), y: Math.floor(place.y * ratio) })
  }

  async function findPlace() {
    const hasPlace =
      frame.newPlace() ?? (frame.wasShown() && (await screens.showButtons(frame.getBounds())))
    if (!hasPlace) frame.setBounds(middleOf(await screens.around(host), frame.getBounds()))
    await moveHidden()
  }

  const focus = () => void page.session.send('Page.bringToFront').catch(() => undefined)

  /** Tells the page what frame it has; without a display it keeps its own buttons. */
  const tellPage = () =>
    page.call(SET_FRAME, !headless && !isFrameless, isFrameless && frame.hasEdges())

  return {
    tellPage,
    focus,
    async show() {
      const turn = ++turns
      if (!frame.isVisible() && host !== targetId) {
        await findPlace()
        if (turn !== turns || parts.isDestroyed()) return
      }
      // Only a window that is up gets its owner: a window manager minimises that one with whatever belongs to it.
      if (owner) native?.belongTo(owner)
      else native?.setListed(true)
      frame.show()
      if (options.focusable !== false) focus()
    },
    hide() {
      turns += 1
      native?.setListed(false)
      frame.hide()
    },
    maximize() {
      native?.setListed(true)
      frame.maximize()
    },
    async unmaximize() {
      const room = await screens.around(targetId)
      if (!frame.isMaximized()) return
      frame.setRoom(room)
      const bounds = frame.getBounds()
      if (!(await screens.showButtons(bounds))) frame.setBounds(middleOf(room, bounds))
      frame.unmaximize()
    },
    workArea: () => screens.around(targetId),
    setAlwaysOnTop: (flag: boolean) => native?.setOnTop(flag),
    moveTop: async () => native?.moveTop(),
    setResizable(flag: boolean) {
      frame.setResizable(flag)
      tellPage()
    },
    /** The user has pressed the title or an edge. */
    async press(press: Press) {
      const isFixed = frame.isFullScreen() || (press.grip === 'title' && options.movable === false)
      if (!isFrameless || isFixed) return
      held = press
      const ratio = await screens.pixelRatio(targetId)
      const grip = { ...press, down: press.down * zoom.factor() }
      await pull(frame, grip, () => pointerOf(press, ratio))
    },
    release: () => (held = undefined),
  }
}
