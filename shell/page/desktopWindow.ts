import type { WindowOptions } from '@/contract/window'
import type { NativeWindow, WindowManager } from '../desktop/types'
import type { Frame } from './frame'
import { SET_FRAME } from './injected'
import type { Page } from './page'
import { pull, type Press } from './pull'
import type { Zoom } from './zoom'

export interface DesktopSetup {
  options: WindowOptions
  headless: boolean
  manager?: WindowManager
  native?: NativeWindow
  /** That of the window which this one belongs to. */
  owner?: NativeWindow
}

/** A window on the desktop. Where the system's frame can be taken away, this does what the frame did. */
export function putOnDesktop(page: Page, frame: Frame, zoom: Zoom, setup: DesktopSetup) {
  const { options, headless, manager, native } = setup
  const isFrameless = !!native && options.frame === false
  let held: Press | undefined

  native?.setFrame(!isFrameless)
  if (options.alwaysOnTop) native?.setOnTop(true)
  if (options.focusable === false) native?.refuseFocus()

  async function pointerOf(press: Press) {
    const [point, ratio] = await Promise.all([manager?.heldPointer(), zoom.pixelRatio()])
    if (held !== press) return
    return point && { x: point.x / ratio, y: point.y / ratio }
  }

  return {
    /** Tells the page what frame it has; without a display it keeps its own buttons. */
    tellPage: () =>
      page.call(SET_FRAME, !headless && !isFrameless, isFrameless && frame.hasEdges()),
    /** The user has pressed the title or an edge. */
    async press(press: Press) {
      const isFixed = frame.isFullScreen() || (press.grip === 'title' && options.movable === false)
      if (!isFrameless || isFixed) return
      held = press
      await pull(frame, { ...press, down: press.down * zoom.factor() }, () => pointerOf(press))
    },
    release: () => (held = undefined),
    /** The engine moves no hidden window: it would come up where it was, and jump. */
    async moveHidden() {
      const place = frame.newPlace()
      if (!native || !place) return
      const ratio = await zoom.pixelRatio()
      native.moveTo({ x: Math.floor(place.x * ratio), y: Math.floor(place.y * ratio) })
    },
  }
}
