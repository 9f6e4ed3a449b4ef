import type { ShortcutService } from '@/contract/services/runtime'
import { onPageGone } from './bridge/pages'

const modifiers = new Set(
  'Command Cmd Control Ctrl CommandOrControl CmdOrCtrl Alt Option AltGr Shift Super'.split(' '),
)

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
  const parts = text.split('+')
  const named = parts.filter((part) => keys.has(part))
  return named.length === 1 && parts.every((part) => keys.has(part) || modifiers.has(part))
}

/** No platform here hands out keys while another program has the focus: what is registered is only kept. */
const registered = new Map<string, () => unknown>()

onPageGone((isTheirs) => {
  for (const [key, callback] of registered) if (isTheirs(callback)) registered.delete(key)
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
    registered.set(key, callback)
    console.log(`shortcut-reg:key-${key}--success`)
    return true
  },
  async registerAll({ keys: wanted, callback }) {
    for (const key of wanted) registered.set(key, callback)
    return true
  },
  isRegistered: async (key) => registered.has(key),
  unregister: async (key) => void registered.delete(key),
  unregisterAll: async () => registered.clear(),
}
