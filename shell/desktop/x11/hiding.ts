import type { Bounds } from '@/contract/window'
import { PROPERTY_CHANGES, until, type OpenDisplay } from './display'

/** Who speaks to the window manager sends to the root: it hears there what these masks name. */
const TO_MANAGER = 0x00180000

/**
 * A hidden window is withdrawn: no window manager has it any more, so that none can refuse, and none keeps a place for
 * it on the screen or in the task bar. Its states are ours to write then. The engine takes a window that is said to be
 * hidden for a minimised one, and draws nothing.
 */
export async function createHiding({ client, root, atom, now, readNumbers }: OpenDisplay) {
  const [list, type, isHidden, userTime, number] = await Promise.all(
    ['_NET_WM_STATE', 'ATOM', '_NET_WM_STATE_HIDDEN', '_NET_WM_USER_TIME', 'CARDINAL'].map(atom),
  )
  /** Each stay out of sight has an object of its own: who waits for the end of one must not end the next. */
  const hidden = new Map<number, object>()
  const writeStates = (window: number, states: number[]) =>
    client.ChangeProperty(0, window, list!, type!, 32, states)

  // A window manager clears the states when it lets go of the window, be it ever so late.
  client.on('event', async (event: { name: string; wid: number; atom: number }) => {
    if (event.name !== 'PropertyNotify' || event.atom !== list || !hidden.has(event.wid)) return
    const states = await readNumbers(event.wid, '_NET_WM_STATE')
    if (hidden.has(event.wid) && !states.includes(isHidden!)) writeStates(event.wid, [isHidden!])
  })

  return {
    hide(window: number) {
      hidden.set(window, {})
      client.ChangeWindowAttributes(window, { eventMask: PROPERTY_CHANGES })
      client.UnmapWindow(window)
      // One that is minimised is unmapped already: this tells in any case.
      const news = { name: 'UnmapNotify', event: root, wid: window, fromConfigure: false } as const
      client.SendEvent(root, 0, TO_MANAGER, news)
      writeStates(window, [isHidden!])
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
      writeStates(window, states)
      // One that seems to come from an earlier time is announced, and not brought forward.
      client.ChangeProperty(0, window, userTime!, number!, 32, [time])
      client.MapWindow(window)
    },
  }
}
