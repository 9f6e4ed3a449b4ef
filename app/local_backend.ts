/*
 * Runs the back end as a child process and answers with the address it listens on. The first
 * caller starts it and later callers share the same promise, which settles when the child prints
 * its first line, a JSON report with its port and accounts.
 */
import { spawn } from 'node:child_process'
import { createInterface } from 'node:readline'
import { fileURLToPath } from 'node:url'
import type { SiteSettings } from '@/contract/settings'

/**
 * Holds the promise and not its result, so callers that come while the child is starting do not
 * start a second one.
 */
let starting: Promise<SiteSettings> | undefined

/** The stand-in for every server, as a process of its own that ends with this one. */
export const localBackend = () => (starting ??= startLocalBackend())

function startLocalBackend(): Promise<SiteSettings> {
  const program = fileURLToPath(new URL('../backend/main.ts', import.meta.url))
  return new Promise((resolve, reject) => {
    const child = spawn(process.execPath, [...process.execArgv, program, '--json'], {
      stdio: ['ignore', 'pipe', 'inherit', 'ipc'],
    })
    child.once('error', reject)
    // After the report this changes nothing, because the promise is settled by then.
    child.once('exit', (code) =>
      reject(new Error(`The local back end ended with exit code ${code}`)),
    )
    createInterface({ input: child.stdout! }).once('line', (line) => {
      const { port, accounts } = JSON.parse(line) as StartReport
      console.log(`Sign in with one of these accounts:\n${accounts.map(describe).join('\n')}`)
      resolve({ protocol: 'http', host: '127.0.0.1', port })
    })
    // Neither the child nor its message channel should keep this process running.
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
