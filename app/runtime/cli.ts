import { createRequire } from 'node:module'
import { resolve } from 'node:path'
import { fileURLToPath, pathToFileURL } from 'node:url'
import { failStart, start } from './start'

/** The application folder that the arguments name; nothing when they are about something else. */
function findApplication(args: string[]): string | undefined {
  const after = (name: string) => (args.includes(name) ? args[args.indexOf(name) + 1] : undefined)
  // An application may lie inside the runtime.
  if (!args.length) return fileURLToPath(new URL('app', import.meta.url))
  return after('--application') ?? after('--app')
}

/** The runtime's own command line, for applications other than the terminal. */
async function cli(args = process.argv.slice(2)) {
  const folder = findApplication(args)
  if (folder) return start(folder)
  await import(pathToFileURL(createRequire(import.meta.url).resolve(resolve('main'))).href)
}

cli().catch(failStart)
