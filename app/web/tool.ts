import type { ToolPlugin } from '@/contract/services/plugins'
import { requireOpenable } from '../plugins/tool/openable'
import { getSignature } from '../plugins/user/encryption'
import { protect, reveal } from '../runtime/secrets'
import { applicationVersion } from '../version'
import { copyPicture, copyText } from './clipboard'
import { announceClose } from './ownWindow'
import { forgetStoredSignIn } from './signIn'

/** The longest that leaving waits for the page to save what it holds in memory. */
const PATIENCE = 1_000

/** A page cannot end: it starts anew at the sign-in, with nothing of the user in its memory. */
async function exitApp() {
  await Promise.race([announceClose(), new Promise((resolve) => setTimeout(resolve, PATIENCE))])
  await forgetStoredSignIn()
  history.replaceState(null, '', '#/')
  location.reload()
}

export const tool: ToolPlugin = {
  async openExternal(address) {
    requireOpenable(address)
    window.open(address, '_blank', 'noopener')
  },
  getVersion: async () => applicationVersion,
  getVersionMbq: async () => `MBQ${applicationVersion}`,
  getSignature: async (value, token) => getSignature(value, token),
  protect: async (text) => protect(text),
  reveal: async (text) => reveal(text),
  quitApp: exitApp,
  exitApp,
  relaunchApp: exitApp,
  // The browser has a zoom and a cache of its own.
  setZoom: async () => undefined,
  getSaveIcon: async (address) => address,
  async copyToClipboard(type, data) {
    if (type === 'text') await copyText(data)
    if (type === 'image') await copyPicture(data)
  },
}
