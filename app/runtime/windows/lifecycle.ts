import { trigger } from '../bus'
import { desktop } from '../desktop'
import { announceEnd } from '../instance'
import { endUploads } from '../logger'
import { endProcess } from '../process'
import { beginQuitting, findWindow, isQuitting, mainWindowId } from './state'
import { logWithUsage } from './usage'

/** Turns the shell's events into log lines, and ends the process after its last window. */
export async function followLifeCycle() {
  const shell = await desktop()
  shell.on('window-all-closed', () => {
    logWithUsage('window-all-closed:')
    // On macOS an application outlives its windows, unless it was told to end.
    if (process.platform !== 'darwin' || isQuitting()) shell.quit()
  })
  shell.on('before-quit', () => {
    logWithUsage('app before quit:')
    beginQuitting()
  })
  shell.on('will-quit', () => {
    announceEnd()
    logWithUsage('app will quit:')
    // The way to other machines closes with the shell.
    void endUploads()
  })
  shell.on('quit', () => {
    logWithUsage('app on quit:')
    void endProcess()
  })
}

/** The user has started the terminal although it runs: its main window comes to the front, or anew. */
export async function activate() {
  if (mainWindowId < 0 || isQuitting()) return
  const window = await findWindow(mainWindowId)
  if (!window) return trigger('reCreateApplication', {})
  if (window.isMinimized()) window.restore()
  window.focus()
}
