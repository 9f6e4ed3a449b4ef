import { spawn } from 'node:child_process'
import { join } from 'node:path'
import { createInterface } from 'node:readline'
import { setTimeout as wait } from 'node:timers/promises'
import type { SiteSettings } from '@/contract/settings'
import { backendProgram } from './programs'
import { trigger } from './runtime/bus'
import { logger } from './runtime/logger'
import { helpers } from './runtime/process'
import { RECORDS_FILE, workFolder } from './runtime/workFolder'

/** More words for its command line, as a variant needs them. */
const options = process.env.DEVUZUD_BACKEND_OPTIONS?.split(' ').filter(Boolean) ?? []

const FIRST_PAUSE = 500
const LONGEST_PAUSE = 30_000

let starting: Promise<SiteSettings> | undefined

/** The stand-in for every server, as a process of its own that ends with this one. */
export function localBackend() {
  starting ??= run(0).then(({ port, accounts }) => {
    console.log(`Sign in with one of these accounts:\n${accounts.map(describe).join('\n')}`)
    return { protocol: 'http', host: '127.0.0.1', port }
  })
  // The next one who asks tries again.
  starting.catch(() => (starting = undefined))
  return starting
}

/** Starts the back end again on the port that it had: every page holds addresses with that one. */
async function revive(port: number, reason: unknown) {
  void logger.error(`The local back end has ended (${String(reason)}) and is started again`)
  for (let pause = FIRST_PAUSE; ; pause = Math.min(2 * pause, LONGEST_PAUSE)) {
    await wait(pause, undefined, { ref: false })
    if (await run(port).catch((error: unknown) => logger.error(error))) break
  }
  // A new back end has a new key for quotes, which comes with the server list.
  trigger('networkChanged')
}

/** Port 0 takes a free one. */
function run(port: number): Promise<StartReport> {
  return new Promise((resolve, reject) => {
    const words = [
      backendProgram,
      '--json',
      '--port',
      String(port),
      '--storage',
      join(workFolder(), RECORDS_FILE),
      ...options,
    ]
    const child = spawn(process.execPath, words, {
      stdio: ['ignore', 'pipe', 'inherit', 'ipc'],
      // Ctrl+C reaches the whole group of processes, and pages have something to save first.
      detached: process.platform !== 'win32',
    })
    helpers.add(child)
    child.once('error', reject)
    child.once('exit', (code) => {
      helpers.delete(child)
      reject(new Error(`The local back end ended with exit code ${code}`))
    })
    createInterface({ input: child.stdout! }).once('line', (line) => {
      const report = JSON.parse(line) as StartReport
      child.once('exit', (code, signal) => void revive(report.port, signal ?? code))
      resolve(report)
    })
    child.unref()
    child.channel?.unref()
  })
}

interface StartReport {
  port: number
  accounts: { loginName: string; password: string; purpose: string }[]
}

const describe = ({ loginName, password, purpose }: StartReport['accounts'][number]) =>
  `  ${loginName}  ${password}  ${purpose}`
