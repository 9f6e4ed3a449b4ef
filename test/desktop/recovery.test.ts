import { execFile, execFileSync, spawn } from 'node:child_process'
import { once } from 'node:events'
import {
  existsSync,
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  rmSync,
  writeFileSync,
} from 'node:fs'
import { join } from 'node:path'
import { promisify } from 'node:util'
import type { Page } from 'puppeteer-core'
import { afterAll, beforeAll, expect, it } from 'vitest'
import { startTerminal, type Terminal } from '../support/terminal'

let terminal: Terminal
let main: Page
beforeAll(async () => {
  terminal = await startTerminal()
  main = await terminal.page('index')
})
afterAll(() => terminal.stop())

const logs = () => join(terminal.home, 'data/logs')
function dailyLog() {
  const names = readdirSync(logs()).filter((name) => /^zuf3-\d/.test(name))
  return names.map((name) => readFileSync(join(logs(), name), 'utf8')).join('')
}

/** Runs one of the built programs to its end; it fails with any exit code but 0. */
function run(program: string, userData: string, ...args: string[]) {
  const env = { ...process.env, DEVUZUD_USER_DATA: join(terminal.home, userData) }
  const words = [`.cache/programs/${program}.js`, '--headless', ...args]
  return promisify(execFile)(process.execPath, words, { env, timeout: 30_000 })
}

it('signs in with the password when the server has ended the shared sign-in', async () => {
  await main.waitForSelector('[type="submit"]:enabled')
  const entry = {
    tokenType: 'com.vamo.app.ai',
    loginStatus: 'logged_in',
    tokenExpiresAt: Date.now() + 3_600_000,
    status: 200,
    code: 200,
    data: {
      access_token: 'ended',
      refresh_token: 'ended',
      userInfo: { userId: '2000001', loginName: '13800000001' },
    },
  }
  mkdirSync(join(terminal.home, '.config'), { recursive: true })
  writeFileSync(join(terminal.home, '.config/zive_shared_state.json'), JSON.stringify([entry]))
  await terminal.signIn()
  expect((await main.evaluate(() => zuf.api.user.getUserInfo())).status).toBe(200)
})

it("logs the failure of a page's handler with the page's stack", async () => {
  await main.evaluate(async () => {
    await zuf.api.platform.subscribe('tour/stop', function brokenHandler() {
      throw new Error('out of order')
    })
    await zuf.api.platform.publish('tour/stop')
  })
  await expect.poll(dailyLog).toMatch(/\[error\] out of order .*\n +at .*brokenHandler/)
  expect(existsSync(join(logs(), 'zuf3-exceptions.log'))).toBe(false)
})

it('tells a second terminal in one line that it runs, and comes to the front', async () => {
  await main.evaluate(() => zuf.api.platform.minWindow(zuf.id))
  expect(await run('main', 'data')).toEqual({ stdout: 'Devuzud is running already.\n', stderr: '' })
  const isMinimized = () =>
    main.evaluate(async () => (await zuf.api.platform.getWindowById(zuf.id))?.isMinimized())
  await expect.poll(isMinimized).toBe(false)
})

/** Makes an application whose one page runs this script. */
function addApplication(script: string) {
  const folder = mkdtempSync(join(terminal.home, 'application-'))
  const home = { id: 'home', home: true, path: 'zuf://dist/index' }
  mkdirSync(join(folder, 'dist'))
  writeFileSync(join(folder, 'dist/index.html'), `<script>${script}</script>`)
  writeFileSync(
    join(folder, 'config.js'),
    `module.exports = ${JSON.stringify({ routes: [home], plugins: [] })}`,
  )
  return folder
}

it('starts another application only with a configuration', async () => {
  const folder = addApplication(`zuf.api.logger.info('here is ' + zuf.id)
    zuf.api.platform.getWindowById(zuf.id).then((own) => own.close())`)
  expect((await run('cli', 'other', '--application', folder)).stdout).toContain('here is 1')
  rmSync(join(folder, 'config.js'))
  const { stdout } = await run('cli', 'other', '--app', folder)
  expect(stdout).toContain(`[${folder}]应用无配置文件，无法启动`)
})

