import { setTimeout as wait } from 'node:timers/promises'
import type { NativeWindow } from '../types'
import { createCage, type Captive } from './cage'
import type { OpenDisplay } from './display'

/** Instance and class: what the task bar groups windows by. */
const CLASS = 'devuzud\0Devuzud\0'
/** Hints that speak of the decorations alone: all or none. */
const decorations = (flag: boolean) => [2, 0, +flag, 0, 0]
/** The hints on icons, a place for them and a group: none is given. */
const NO_MORE_HINTS = Array<number>(6).fill(0)
/** Whether the window takes the keyboard, and whether it starts minimised. */
const hintsOf = (takesKeyboard: boolean, isHidden: boolean) => [
  3,
  +takesKeyboard,
  isHidden ? 3 : 1,
  ...NO_MORE_HINTS,
]
/** A busy computer takes seconds to show a window; one that was given up kept the system's frame, or was never hidden. */
const PATIENCE = 15_000

/** Asks until the answer is no longer "no"; nothing when it was in vain. */
async function until<T>(ask: () => Promise<T>) {
  for (const end = Date.now() + PATIENCE; Date.now() < end; await wait(10)) {
    const answer = await ask()
    if (answer) return answer
  }
}

/** What a window manager says of a window that is neither hidden nor minimised. */
const IS_SHOWN = 1

const atomNames = [
  'STRING',
  'WM_CLASS',
  'WINDOW',
  'WM_HINTS',
  'WM_TRANSIENT_FOR',
  '_MOTIF_WM_HINTS',
  '_NET_WM_STATE',
  '_NET_WM_STATE_ABOVE',
  '_NET_WM_STATE_HIDDEN',
  '_NET_WM_STATE_MODAL',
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

  /** Waits for a window that the program has not had before. */
  const nextOf = (program: number) =>
    until(async () => {
      // The list has the youngest window last.
      for (const window of (await readNumbers(root, '_NET_CLIENT_LIST')).reverse())
        if (!seen.has(window) && (await readNumbers(window, '_NET_WM_PID'))[0] === program) {
          seen.add(window)
          return window
        }
    })

  const setStates = (window: number, flag: boolean, one: number, other = 0) =>
    client.SendClientMessage(root, window, atoms._NET_WM_STATE, 32, [+flag, one, other, 1])

  function tie(window: number, owner: number) {
    client.ChangeProperty(0, window, atoms.WM_TRANSIENT_FOR, atoms.WINDOW, 32, [owner])
    setStates(window, true, atoms._NET_WM_STATE_MODAL)
  }

  /** The owner of a window that is still on its way back from hiding would disappear with it for a moment. */
  async function tieWhenShown(window: number, owner: number) {
    const isShown = async () => (await readNumbers(window, 'WM_STATE'))[0] === IS_SHOWN
    if (await until(isShown)) tie(window, owner)
  }

  function takeCharge({ window, released }: Captive, isHidden = false): NativeWindow {
    // Nobody would answer for a window that the window manager doesn't have yet.
    const setOwnStates = (flag: boolean, one: number, other?: number) =>
      void released.then(() => setStates(window, flag, one, other))
    const setHints = (kind: number, hints: number[]) =>
      client.ChangeProperty(0, window, kind, kind, 32, hints)
    let takesKeyboard = true
    const hint = (takesItNow = takesKeyboard) =>
      setHints(atoms.WM_HINTS, hintsOf(takesItNow, isHidden))
    const isMinimised = async () =>
      (await readNumbers(window, '_NET_WM_STATE')).includes(atoms._NET_WM_STATE_HIDDEN)

    seen.add(window)
    owner = ownerOf(window)
    client.ChangeProperty(0, window, atoms.WM_CLASS, atoms.STRING, 8, CLASS)
    if (isHidden) hint()
    onWindow(window)
    return {
      id: window,
      setFrame: (flag) => setHints(atoms._MOTIF_WM_HINTS, decorations(flag)),
      moveTo: ({ x, y }) => client.MoveWindow(window, x, y),
      refuseFocus() {
        takesKeyboard = false
        hint()
      },
      setListed: (flag) =>
        setOwnStates(!flag, atoms._NET_WM_STATE_SKIP_TASKBAR, atoms._NET_WM_STATE_SKIP_PAGER),
      setOnTop: (flag) => setOwnStates(flag, atoms._NET_WM_STATE_ABOVE),
      async moveTop() {
        if (await isMinimised()) {
          // Whatever comes back from the task bar is given the keyboard, unless it takes none.
          hint(false)
          client.MapWindow(window)
          await until(async () => !(await isMinimised()))
          hint()
        }
        client.RaiseWindow(window)
      },
      belongTo: ({ id }) => void released.then(() => tieWhenShown(window, id)),
      async ownThatOf(program) {
        const other = await nextOf(program)
        if (other) tie(other, window)
      },
    }
  }

  return {
    expect(isHidden: boolean) {
      cage.giveUp()
      const isNew = (window: number) => !seen.has(window) && ownerOf(window) === owner
      captive = isHidden ? cage.next(isNew) : undefined
    },
    async adopt() {
      if (captive) {
        const caught = await Promise.race([captive, wait(PATIENCE, undefined, { ref: false })])
        return caught && takeCharge(caught, true)
      }
      const window = await nextOf(pid)
      return window ? takeCharge({ window, released: Promise.resolve() }) : undefined
    },
  }
}
