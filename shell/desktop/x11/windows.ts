import { setTimeout as wait } from 'node:timers/promises'
import type { NativeWindow } from '../types'
import type { OpenDisplay } from './display'

/** Instance and class: what the task bar groups windows by. */
const CLASS = 'devuzud\0Devuzud\0'
/** Only the decorations are spoken of, and there are none. */
const NO_DECORATIONS = [2, 0, 0, 0, 0]
/** Only the input is spoken of, and it takes none. */
const NO_INPUT = [1, 0, 0, 0, 0, 0, 0, 0, 0]
const PATIENCE = 5_000

const atomNames = [
  'STRING',
  'WM_CLASS',
  'WM_HINTS',
  '_MOTIF_WM_HINTS',
  '_NET_WM_STATE',
  '_NET_WM_STATE_ABOVE',
  '_NET_WM_STATE_SKIP_PAGER',
  '_NET_WM_STATE_SKIP_TASKBAR',
] as const

/** Answers how to take charge of the next window of a process. `onWindow` hears of each. */
export async function followWindows(
  display: OpenDisplay,
  pid: number,
  onWindow: (window: number) => void,
) {
  const { client, root, readNumbers } = display
  const atoms = Object.fromEntries(
    await Promise.all(atomNames.map(async (name) => [name, await display.atom(name)])),
  ) as Record<(typeof atomNames)[number], number>
  const seen = new Set<number>()

  /** The list has the youngest window last. */
  async function findNew() {
    for (const window of (await readNumbers(root, '_NET_CLIENT_LIST')).reverse()) {
      if (seen.has(window)) continue
      seen.add(window)
      if ((await readNumbers(window, '_NET_WM_PID'))[0] === pid) return window
    }
  }

  function takeCharge(window: number): NativeWindow {
    const setStates = (flag: boolean, one: number, other = 0) =>
      client.SendClientMessage(root, window, atoms._NET_WM_STATE, 32, [Number(flag), one, other, 1])
    const setHints = (kind: number, hints: number[]) =>
      client.ChangeProperty(0, window, kind, kind, 32, hints)
    client.ChangeProperty(0, window, atoms.WM_CLASS, atoms.STRING, 8, CLASS)
    onWindow(window)
    return {
      removeFrame: () => setHints(atoms._MOTIF_WM_HINTS, NO_DECORATIONS),
      refuseFocus: () => setHints(atoms.WM_HINTS, NO_INPUT),
      setListed: (flag) =>
        setStates(!flag, atoms._NET_WM_STATE_SKIP_TASKBAR, atoms._NET_WM_STATE_SKIP_PAGER),
      setOnTop: (flag) => setStates(flag, atoms._NET_WM_STATE_ABOVE),
    }
  }

  return async () => {
    for (const end = Date.now() + PATIENCE; Date.now() < end; await wait(10)) {
      const window = await findNew()
      if (window) return takeCharge(window)
    }
  }
}
