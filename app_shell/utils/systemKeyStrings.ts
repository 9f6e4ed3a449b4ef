import { zuf } from '../zuf'

/** What menus call the two keys; settled at the start of the main window. */
export let altKeyString = 'ALT'
export let ctrlKeyString = 'Ctrl'

export async function initSystemKeyString() {
  const isMac = zuf.api.os.getSystemInfo().platform === 'darwin'
  altKeyString = isMac ? '⌥' : 'ALT'
  ctrlKeyString = isMac ? '⌘' : 'Ctrl'
}
