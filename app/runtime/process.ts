import { type ChildProcess, spawn, spawnSync } from 'node:child_process'
import { isatty } from 'node:tty'
import { desktop } from './desktop'
import { announceEnd, releaseUserData } from './instance'
import { closeLog } from './logger'
import { destroyAll, findWindow, mainWindowId } from './windows/state'

/** Long enough for small files and the last lines of the log. */
const CLOSING_TIME = 500

/** What a page may take to save, and the engine to end. A system that shuts down waits about twice as long. */
const ENDING_TIME = 5_000

/** The arguments of the process that follows this one, if any. */
let next: string[] | undefined

export const isRelaunching = () => next !== undefined

/** Processes that end with this one. */
export const helpers = new Set<ChildProcess>()

/**
 * A console sends Ctrl+C to what it has started, and takes other commands once that has ended. So this process waits
 * there, doing nothing, until the one that follows it has ended.
 */
function startNext(words: string[]) {
  for (const helper of helpers) helper.kill()
  if (isatty(0)) spawnSync(process.execPath, words, { stdio: 'inherit' })
  else spawn(process.execPath, words, { detached: true, stdio: 'ignore' }).unref()
}

/** What is done last, whatever ends this process. */
const lastActs: (() => Promise<unknown>)[] = []

export const beforeEnd = (act: () => Promise<unknown>) => void lastActs.push(act)

/** Ends this process, and waits for its last acts first. */
export async function endProcess(): Promise<never> {
  const patience = new Promise((resolve) => setTimeout(resolve, CLOSING_TIME))
  const acts = [closeLog, ...lastActs].map((act) => act())
  await Promise.race([Promise.allSettled(acts), patience])
  releaseUserData()
  if (next) startNext(next)
  process.exit(0)
}

/** Starts the application anew as it was started. Two at a time cannot share one folder of user data. */
export async function relaunch(...more: string[]) {
  next = [...process.execArgv, ...process.argv.slice(1), ...more]
  const shell = await desktop()
  await destroyAll()
  shell.quit()
}

/** Ends the application as closing its main window does. */
async function endInOrder() {
  announceEnd()
  setTimeout(endProcess, ENDING_TIME).unref()
  const shell = await desktop()
  const main = await findWindow(mainWindowId)
  if (!main) return shell.quit()
  main.on('closed', shell.quit)
  main.close()
}

/** Log-off, shutdown and Ctrl+C. The same signal again ends the process at once. */
export function endOnSignals() {
  for (const signal of ['SIGTERM', 'SIGINT', 'SIGHUP'] as const)
    process.once(signal, () => void endInOrder())
}
