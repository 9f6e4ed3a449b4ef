import type { Bounds, WindowOptions } from '@/contract/window'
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
  /** Cancels all questions for files; answers whether there were any. */
  cancelQuestions(): boolean
}

interface Parts extends DesktopSetup {
  page: Page
  frame: Frame
  zoom: Zoom
  isDestroyed(): boolean
}

/** All pixels of the screen that the bounds touch, as the engine counts them. */
function inPixels({ x, y, width, height }: Bounds, ratio: number): Bounds {
  const [left, top] = [Math.floor(x * ratio), Math.floor(y * ratio)]
  return {
    x: left,
    y: top,
    width: Math.ceil((x + width) * ratio) - left,
    height: Math.ceil((y + height) * ratio) - top,
  }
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
  if (owner) native?.belongTo(owner)
  if (options.alwaysOnTop) native?.setOnTop(true)
  if (options.focusable === false) native?.refuseFocus()

  async function pointerOf(press: Press, ratio: number) {
    const point = await parts.manager?.heldPointer()
    if (held !== press) return
    return point && { x: point.x / ratio, y: point.y / ratio }
  }

  async function findPlace() {
    const hasPlace =
      frame.hasNewBounds() || (frame.wasShown() && (await screens.showButtons(frame.getBounds())))
    if (!hasPlace) frame.setBounds(middleOf(await screens.around(host), frame.getBounds()))
  }

  /** Whoever types elsewhere by now, such as during a slow start, goes on there. */
  const offer = () => void page.session.send('Page.bringToFront').catch(() => undefined)

  /** Tells the page what frame it has; without a display it keeps its own buttons. */
  const tellPage = () =>
    page.call(SET_FRAME, !headless && !isFrameless, isFrameless && frame.hasEdges())

  async function show() {
    const turn = ++turns
    const isLate = () => turn !== turns || parts.isDestroyed()
    if (!frame.isVisible()) {
      await frame.learned()
      if (host !== targetId) await findPlace()
      if (native) {
        const place = inPixels(frame.getBounds(), await screens.pixelRatio(targetId))
        if (isLate()) return
        await native.show(place, frame.isMaximized())
        if (!isLate()) await frame.putBack()
      }
      if (isLate()) return
    }
    frame.show()
    if (options.focusable !== false) offer()
  }

  function focus() {
    native?.focus()
    offer()
  }

  return {
    tellPage,
    show,
    focus,
    hide() {
      turns += 1
      if (!native) return frame.hide()
      frame.taken()
      native.hide()
    },
    async maximize() {
      frame.maximize()
      if (!frame.isVisible()) await show()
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
    async moveTop({ mayTakeKeyboard = false } = {}) {
      const hadQuestion = mayTakeKeyboard && parts.cancelQuestions()
      await native?.moveTop()
      // The keyboard would stay with a question that is gone.
      if (native ? !hadQuestion : !mayTakeKeyboard) return
      await show()
      focus()
    },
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
