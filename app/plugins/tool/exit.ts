import { execFile } from 'node:child_process'
import { promisify } from 'node:util'
import { desktop } from '../../runtime/desktop'
import { announceEnd } from '../../runtime/instance'
import { beforeEnd, endProcess, isRelaunching } from '../../runtime/process'
import { storage } from '../../runtime/storage'
import { emit } from '../../runtime/windows/handle'
import { settings } from '../../settings'
import { user } from '../user'

const run = promisify(execFile)

const DEFAULT_PORT = 58890

/** The longest that leaving waits for pages to save what they hold in memory, and for a list of processes. */
const PATIENCE = 1_000

/** A page may be gone before it has signed out, as with its desktop: the next start would find its user signed in. */
beforeEnd(async () => {
  if (!isRelaunching()) await user.beforeQuitWithoutLogout()
})

export async function exitApp() {
  announceEnd()
  const shell = await desktop()
  const closing = shell.windows().flatMap((window) => emit(window, 'close'))
  const saving = Promise.all([shell.rememberScreen(), ...closing])
  await Promise.race([saving, new Promise((resolve) => setTimeout(resolve, PATIENCE))])
  if (process.platform !== 'win32') await endAddIn()
  return endProcess()
}

export function addInPort(stored: string | undefined) {
  const port = Number(stored)
  return Number.isInteger(port) && port >= 1 && port <= 65535 ? port : DEFAULT_PORT
}

/** Ends the spreadsheet add-in's own listener; a stranger that took its port is left alone. */
async function endAddIn() {
  const programs = settings().addInPrograms
  if (!programs.length) return
  try {
    const port = addInPort(await storage.get('excel/plugin-port'))
    const words = ['-nP', `-iTCP:${port}`, '-sTCP:LISTEN', '-F', 'pc']
    const { stdout } = await run('lsof', words, { timeout: PATIENCE })
    for (const pid of findListeners(stdout, programs)) process.kill(pid, 'SIGKILL')
  } catch (error) {
    console.warn('The spreadsheet add-in could not be ended', error)
  }
}

/** Reads lines of "p" and a process id, each followed by one of "c" and the program's name. */
export function findListeners(listing: string, programs: string[]): number[] {
  const found = [...listing.matchAll(/^p(\d+)\nc(.+)$/gm)]
  return found.filter(([, , name]) => programs.includes(name!)).map(([, pid]) => Number(pid))
}
