import { setTimeout as wait } from 'node:timers/promises'
import type { NativeWindow } from '../types'
import { createCage } from './cage'
import { PATIENCE, until, type OpenDisplay } from './display'
import { createHiding } from './hiding'

/** Instance and class: what the task bar groups windows by. */
const CLASS = 'devuzud\0Devuzud\0'
/** Hints that speak of the decorations alone: all or none. */
const decorations = (flag: boolean) => [2, 0, +flag, 0, 0]
/** Whether the window takes the keyboard, and that it starts as an ordinary one. No icons, place or group are given. */
const hintsOf = (takesKeyboard: boolean) => [3, +takesKeyboard, 1, 0, 0, 0, 0, 0, 0]

/** The longest that a window manager may take to bring a window forward, which gets no keyboard meanwhile. */
const RISING_TIME = 1_000

/** What stands for the number of a desktop where a window is on each of them. */
const EVERY_DESKTOP = 0xffffffff

const atomNames = [
  'CARDINAL',
  'STRING',
  'WM_CLASS',
  'WINDOW',
  'WM_HINTS',
  'WM_TRANSIENT_FOR',
  '_NET_ACTIVE_WINDOW',
  '_NET_CLIENT_LIST',
  '_NET_WM_DESKTOP',
  '_NET_WM_ICON',
  '_MOTIF_WM_HINTS',
  '_NET_WM_STATE',
  '_NET_WM_STATE_ABOVE',
  '_NET_WM_STATE_HIDDEN',
  '_NET_WM_STATE_MODAL',
  '_NET_WM_STATE_MAXIMIZED_HORZ',
  '_NET_WM_STATE_MAXIMIZED_VERT',
] as const

