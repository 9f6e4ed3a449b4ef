/*
 * Connects to the window manager for an engine with visible windows on an X11 display; otherwise,
 * or after a failure, gives nothing.
 */
import type { Engine } from '../engine/launch'
import type { WindowManager } from './types'

/** X11 has one, also inside Wayland. */
export async function findWindowManager({
  headless,
  pid,
}: Engine): Promise<WindowManager | undefined> {
  if (headless || !pid || process.platform !== 'linux' || !process.env.DISPLAY) return
  try {
    const { openWindowManager } = await import('./x11/manager')
    // Awaited here, so that a failed connection also ends in the catch.
    return await openWindowManager(pid)
  } catch (error) {
    console.warn(`Windows keep the system's frame: ${String(error)}`)
  }
}
