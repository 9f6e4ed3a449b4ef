import { appendFile, mkdir } from 'node:fs/promises'
import { join } from 'node:path'
import { homeFolder } from './home'

/** Lines reach their files in order, and nobody waits for them. */
let written: Promise<unknown> = Promise.resolve()

async function append(name: string, line: string) {
  const folder = join(homeFolder(), 'logs')
  await mkdir(folder, { recursive: true })
  await appendFile(join(folder, `${name}.log`), line)
}

/** Writes to the console and to the file of that name. */
export function openLog(name: string) {
  const writer = (level: 'info' | 'error') => (message: string) => {
    const line = `[${new Date().toLocaleString()}] [${level}] ${name} - ${message.replace(/\n$/, '')}`
    console[level](line)
    written = written.then(() => append(name, `${line}\n`)).catch(() => undefined)
  }
  return { info: writer('info'), error: writer('error') }
}

/** The log of the client and the daemon. */
export const log = openLog('rvm')
