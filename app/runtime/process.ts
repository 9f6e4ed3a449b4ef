import { spawn } from 'node:child_process'
import { closeLog } from './logger'

/** Long enough for the last lines of the log. */
const CLOSING_TIME = 500

/** Ends this process; what the log still holds is written first. */
export async function endProcess(): Promise<never> {
  const patience = new Promise((resolve) => setTimeout(resolve, CLOSING_TIME))
  await Promise.race([closeLog(), patience])
  process.exit(0)
}

/** Starts the application anew as it was started, and ends this process. */
export function relaunch(...more: string[]) {
  const started = [...process.execArgv, ...process.argv.slice(1), ...more]
  spawn(process.execPath, started, { detached: true, stdio: 'ignore' }).unref()
  return endProcess()
}
