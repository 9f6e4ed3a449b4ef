import { setTimeout as wait } from 'node:timers/promises'
import type { NativeWindow } from '../types'
import { createCage, type Captive } from './cage'
import type { OpenDisplay } from './display'

/** Instance and class: what the task bar groups windows by. */
const CLASS = 'devuzud\0Devuzud\0'
/** Only the decorations are spoken of, and there are none. */
const NO_DECORATIONS = [2, 0, 0, 0, 0]
/** Of the hints: a flag for each that is given, whether the window takes the keyboard, and how it starts. */
const NO_HINTS = [0, 0, 0, 0, 0, 0, 0, 0, 0]
const NO_INPUT = { flag: 1, place: 1, value: 0 }
const MINIMISED = { flag: 2, place: 2, value: 3 }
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

/** Takes charge of the windows of a process, one after another. `onWindow` hears of each. */
export async function followWindows(
  display: OpenDisplay,
  pid: number,
  onWindow: (window: number) => void,
) {
  const { client, root, readNumbers, ownerOf } = display
  const cage = await createCage(display)
  const atoms = Object.fromEntries(
    await Promise.all(atomNames.map(async (name) => [name, await display.atom(name)])),
  ) as Record<(typeof atomNames)[number], number>
  const seen = new Set<number>()
  /** The engine, as the display knows it: any of its windows tells. */
  let owner: number | undefined
  let captive: Promise<Captive> | undefined

  /** The list has the youngest window last. */
  async function findNew() {
    for (const window of (await readNumbers(root, '_NET_CLIENT_LIST')).reverse()) {
      if (seen.has(window)) continue
      seen.add(window)
      if ((await readNumbers(window, '_NET_WM_PID'))[0] === pid) return window
    }
  }

  function takeCharge({ window, released }: Captive, isHidden = false): NativeWindow {
    // Nobody would answer for a window that the window manager doesn't have yet.
    const setStates = (flag: boolean, one: number, other = 0) =>
      void released.then(() =>
        client.SendClientMessage(root, window, atoms._NET_WM_STATE, 32, [+flag, one, other, 1]),
      )
    const setHints = (kind: number, hints: number[]) =>
      client.ChangeProperty(0, window, kind, kind, 32, hints)
    const hints = [...NO_HINTS]
    function hint({ flag, place, value }: typeof NO_INPUT) {
      hints[0]! |= flag
      hints[place] = value
      setHints(atoms.WM_HINTS, hints)
    }

    seen.add(window)
    owner = ownerOf(window)
    client.ChangeProperty(0, window, atoms.WM_CLASS, atoms.STRING, 8, CLASS)
    if (isHidden) hint(MINIMISED)
    onWindow(window)
    return {
      removeFrame: () => setHints(atoms._MOTIF_WM_HINTS, NO_DECORATIONS),
      refuseFocus: () => hint(NO_INPUT),
      setListed: (flag) =>
        setStates(!flag, atoms._NET_WM_STATE_SKIP_TASKBAR, atoms._NET_WM_STATE_SKIP_PAGER),
      setOnTop: (flag) => setStates(flag, atoms._NET_WM_STATE_ABOVE),
    }
  }

  return {
    expect(isHidden: boolean) {
      cage.giveUp()
      captive = isHidden ? cage.next((window) => ownerOf(window) === owner) : undefined
    },
    async adopt() {
      if (captive) {
        const caught = await Promise.race([captive, wait(PATIENCE, undefined, { ref: false })])
        return caught && takeCharge(caught, true)
      }
      for (const end = Date.now() + PATIENCE; Date.now() < end; await wait(10)) {
        const window = await findNew()
        if (window) return takeCharge({ window, released: Promise.resolve() })
      }
    },
  }
}
