// Installs this checkout as the runtime that the sample asks for, unless one is there, and launches the sample.
import { execFileSync } from 'node:child_process'
import { existsSync, mkdirSync, writeFileSync } from 'node:fs'
import { dirname } from 'node:path'
import { fileURLToPath } from 'node:url'
import { installedRuntime } from '../app/runtime/launcher/home'

const find = (path: string) => fileURLToPath(new URL(`../${path}`, import.meta.url))
const quoted = (word: string) => `'${word.replaceAll("'", `'\\''`)}'`

const cli = find('.cache/programs/cli.js')
const runtime = installedRuntime('1.0.0')

if (process.platform !== 'win32' && !existsSync(runtime)) {
  const script = `#!/bin/sh\nexec ${quoted(process.execPath)} ${quoted(cli)} "$@"\n`
  mkdirSync(dirname(runtime), { recursive: true })
  writeFileSync(runtime, script, { mode: 0o755 })
  console.log(`Installed ${runtime}`)
}
execFileSync(process.execPath, [cli, '--launch', find('samples/applet')], { stdio: 'inherit' })
