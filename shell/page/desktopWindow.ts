import type { WindowOptions } from '@/contract/window'
import type { NativeWindow, WindowManager } from '../desktop/types'
import type { Frame } from './frame'
import { SET_FRAME } from './injected'
import type { Page } from './page'
import { pull } from './pull'
import type { Zoom } from './zoom'

export interface DesktopSetup {
  options: WindowOptions
  headless: boolean
  manager?: WindowManager
  native?: NativeWindow
}

/** A window on the desktop. Where the system's frame can be taken away, this does what the frame did. */
export function putOnDesktop(page: Page, frame: Frame, zoom: Zoom, setup: DesktopSetup) {
  const { options, headless, manager, native } = setup
  const isFrameless = !!native && options.frame === false
  let isPulled = false

  if (isFrameless) native.removeFrame()
  if (options.alwaysOnTop) native?.setOnTop(true)

  async function heldPointer() {
    const [point, ratio] = await Promise.all([manager?.heldPointer(), zoom.pixelRatio()])
    return point && { x: point.x / ratio, y: point.y / ratio }
  }

  return {
    /** Tells the page what frame it has; without a display it keeps its own buttons. */
    tellPage: () =>
      page.call(SET_FRAME, !headless && !isFrameless, isFrameless && frame.hasEdges()),
    /** The user has pressed the title or an edge. */
    async press(grip: string, across: number, down: number) {
      const isFixed = frame.isFullScreen() || (grip === 'title' && options.movable === false)
      if (!isFrameless || isFixed || isPulled) return
      isPulled = true
      try {
        const start = await heldPointer()
        if (start)
          await pull(frame, { ...start, grip, across, down: down * zoom.factor() }, heldPointer)
      } finally {
        isPulled = false
      }
    },
  }
}
