import { createRequire } from 'node:module'
import { basename, resolve } from 'node:path'
import { fileURLToPath, pathToFileURL } from 'node:url'
import { isPlainName } from '@/contract/fileNames'
import { findConfig } from './configuration'

async function runApplication(folder: string) {
  const name = (await findConfig(folder)?.())?.default.name
  // The runtime settles its folders while it loads.
  process.env.DEVUZUD_APPLICATION = isPlainName(name) ? name : basename(resolve(folder))
  await (await import('./start')).start(folder)
}

/** The runtime's own command line, for applications other than the terminal. */
async function cli(args = process.argv.slice(2)) {
  const after = (name: string) => (args.includes(name) ? args[args.indexOf(name) + 1] : undefined)
  const [application, app] = [after('--application'), after('--app')]

  if (args.includes('--rvm')) return (await import('./launcher/daemon')).runDaemon()
  if (application) return runApplication(application)
  if (args.includes('--launch'))
    return (await import('./launcher/client')).launch(after('--launch'))
  if (app) return runApplication(app)
  // An application may lie inside the runtime.
  if (!args.length) return runApplication(fileURLToPath(new URL('app', import.meta.url)))
  await import(pathToFileURL(createRequire(import.meta.url).resolve(resolve('main'))).href)
}

cli().catch((error: unknown) => {
  console.error(error)
  process.exit(1)
})
