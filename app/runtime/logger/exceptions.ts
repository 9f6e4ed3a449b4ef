import { appendFileSync } from 'node:fs'
import { join } from 'node:path'
import { logsFolder } from '../workFolder'
import { formatLine, toEntry } from './format'

const path = join(logsFolder, 'zuf3-exceptions.log')

/** What nobody has caught stands in a file of its own, and the terminal goes on. */
export function keepExceptions() {
  process.on('uncaughtException', (error) => {
    console.error(error)
    try {
      appendFileSync(path, `${formatLine(toEntry(error, 'error'))}\n`)
    } catch {
      // A full disk is no reason to end.
    }
  })
  // A console that nobody reads any more is no reason either.
  process.stdout.on('error', () => undefined)
}
