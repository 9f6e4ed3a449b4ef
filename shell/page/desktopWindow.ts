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

interface Scale {
  zoom: Zoom
  /** Pixels of the screen to one of the window. */
  pixelRatio(): Promise<number>
}

/** A window on the desktop. Where the system's frame can be taken away, this does what the frame did. */
export function putOnDesktop(page: Page, frame: Frame, setup: DesktopSetup & Scale) {
  const { options, headless, manager, native, zoom, pixelRatio } = setup
  const isFrameless = !!native && options.frame === false
  let held: Press | undefined

  native?.setFrame(!isFrameless)
  if (options.alwaysOnTop) native?.setOnTop(true)
  if (options.focusable === false) native?.refuseFocus()

  async function pointerOf(press: Press, ratio: number) {
    const point = await manager?.heldPointer()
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
      const ratio = await pixelRatio()
      const grip = { ...press, down: press.down * zoom.factor() }
      await pull(frame, grip, () => pointerOf(press, ratio))
    },
    release: () => (held = undefined),
    /** The engine moves no hidden window: it would come up where it was, and jump. */
    async moveHidden() {
      const place = frame.newPlace()
      if (!native || !place) return
      const ratio = await pixelRatio()
      native.moveTo({ x: Math.floor(place.x * ratio), y: Math.floor(place.y * ratio) })
    },
  }
}
