import type { Bounds } from '@/contract/window'
import { until, type OpenDisplay } from './display'

/** Who speaks to the window manager sends to the root: it hears there what these masks name. */
const TO_MANAGER = 0x00180000

/**
 * A hidden window is withdrawn: no window manager has it any more, so that none can refuse, and none keeps a place for
 * it on the screen or in the task bar. Its states are ours to write then. The engine takes a window that is said to be
 * hidden for a minimised one, and draws nothing.
 */
export async function createHiding(display: OpenDisplay) {
  const { client, root, atom, now, readNumbers } = display
  const [list, type, isHidden, userTime, number] = await Promise.all(
    ['_NET_WM_STATE', 'ATOM', '_NET_WM_STATE_HIDDEN', '_NET_WM_USER_TIME', 'CARDINAL'].map(atom),
  )
  /** Each stay out of sight has an object of its own: who waits for the end of one must not end the next. */
  const hidden = new Map<number, object>()

  return {
    hide(window: number) {
      hidden.set(window, {})
      client.UnmapWindow(window)
      // One that is minimised is unmapped already: this tells in any case.
      const news = { name: 'UnmapNotify', event: root, wid: window, fromConfigure: false } as const
      client.SendEvent(root, 0, TO_MANAGER, news)
      // A window manager clears the states when it lets go of the window, be it ever so late.
      display.keep(window, list!, type!, [isHidden!])
    },
    /** Has the window manager take the window anew, at a place in pixels and with these states. */
    async show(window: number, { x, y, width, height }: Bounds, states: number[]) {
      const stay = hidden.get(window)
      if (!stay) return
      const isFree = async () => !(await readNumbers(window, 'WM_STATE'))[0]
      await until(async () => hidden.get(window) !== stay || isFree())
      const time = await now()
      if (hidden.get(window) !== stay) return
      hidden.delete(window)
      client.MoveResizeWindow(window, x, y, width, height)
      display.letGo(window, list!)
      client.ChangeProperty(0, window, list!, type!, 32, states)
      // One that seems to come from an earlier time is announced, and not brought forward.
      client.ChangeProperty(0, window, userTime!, number!, 32, [time])
      client.MapWindow(window)
    },
  }
}
