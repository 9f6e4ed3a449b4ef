// Makes ready what a fresh clone lacks. Plain JavaScript: it runs before any package is installed.
import { execFileSync } from 'node:child_process'
import {
  existsSync,
  lstatSync,
  mkdirSync,
  readdirSync,
  readFileSync,
  statSync,
  utimesSync,
  writeFileSync,
} from 'node:fs'
import { fileURLToPath } from 'node:url'
import { variants } from './variants.mjs'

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

/** What is built: from which sources, with which settings, and a file that it always writes. */
const builds = {
  pages: {
    config: 'vite.config.ts',
    result: 'app/dist/applet.html',
    sources: [
      'app/runtime/applet/template',
      'app_shell',
      'chart_engine',
      'components',
      'contract',
      'dictionaries',
      'market_data',
      'pages',
      'scripts/appletScripts.ts',
      'scripts/pageScripts.ts',
      'views',
      'windows',
    ],
  },
  programs: {
    config: 'vite.programs.config.ts',
    result: '.cache/programs/main.js',
    sources: ['app', 'backend', 'contract', 'dictionaries', 'scripts/pageScripts.ts', 'shell'],
  },
}

/** Tests and what was built are part of nothing that is built. */
const isSource = (name) => name !== 'dist' && !name.endsWith('.test.ts')

function hasChangedSince(time, path) {
  const found = statSync(path)
  if (found.mtimeMs > time) return true
  if (!found.isDirectory()) return false
  return readdirSync(path).some(
    (name) => isSource(name) && hasChangedSince(time, `${path}/${name}`),
  )
}

export function isBuilt(name, { config, result, sources } = builds[name]) {
  const time = modified(result)
  return ![config, 'package-lock.json', ...sources].some((path) =>
    hasChangedSince(time, root + path),
  )
}

function build(name, recipe = builds[name]) {
  if (isBuilt(name, recipe)) return
  const { config, result, mode = 'production', env } = recipe
  console.log(`Building ${name}…`)
  const started = new Date()
  const vite = `${root}node_modules/vite/bin/vite.js`
  const options = ['--config', config, '--mode', mode, '--logLevel', 'warn']
  execFileSync(process.execPath, [vite, 'build', ...options], {
    ...quietly,
    // A test run has set `NODE_ENV` to "test", which would build the libraries' development code.
    env: { ...process.env, NODE_ENV: 'production', ...env },
  })
  // What changes while it is being built is newer than the result.
  utimesSync(root + result, started, started)
}

/** Builds the pages of a variant that has its own; answers how the variant is started. */
export function buildVariant(name) {
  if (!Object.hasOwn(variants, name)) throw new Error(`There is no variant "${name}"`)
  const { inputs, sources = [], args = [], env, settings } = variants[name]
  const { program = builds.programs.result } = variants[name]
  if (!inputs) return { program, args, env, settings }
  const folder = `.cache/variants/${name}`
  const built = { DEVUZUD_APP_FOLDER: root + folder }
  build(`pages of "${name}"`, {
    config: builds.pages.config,
    result: builds.pages.result.replace('app', folder),
    sources: [...builds.pages.sources, ...sources, 'scripts/variants.mjs'],
    // Builds of one configuration may run side by side only in different modes.
    mode: name,
    env: { ...inputs, ...built },
  })
  return { program, args, env: { ...env, ...built }, settings }
}

const canInstall = () => process.getuid?.() === 0 && existsSync('/usr/bin/apt-get')

/** The engine found last time; while it is there, nothing is looked for again. */
const engineNote = `${root}.cache/engine`

/** Whoever may only read this folder looks for the engine at each start. */
const noteEngine = (engine) =>
  attempt(() => {
    mkdirSync(`${root}.cache`, { recursive: true })
    writeFileSync(engineNote, engine)
  })

async function installEngine() {
  if (existsSync(engineNote) && existsSync(readFileSync(engineNote, 'utf8'))) return
  const { findEngine } = await importSource('shell/engine/find.ts')
  const lacksEngine = !process.env.DEVUZUD_BROWSER && !attempt(findEngine)
  const missing = [lacksEngine && 'chromium', !hasChineseFont() && 'fonts-noto-cjk']
  if (canInstall()) installSystemPackages(missing.filter(Boolean))
  else if (missing[1])
    console.log('Please install a font with Chinese characters, such as Noto Sans CJK.')
  noteEngine(findEngine())
}

/** What the runs with real windows need, by a program of each package. */
const desktopPackages = { Xvfb: 'xvfb', openbox: 'openbox', xdotool: 'xdotool', xprop: 'x11-utils' }
/** The window managers of GNOME and KDE: not every system has them. */
const managerPackages = { mutter: 'mutter', kwin_x11: 'kwin-x11' }

const isInstalled = (program) =>
  (process.env.PATH ?? '').split(':').some((folder) => existsSync(`${folder}/${program}`))

const missingOf = (packages) =>
  Object.entries(packages)
    .filter(([program]) => !isInstalled(program))
    .map(([, name]) => name)

export function installDesktop() {
  if (process.platform !== 'linux') return
  if (canInstall()) {
    attempt(() => installSystemPackages(missingOf({ ...desktopPackages, ...managerPackages })))
    installSystemPackages(missingOf(desktopPackages))
  }
  const needed = missingOf(desktopPackages)
  if (needed.length)
    console.log(`The tests with real windows need ${needed.join(', ')}: please install.`)
  const missing = missingOf(managerPackages)
  if (missing.length) console.log(`Without ${missing.join(' and ')}, their runs are left out.`)
}

/** Runs TypeScript that is no part of a program. */
export async function importSource(path) {
  const { tsImport } = await import('tsx/esm/api')
  return tsImport(root + path, import.meta.url)
}

export function attempt(action) {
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
export async function makeReady(...built) {
  try {
    installPackages()
    await installEngine()
    for (const name of built) build(name)
  } catch (error) {
    console.error(error.message)
    process.exit(1)
  }
}

/** The end-to-end runs begin with this build: they drive the program of the sources as they are. */
export const setup = () => build('programs')