it('starts itself anew at its console, where Ctrl+C still ends it', async () => {
  const folder = addApplication(`const { logger, platform, storage } = zuf.api
    storage.get('known').then(async (known) => {
      if (known) return logger.info('here again')
      await storage.set('known', 'yes')
      await platform.relaunch()
    })`)
  // Without `exec` some shells wait there as well, and answer Ctrl+C with a code of their own.
  const command = `exec '${process.execPath}' .cache/programs/cli.js --app '${folder}' --headless`
  const env = { ...process.env, DEVUZUD_USER_DATA: join(terminal.home, 'anew') }
  const console = spawn('script', ['-qefc', command, '/dev/null'], { env })
  let output = ''
  console.stdout.on('data', (chunk) => (output += chunk))
  const ended = once(console, 'exit')
  await expect.poll(() => output).toContain('here again')
  console.stdin.write('\x03')
  expect(await ended).toEqual([0, null])
})

it('starts a local back end that has died again, where the pages know it', async () => {
  const serverList = () => main.evaluate(() => zuf.api.storage.get('serverlist'))
  const withOldKey = await serverList()
  const pid = execFileSync('pgrep', ['-P', String(terminal.process.pid), '-f', 'backend.js'])
  process.kill(Number(pid), 'SIGKILL')
  await expect.poll(dailyLog).toContain('The local back end has ended (SIGKILL)')
  const status = async () => (await main.evaluate(() => zuf.api.user.getUserInfo())).status
  await expect.poll(status).toBe(200)
  await expect.poll(serverList).not.toBe(withOldKey)
})

/** A page that has crashed is lost to the test as well: this asks whichever shows now. */
async function inWindow<T>(page: Page, expression: string) {
  const session = await page.createCDPSession()
  const { result } = await session.send('Runtime.evaluate', { expression, returnByValue: true })
  await session.detach()
  return result.value as T
}

async function crash(page: Page) {
  page.on('error', () => undefined)
  void (await page.createCDPSession()).send('Page.crash').catch(() => undefined)
}

it('brings a crashed window of articles back with its article, but not one that it crashes of', async () => {
  const { mainSite } = await main.evaluate(() => zuf.api.user.getNetwork())
  const url = `http://127.0.0.1:${mainSite['@Port']}/web/page/2011`
  const beside = await terminal.page('newWindow')
  const shown = () => inWindow(beside, `[window.isOld, document.querySelector('zuf-webview')?.src]`)
  await main.evaluate(
    (wanted) => zuf.api.platform.openPage({ url: wanted, title: '文章', isOpen: true }),
    url,
  )
  await expect.poll(shown).toEqual([null, url])
  for (const comesBack of [url, null]) {
    await inWindow(beside, 'void (isOld = true)')
    await crash(beside)
    await expect.poll(shown).toEqual([null, comesBack])
  }
})

it("brings a crashed main window back, with the user's settings", async () => {
  await main.evaluate(async () => {
    const store = await zuf.api.fs.createStorageTo(
      String(JSON.parse((await zuf.api.user.userInfo())!).userInfo.userId),
    )
    const appearance = { fontLevel: 4, riseColor: 'green' }
    await store!.set('system.setting', JSON.stringify({ appearance }))
  })
  await crash(main)
  await expect.poll(dailyLog).toContain('window crashed:')
  const look = `[location.hash, document.querySelector('#app')?.className, document.documentElement.style.fontSize]`
  await expect
    .poll(() => inWindow(main, look))
    .toEqual(['#/main', 'theme-white white-green', '14px'])
})

it('ends when the engine has closed the main window without asking', async () => {
  await terminal.page('messageNotifyWindow')
  const ended = once(terminal.process, 'exit')
  await main.close().catch(() => undefined)
  expect(await ended).toEqual([0, null])
})
