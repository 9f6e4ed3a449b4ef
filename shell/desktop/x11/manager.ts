import type { WindowManager } from '../types'
import { ask, openDisplay } from './display'
import { createKeys } from './keys'
import { followWindows } from './windows'

const MAIN_BUTTON = 0x100

/** Nothing else takes a hidden window from the screen. */
const NEEDED =
  'This display has no window manager: empty windows will cover the terminal. Please start one, such as openbox.'

/** Speaks to the window manager of the display, about the windows of one process. */
export async function openWindowManager(pid: number): Promise<WindowManager | undefined> {
  const display = await openDisplay()
  const { client, root } = display
  const close = () => client.terminate()
  if (!(await display.readNumbers(root, '_NET_SUPPORTING_WM_CHECK')).length) {
    console.warn(NEEDED)
    close()
    return undefined
  }
  return {
    ...(await followWindows(display, pid)),
    async heldPointer() {
      const pointer = await ask<{ rootX: number; rootY: number; keyMask: number }>((reply) =>
        client.QueryPointer(root, reply),
      )
      return pointer.keyMask & MAIN_BUTTON ? { x: pointer.rootX, y: pointer.rootY } : undefined
    },
    ...createKeys(display),
    close,
  }
}
