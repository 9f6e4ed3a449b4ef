import { desktop } from '../desktop'
import { endUploads } from '../logger'
import { endProcess } from '../process'
import { logWithUsage } from './usage'
import { beginQuitting } from './state'

/** Turns the shell's events into log lines, and ends the process after its last window. */
export async function followLifeCycle() {
  const shell = await desktop()
  shell.on('window-all-closed', () => {
    logWithUsage('window-all-closed:')
    shell.quit()
  })
  shell.on('before-quit', () => {
    logWithUsage('app before quit:')
    beginQuitting()
  })
  shell.on('will-quit', () => {
    logWithUsage('app will quit:')
    // The way to other machines closes with the shell.
    void endUploads()
  })
  shell.on('quit', () => {
    logWithUsage('app on quit:')
    void endProcess()
  })
}
