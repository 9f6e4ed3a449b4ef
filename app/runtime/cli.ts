import { fileURLToPath, pathToFileURL } from 'node:url'
import { isAbsolute, join, resolve } from 'node:path'
import { start } from './start'

/** The application folder that the arguments name; nothing when they are about something else. */
export function findApplication(args: string[]): string | undefined {
  const after = (name: string) => {
    const index = args.indexOf(name)
    return index < 0 ? undefined : args[index + 1]
  }
  const folder = after('--application') ?? after('--app')
  if (folder) return isAbsolute(folder) ? folder : resolve(folder)
  // An application may lie inside the runtime.
  return args.length ? undefined : join(fileURLToPath(new URL('.', import.meta.url)), 'app')
}

/** The runtime's own command line, for applications other than the terminal. */
export async function cli(args = process.argv.slice(2)) {
  const folder = findApplication(args)
  if (folder) await start(folder)
  else await import(pathToFileURL(resolve('main')).href)
}

if (process.argv[1] === fileURLToPath(import.meta.url)) await cli()
