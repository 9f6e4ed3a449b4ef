// Makes ready what a fresh clone lacks. Plain JavaScript: it runs before any package is installed.
import { execFileSync } from 'node:child_process'
import {
  existsSync,
  lstatSync,
  mkdirSync,
  readdirSync,
  readFileSync,
  statSync,
  writeFileSync,
} from 'node:fs'
import { fileURLToPath } from 'node:url'

export const root = fileURLToPath(new URL('..', import.meta.url))

const modified = (path) => (existsSync(root + path) ? statSync(root + path).mtimeMs : 0)

const quietly = { cwd: root, stdio: ['ignore', 'ignore', 'inherit'] }

/** Packages linked from another checkout are that one's own: an installation would empty them first. */
const hasLinkedPackages = () =>
  lstatSync(`${root}node_modules`, { throwIfNoEntry: false })?.isSymbolicLink()

function installPackages() {
  if (hasLinkedPackages()) return
  if (modified('node_modules/.package-lock.json') >= modified('package-lock.json')) return
  console.log('Installing packages…')
  execFileSync('npm', ['ci', '--no-audit', '--no-fund'], {
    ...quietly,
    shell: process.platform === 'win32',
  })
}

/** From here on this process, and every one that it starts with its own options, runs TypeScript. */
async function loadTypeScript() {
  const { register } = await import('tsx/esm/api')
  process.env.TSX_TSCONFIG_PATH ??= `${root}tsconfig.json`
  process.execArgv.push('--import', import.meta.resolve('tsx'))
  register()
}

/** Everything that the built pages are made of. */
const pageSources = [
  'app/bootstrap',
  'app/runtime/bridge',
  'app_shell',
  'chart_engine',
  'components',
  'contract',
  'dictionaries',
  'market_data',
  'pages',
  'views',
  'windows',
  'package-lock.json',
  'vite.config.ts',
]

function lastChange(path) {
  const time = modified(path)
  if (!time || !statSync(root + path).isDirectory()) return time
  return Math.max(time, ...readdirSync(root + path).map((name) => lastChange(`${path}/${name}`)))
}

function buildPages() {
  // The build writes this file last.
  const built = modified('app/dist/bootstrap/guest.js')
  if (pageSources.every((path) => lastChange(path) <= built)) return
  console.log('Building pages…')
  const vite = `${root}node_modules/vite/bin/vite.js`
  execFileSync(process.execPath, [vite, 'build', '--logLevel', 'warn'], quietly)
}

/** The engine found last time; while it is there, nothing is looked for again. */
const engineNote = `${root}.cache/engine`

async function installEngine() {
  if (existsSync(engineNote) && existsSync(readFileSync(engineNote, 'utf8'))) return
  const { findEngine } = await import('../shell/engine/find.ts')
  const missing = [!attempt(findEngine) && 'chromium', !hasChineseFont() && 'fonts-noto-cjk']
  if (process.getuid?.() === 0 && existsSync('/usr/bin/apt-get'))
    installSystemPackages(missing.filter(Boolean))
  else if (missing[1])
    console.log('Please install a font with Chinese characters, such as Noto Sans CJK.')
  mkdirSync(`${root}.cache`, { recursive: true })
  writeFileSync(engineNote, findEngine())
}

function attempt(action) {
  try {
    return action()
  } catch {
    return undefined
  }
}

const hasChineseFont = () =>
  process.platform !== 'linux' ||
  Boolean(attempt(() => execFileSync('fc-list', [':lang=zh', 'file'], { encoding: 'utf8' })))

function installSystemPackages(names) {
  if (!names.length) return
  console.log(`Installing ${names.join(' and ')}…`)
  const options = { ...quietly, env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' } }
  execFileSync('apt-get', ['update'], options)
  execFileSync('apt-get', ['install', '-y', '--no-install-recommends', ...names], options)
}

/** Ends the process with one line when something is missing that only the user can provide. */
export async function makeReady({ pages }) {
  try {
    installPackages()
    await loadTypeScript()
    await installEngine()
    if (pages) buildPages()
  } catch (error) {
    console.error(error.message)
    process.exit(1)
  }
}
