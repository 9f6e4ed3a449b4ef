import { fork, type ChildProcess } from 'node:child_process'
import { once } from 'node:events'
import { existsSync, mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { connect, type Browser, type ElementHandle, type Page } from 'puppeteer-core'
import type { Backend } from '@/backend'
import { controlAddress } from '@/backend/control/key'
import type { InstallationSettings } from '@/contract/settings'
import { liveOnMarketDay } from './marketDay'

const root = fileURLToPath(new URL('../..', import.meta.url))

/** Longer than any healthy start, shorter than a test's own limit. */
export const PATIENCE = Number(process.env.PATIENCE ?? 30_000)

export type PageName = 'index' | 'newWindow' | 'imWindow' | 'messageNotifyWindow'

export interface Terminal {
  /** The home of this run, with the user data in "data". */
  readonly home: string
  readonly process: ChildProcess
  /** When the process was started, in milliseconds since 1970. */
  readonly started: number
  readonly browser: Browser
  /** The page of a window, by the name of its file; "index" is the sign-in and main window. */
  page(name: PageName): Promise<Page>
  /** Signs in by password; answers the page once it shows the main window. */
  signIn(account?: { loginName: string; password?: string }): Promise<Page>
  /** Has the local back end do what no terminal may ask for: `control/` there lists it. */
  control<T = unknown>(name: string, parameters?: Record<string, string>): Promise<T>
  /** Opens a function by its code in the main window; answers the tab's content once it is in view. */
  openView(code: string): Promise<ElementHandle<Element>>
  /** All that a reader sees in the page. */
  text(page: Page): Promise<string>
  /** Writes a picture of the page to "test/pictures". */
  picture(name: string, page: Page): Promise<string>
  /** File dialogs answer these paths from now on; none cancels them. */
  answerDialogs(...paths: string[]): void
  /** Closes the main window as a user would, and answers the exit code. */
  stop(): Promise<number | null>
}

export interface TerminalOptions {
  /** The home of an earlier run, to go on where it ended. */
  home?: string
  /** A back end that the test runs, in place of the terminal's own: it outlives a restart. */
  backend?: Pick<Backend, 'port'>
  /** What the installation decides otherwise than usual. */
  settings?: Partial<InstallationSettings>
  env?: Record<string, string>
  /** An X display, such as ":7", to show real windows on. */
  display?: string
  /** What to start in place of the built main process. */
  program?: string
  /** A row of `scripts/variants.mjs`; the other options go over what it says. */
  variant?: string
}

interface VariantStart extends Pick<TerminalOptions, 'program' | 'env' | 'settings'> {
  args?: string[]
}

const homes = new Set<string>()
process.on('exit', () => {
  for (const home of homes) rmSync(home, { recursive: true, force: true })
})
// Test runs end their workers by this signal, and only a process that ends by itself comes to its "exit".
process.once('SIGTERM', () => process.exit())

async function waitFor<T>(what: string, find: () => T | undefined | Promise<T | undefined>) {
  const end = Date.now() + PATIENCE
  while (Date.now() < end) {
    const found = await find()
    if (found) return found
    await new Promise((resolve) => setTimeout(resolve, 20))
  }
  throw new Error(`Waited in vain for ${what}`)
}

const REPORTS = '/report/query'

/** The start asks for the sector tree behind the first views: trouble with it would put a question over all of them. */
const sectorTreeAsked = (site: string) =>
  waitFor('the request for the sector tree', async () => {
    const calls = await (await fetch(controlAddress(site, 'log', { path: REPORTS }))).text()
    return /ParentCode\W+\[0\]/.test(calls) || undefined
  })

/** Builds what is out of date, and answers how a variant is started. */
export async function prepareStart(variant?: string): Promise<VariantStart> {
  const ready = new URL('../../scripts/ready.mjs', import.meta.url).href
  const { setup, buildVariant } = (await import(ready)) as {
    setup(): void
    buildVariant(name: string): VariantStart
  }
  // A test run has built the programs before it began; measurements and tools have not.
  if (!process.env.VITEST) setup()
  return variant ? buildVariant(variant) : {}
}

/** Starts the real application, without a display unless one is named, with a home and user data of its own. */
export async function startTerminal(options: TerminalOptions = {}): Promise<Terminal> {
  const home = options.home ?? mkdtempSync(join(tmpdir(), 'terminal-'))
  homes.add(home)
  const data = join(home, 'data')
  const portFile = join(data, 'engine', 'DevToolsActivePort')
  rmSync(portFile, { force: true })
  const settingsFile = join(home, 'settings.json')
  const variant = await prepareStart(options.variant)
  const onBackend = options.backend && {
    sites: { 4: { protocol: 'http', host: '127.0.0.1', port: options.backend.port } },
  }
  const given = [variant.settings, onBackend, options.settings]
  const settings: object | false = given.some(Boolean) && Object.assign({}, ...given)
  if (settings) writeFileSync(settingsFile, JSON.stringify(settings))

  let output = ''
  const program = join(root, options.program ?? variant.program ?? '.cache/programs/main.js')
  const started = Date.now()
  const child = fork(
    program,
    [
      ...(variant.args ?? []),
      ...(options.display ? [] : ['--headless']),
      '--remote-debugging-port=0',
    ],
    {
      execArgv: [],
      cwd: root,
      silent: true,
      env: {
        ...process.env,
        HOME: home,
        DEVUZUD_USER_DATA: data,
        DEVUZUD_CONTROL: '1',
        ...(settings && { DEVUZUD_SETTINGS: settingsFile }),
        ...(options.display && { DISPLAY: options.display }),
        ...variant.env,
        ...options.env,
      },
    },
  )
  for (const stream of [child.stdout, child.stderr])
    stream?.on('data', (chunk: Buffer) => (output += chunk.toString()))
  const ended = once(child, 'exit').then(([code]) => code as number | null)

  const address = await waitFor('the browser engine', () => {
    if (child.exitCode !== null) throw new Error(`The terminal ended at once:\n${output}`)
    const [port, path] = existsSync(portFile) ? readFileSync(portFile, 'utf8').split('\n') : []
    return path && `ws://127.0.0.1:${port}${path}`
  })
  const browser = await connect({ browserWSEndpoint: address, defaultViewport: null })

  const page: Terminal['page'] = (name) =>
    waitFor(`the page "${name}"`, async () => {
      const address = new RegExp(`^[^#?]*/${name}/?([#?]|$)`)
      // A page that closes just now is listed without a frame, and can't tell its address itself.
      const target = browser
        .targets()
        .find((shown) => shown.type() === 'page' && address.test(shown.url()))
      const found = await target?.page()
      found?.setDefaultTimeout(PATIENCE)
      const state = await found?.evaluate(() => document.readyState).catch(() => undefined)
      return state === 'complete' ? found : undefined
    })

  /** Where the terminal's own back end listens. */
  async function ownPort() {
    const main = await page('index')
    return (await main.evaluate(() => zuf.api.user.getNetwork())).mainSite['@Port']
  }

  return {
    home,
    process: child,
    started,
    browser,
    page,
    async signIn({ loginName, password = 'Terminal-2026' } = { loginName: '13800000001' }) {
      const main = await page('index')
      await liveOnMarketDay(main)
      await main.locator('[placeholder="请输入手机号/邮箱"]').fill(loginName)
      await main.locator('[placeholder="请输入密码"]').fill(password)
      await main.locator('[type="submit"]:enabled').click()
      await main.waitForFunction(() => location.hash === '#/main')
      return main
    },
    async control<T>(name: string, parameters: Record<string, string> = {}) {
      const site = `http://127.0.0.1:${options.backend?.port ?? (await ownPort())}`
      if (name === 'trouble' && parameters.path === REPORTS) await sectorTreeAsked(site)
      return (await fetch(controlAddress(site, name, parameters))).json() as Promise<T>
    },
    async openView(code) {
      const main = await page('index')
      // Numbers select a view; other codes name one of the user's functions.
      await main.evaluate((wanted) => {
        const { platform } = zuf.api
        if (Number(wanted)) void platform.publish('vyr/main/tab/create', { code: wanted })
        else platform.executeFunctionByCode(wanted)
      }, code)
      const content = `:is([data-code="${code}"], [data-function-code="${code}"])`
      const found = await main.waitForSelector(content, { visible: true, timeout: PATIENCE })
      return found!
    },
    text: (shown) => shown.evaluate(() => document.body.innerText),
    async picture(name, shown) {
      const folder = join(root, 'test/pictures')
      mkdirSync(folder, { recursive: true })
      const path = join(folder, `${name}.png`)
      await shown.screenshot({ path: path as `${string}.png` })
      return path
    },
    answerDialogs: (...paths) => void child.send({ dialogs: paths }),
    async stop() {
      if (child.exitCode !== null) return ended
      const timer = setTimeout(() => child.kill('SIGKILL'), PATIENCE)
      // The page goes while it is being asked, or has never come.
      await page('index')
        .then((main) =>
          main.evaluate(async () => (await zuf.api.platform.getWindowById(zuf.id))?.close()),
        )
        .catch(() => undefined)
      return ended.finally(() => clearTimeout(timer))
    },
  }
}

declare global {
  /** What functions that run in a page find there. */
  const zuf: import('@/contract/zuf').Zuf
}