/** Takes charge of the windows of a process, one after another. */
export async function followWindows(display: OpenDisplay, pid: number) {
  const { client, root, readNumbers, childrenOf, ownerOf } = display
  const hiding = await createHiding(display)
  const cage = await createCage(display, hiding.hide)
  const atoms = Object.fromEntries(
    await Promise.all(atomNames.map(async (name) => [name, await display.atom(name)])),
  ) as Record<(typeof atomNames)[number], number>
  const maximised = [atoms._NET_WM_STATE_MAXIMIZED_HORZ, atoms._NET_WM_STATE_MAXIMIZED_VERT]
  const supported = await readNumbers(root, '_NET_SUPPORTED')
  /** Others show tiles, which are all in sight, and give the keyboard to whatever is brought forward. */
  const stacksWindows = supported.includes(atoms._NET_WM_STATE_ABOVE)
  const seen = new Set<number>()
  /** The engine, as the display knows it: any of its windows tells. */
  let owner: number | undefined
  let captive: Promise<number> | undefined
  let icon: number[] | undefined

  /** The engine gives each window a picture of 16 pixels, anew with every page, and task bars show that enlarged. */
  const putIcon = (window: number) =>
    icon && display.keep(window, atoms._NET_WM_ICON, atoms.CARDINAL, icon)

  /** The windows of all programs, the youngest last. Where nobody lists them, each is found in its frame. */
  async function allWindows() {
    if (supported.includes(atoms._NET_CLIENT_LIST)) return readNumbers(root, '_NET_CLIENT_LIST')
    const frames = await childrenOf(root)
    return (await Promise.all(frames.map(childrenOf))).flat()
  }

  /** Waits for a window of a program that is not in our charge yet. */
  const nextOf = (program: number) =>
    until(async () => {
      for (const window of (await allWindows()).reverse())
        if (!seen.has(window) && (await readNumbers(window, '_NET_WM_PID'))[0] === program)
          return window
    })

  /** Brings a window forward as a task bar does: of programs in the background, window managers ignore the wish. */
  const activate = (window: number) =>
    client.SendClientMessage(root, window, atoms._NET_ACTIVE_WINDOW, 32, [2, 0, 0])

  const activeWindow = async () => (await readNumbers(root, '_NET_ACTIVE_WINDOW'))[0]

  /**
   * Gives the keyboard to a window that has just been tied to another. GNOME lets go of such a window to take it anew,
   * which loses the keyboard, and whatever was said meanwhile.
   */
  async function settle(window: number) {
    const isTied = async () =>
      (await readNumbers(window, '_NET_WM_STATE')).includes(atoms._NET_WM_STATE_MODAL)
    await until(isTied, RISING_TIME)
    await until(async () => {
      if ((await activeWindow()) !== window) activate(window)
    }, RISING_TIME)
  }

  const setState = (window: number, flag: boolean, state: number) =>
    client.SendClientMessage(root, window, atoms._NET_WM_STATE, 32, [+flag, state, 0, 1])

  /** Has a window come to the virtual desktop that the user sees: activated elsewhere, it would take him there. */
  async function bringToUser(window: number) {
    const desktopOf = async () => (await readNumbers(window, '_NET_WM_DESKTOP'))[0]
    const [[current], own] = await Promise.all([
      readNumbers(root, '_NET_CURRENT_DESKTOP'),
      desktopOf(),
    ])
    if (current === undefined || own === undefined || [EVERY_DESKTOP, current].includes(own)) return
    client.SendClientMessage(root, window, atoms._NET_WM_DESKTOP, 32, [current, 2])
    await until(async () => (await desktopOf()) === current, RISING_TIME)
  }

  const setOwner = (window: number, owner: number) =>
    client.ChangeProperty(0, window, atoms.WM_TRANSIENT_FOR, atoms.WINDOW, 32, [owner])

  function takeCharge(window: number): NativeWindow {
    const keepHints = (kind: number, hints: number[]) => display.keep(window, kind, kind, hints)
    let takesKeyboard = true
    const hint = (takesItNow = takesKeyboard) => keepHints(atoms.WM_HINTS, hintsOf(takesItNow))
    async function isInSight() {
      const active = await activeWindow()
      // Whoever types in a program of Wayland does so in no window of this display: nothing tells what is before that.
      if (!active) return false
      const states = await readNumbers(window, '_NET_WM_STATE')
      const stack = await readNumbers(root, '_NET_CLIENT_LIST_STACKING')
      const isBefore = stack.indexOf(window) > stack.indexOf(active)
      return isBefore && !states.includes(atoms._NET_WM_STATE_HIDDEN)
    }

    /** Window managers forget them with a hidden window. */
    const states = new Set<number>()
    function keepState(flag: boolean, state: number) {
      if (flag) states.add(state)
      else states.delete(state)
      setState(window, flag, state)
    }

    seen.add(window)
    owner = ownerOf(window)
    client.ChangeProperty(0, window, atoms.WM_CLASS, atoms.STRING, 8, CLASS)
    putIcon(window)
    return {
      id: window,
      setFrame: (flag) => keepHints(atoms._MOTIF_WM_HINTS, decorations(flag)),
      refuseFocus() {
        takesKeyboard = false
        hint()
      },
      hide: () => hiding.hide(window),
      show: (place, isMaximised) =>
        hiding.show(window, place, isMaximised ? [...states, ...maximised] : [...states]),
      setOnTop: (flag) => keepState(flag, atoms._NET_WM_STATE_ABOVE),
      async moveTop() {
        if (!stacksWindows || (await activeWindow()) === window) return
        // Whatever comes forward is given the keyboard, unless it takes none.
        hint(false)
        await bringToUser(window)
        activate(window)
        await until(isInSight, RISING_TIME)
        hint()
      },
      focus() {
        hint()
        activate(window)
      },
      belongTo({ id }) {
        setOwner(window, id)
        keepState(true, atoms._NET_WM_STATE_MODAL)
      },
      async ownThatOf(program) {
        const other = await nextOf(program)
        if (!other) return
        setOwner(other, window)
        setState(other, true, atoms._NET_WM_STATE_MODAL)
        await settle(other)
      },
    }
  }

  return {
    setIcon(next: number[]) {
      icon = next
      for (const window of seen) putIcon(window)
    },
    expect(isHidden: boolean) {
      cage.giveUp()
      const isNew = (window: number) => !seen.has(window) && ownerOf(window) === owner
      captive = isHidden ? cage.next(isNew) : undefined
    },
    async adopt() {
      const window = captive
        ? await Promise.race([captive, wait(PATIENCE, undefined, { ref: false })])
        : await nextOf(pid)
      return window ? takeCharge(window) : undefined
    },
  }
}
