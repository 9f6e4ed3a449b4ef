import { spawn } from 'node:child_process'
import { join } from 'node:path'
import { createInterface } from 'node:readline'
import type { SiteSettings } from '@/contract/settings'
import { backendProgram } from './programs'
import { userDataFolder } from './runtime/folders'

/** What the stand-in keeps of its users, beside the terminal's own data. */
const records = join(userDataFolder, 'backend.sqlite')

let starting: Promise<SiteSettings> | undefined

/** The stand-in for every server, as a process of its own that ends with this one. */
export function localBackend() {
  starting ??= startLocalBackend()
  // The next one who asks tries again.
  starting.catch(() => (starting = undefined))
  return starting
}

function startLocalBackend(): Promise<SiteSettings> {
  return new Promise((resolve, reject) => {
    const words = [backendProgram, '--json', '--storage', records]
    const child = spawn(process.execPath, words, { stdio: ['ignore', 'pipe', 'inherit', 'ipc'] })
    child.once('error', reject)
    child.once('exit', (code) =>
      reject(new Error(`The local back end ended with exit code ${code}`)),
    )
    createInterface({ input: child.stdout! }).once('line', (line) => {
      const { port, accounts } = JSON.parse(line) as StartReport
      console.log(`Sign in with one of these accounts:\n${accounts.map(describe).join('\n')}`)
      resolve({ protocol: 'http', host: '127.0.0.1', port })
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
