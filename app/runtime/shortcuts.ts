/*
 * Registers global shortcuts with the desktop and remembers the callback of each key it was
 * granted. Registering, releasing and the clean-up after a page has gone share one map, which
 * tells the keys held here. A key is released before it is grabbed again, so it has at most one
 * callback in the map.
 */
import type { ShortcutService } from '@/contract/services/runtime'
import { onPageGone } from './bridge/pages'
import { desktop } from './desktop'

const modifiers = new Set(
  'Command Cmd Control Ctrl CommandOrControl CmdOrCtrl Alt Option AltGr Shift Super'.split(' '),
)

/**
 * Letters stand in upper case only, and '+' is missing because it separates the parts.
 */
const keys = new Set([
  ...'0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZ',
  ...')!@#$%^&*(:+<_>?~{|}";=,-./`[\\]\'',
  ...Array.from({ length: 24 }, (_, index) => `F${index + 1}`),
  ...'Plus Space Tab Backspace Delete Insert Return Enter Up Down Left Right Home End PageUp PageDown'.split(
    ' ',
  ),
  ...'Escape Esc VolumeUp VolumeDown VolumeMute PrintScreen'.split(' '),
  ...'MediaNextTrack MediaPreviousTrack MediaStop MediaPlayPause'.split(' '),
])

/** Any number of modifiers and exactly one key. */
export function isAccelerator(text: string) {
  // 'Ctrl++' gives 'Ctrl', '' and '', and an empty part is neither key nor modifier, so it is
  // refused.
  const parts = text.split('+')
  const named = parts.filter((part) => keys.has(part))
  return named.length === 1 && parts.every((part) => keys.has(part) || modifiers.has(part))
}

const registered = new Map<string, () => unknown>()

async function release(key: string) {
  // Deleting first means that the desktop is not asked about a key that is not held here.
  if (registered.delete(key)) (await desktop()).releaseKey(key)
}

/** False where the desktop hands out no keys, or another program has this one. */
async function grab(key: string, callback: () => unknown) {
  // The old callback is gone even if the desktop then refuses the key.
  await release(key)
  const isGrabbed = await (await desktop()).grabKey(key, () => void callback())
  if (isGrabbed) registered.set(key, callback)
  return isGrabbed
}

onPageGone((isTheirs) => {
  // release deletes from the map before it first waits; a Map allows that during its own
  // iteration.
  for (const [key, callback] of registered) if (isTheirs(callback)) void release(key)
})

export const shortcuts: ShortcutService = {
  async register({ key, callback }) {
    if (typeof callback !== 'function' || typeof key !== 'string' || !key) {
      console.log('shortcut-set:illegal-params')
      return false
    }
    if (!isAccelerator(key)) {
      console.log(`shortcut-set:illegal-key-- ${key}`)
      return false
    }
    const isGrabbed = await grab(key, callback)
    console.log(`shortcut-reg:key-${key}--${isGrabbed ? 'success' : 'fail'}`)
    return isGrabbed
  },
  // One refusal makes the answer false, but the other keys are still tried and stay registered.
  registerAll: async ({ keys: wanted, callback }) =>
    (await Promise.all(wanted.map((key) => grab(key, callback)))).every(Boolean),
  isRegistered: async (key) => registered.has(key),
  unregister: release,
  // The keys are copied first, as release changes the map.
  unregisterAll: async () => void (await Promise.all([...registered.keys()].map(release))),
}
