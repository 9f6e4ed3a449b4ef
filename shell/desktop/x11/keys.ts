/*
 * Turns accelerators such as "Ctrl+Shift+F5" into key grabs on the root window and calls their
 * handlers. The name of the key becomes a symbol, the symbol is searched in the keyboard layout
 * that the display reports, and the keycode and modifiers found there are grabbed. Presses come
 * back through one listener, which compares them with the map that grabbing and releasing share.
 */
import { ask, type OpenDisplay } from './display'

const SHIFT = 1
const CONTROL = 4
const ALT = 8
const SUPER = 64

const modifiers: Record<string, number> = {
  Shift: SHIFT,
  Control: CONTROL,
  Ctrl: CONTROL,
  CommandOrControl: CONTROL,
  CmdOrCtrl: CONTROL,
  Alt: ALT,
  Option: ALT,
  Super: SUPER,
  Command: SUPER,
  Cmd: SUPER,
  AltGr: 128,
}

/** Caps Lock and Num Lock count as modifiers, so a key is grabbed with each state of the two. */
const LOCKS = [0, 2, 16, 18]
/**
 * Leaves the two locks out of a press: Ctrl+Shift with Num Lock on arrives as 4 + 1 + 16 = 21 and
 * counts as 5.
 */
const HELD_KEYS = 0xff & ~18

const symbols: Record<string, number> = {
  Plus: 0x2b,
  Space: 0x20,
  Tab: 0xff09,
  Backspace: 0xff08,
  Delete: 0xffff,
  Insert: 0xff63,
  Return: 0xff0d,
  Enter: 0xff0d,
  Home: 0xff50,
  Left: 0xff51,
  Up: 0xff52,
  Right: 0xff53,
  Down: 0xff54,
  PageUp: 0xff55,
  PageDown: 0xff56,
  End: 0xff57,
  Escape: 0xff1b,
  Esc: 0xff1b,
  PrintScreen: 0xff61,
  VolumeDown: 0x1008ff11,
  VolumeMute: 0x1008ff12,
  VolumeUp: 0x1008ff13,
  MediaPlayPause: 0x1008ff14,
  MediaStop: 0x1008ff15,
  MediaPreviousTrack: 0x1008ff16,
  MediaNextTrack: 0x1008ff17,
}
// The symbols follow each other without a gap: F1 is 0xffbe, F5 is 0xffc2.
for (let key = 1; key <= 24; key++) symbols[`F${key}`] = 0xffbd + key

const symbolOf = (name: string) =>
  name.length === 1 ? name.toLowerCase().charCodeAt(0) : symbols[name]

interface Grab {
  keycode: number
  /**
   * Without the bits of the locks, which are added for each grab.
   */
  mask: number
  handler(): void
}

/** Keys that reach the terminal whichever program has the focus. */
export function createKeys({ client, root, keycodes }: OpenDisplay) {
  const grabs = new Map<string, Grab>()

  /** A character that stands above another on its key takes Shift. */
  async function locate(accelerator: string) {
    const parts = accelerator.split('+')
    const symbol = symbolOf(parts.find((part) => !modifiers[part]) ?? '')
    const held = parts.reduce((mask, part) => mask | (modifiers[part] ?? 0), 0)
    const layout = await ask<number[][]>((reply) =>
      client.GetKeyboardMapping(keycodes.first, keycodes.count, reply),
    )
    // The plain level is searched first, so Shift is added only where the symbol needs it: with
    // "+" above "=", "Ctrl+Plus" gives 4 | 1 = 5.
    for (const level of [0, SHIFT]) {
      const index = layout.findIndex((key) => key[level] === symbol)
      if (index >= 0) return { keycode: keycodes.first + index, mask: held | level }
    }
  }

  function releaseKey(accelerator: string) {
    const grab = grabs.get(accelerator)
    grabs.delete(accelerator)
    if (grab) for (const lock of LOCKS) client.UngrabKey(root, grab.keycode, grab.mask | lock)
  }

  async function grabKey(accelerator: string, handler: () => void) {
    const key = await locate(accelerator)
    if (!key) return false
    // Stored before the display answers: after a refusal, releaseKey needs the entry to undo those
    // lock states that were granted.
    grabs.set(accelerator, { ...key, handler })
    const grab = (lock: number) =>
      ask<void>((reply) => client.GrabKey(root, 0, key.mask | lock, key.keycode, 1, 1, reply))
    try {
      await Promise.all(LOCKS.map(grab))
      return true
    } catch {
      // Another program has the key.
      releaseKey(accelerator)
      return false
    }
  }

  client.on('event', (event: { name: string; keycode: number; buttons: number }) => {
    if (event.name !== 'KeyPress') return
    for (const { keycode, mask, handler } of grabs.values())
      if (keycode === event.keycode && mask === (event.buttons & HELD_KEYS)) handler()
  })

  return { grabKey, releaseKey }
}
