/*
 * Gathers what pages may ask of the application itself: opening addresses, versions, signatures,
 * protected texts, the clipboard, zoom and the ways to leave. Most of the work lies in the
 * imported modules; what is decided here is the order of steps and the choice by type.
 */
import type { ToolPlugin } from '@/contract/services/plugins'
import { desktop } from '../../runtime/desktop'
import { relaunch } from '../../runtime/process'
import { protect } from '../../runtime/secrets'
import { mainWindowId, zoomWindow } from '../../runtime/windows/state'
import { applicationVersion } from '../../version'
import { getSignature } from '../user/encryption'
import { revealPassword } from '../user/storedPassword'
import { exitApp } from './exit'
import { getSaveIcon } from './icons'
import { requireOpenable } from './openable'

export const tool: ToolPlugin = {
  async openExternal(address) {
    // Has to come first: it throws for addresses other than http, https and mailto, before the
    // desktop is asked to open them.
    requireOpenable(address)
    await (await desktop()).openExternal(address)
  },
  getVersion: async () => applicationVersion,
  getVersionMbq: async () => `MBQ${applicationVersion}`,
  getSignature: async (value, token) => getSignature(value, token),
  protect: async (text) => protect(text),
  reveal: async (text) => revealPassword(text),
  // Asks the desktop to quit, without the wait for closing pages that exitApp has.
  quitApp: async () => (await desktop()).quit(),
  exitApp,
  relaunchApp: () => relaunch('--relaunch'),
  // Zooms the main window, for the main process. The bridge knows which page calls, and zooms that one.
  setZoom: (ratio) => zoomWindow(mainWindowId, ratio),
  getSaveIcon,
  async copyToClipboard(type, data) {
    const shell = await desktop()
    // A type other than text or image leaves the clipboard as it was.
    if (type === 'text') await shell.writeClipboardText(data)
    if (type === 'image') await shell.writeClipboardImage(Buffer.from(data, 'base64'))
  },
}
