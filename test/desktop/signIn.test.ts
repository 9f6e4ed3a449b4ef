/*
 * Plays a user who signs in to the terminal: it fills the forms in the real page and checks what
 * the page shows and which calls reach a local back end. The helpers work on the terminal and page
 * that start() set last, so each test has to start one first and stop it before starting the next.
 * Through control() a test reads the back end's log and codes, or makes it fail, answer oddly or
 * fall silent. Tests in one group share a terminal and build on the state that the one before has
 * left.
 */
import type { lookup } from 'node:dns'
import { execFileSync } from 'node:child_process'
import { once } from 'node:events'
import { existsSync } from 'node:fs'
import { mkdtemp, rm, writeFile } from 'node:fs/promises'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { Server } from 'proxy-chain'
import type { Page } from 'puppeteer-core'
import { afterAll, afterEach, beforeAll, beforeEach, describe, expect, it } from 'vitest'
import { WebSocketServer } from 'ws'
import { startBackend } from '@/backend'
import { inDialog } from '../support/hands'
import { startTerminal, type Terminal, type TerminalOptions } from '../support/terminal'

const password = 'Terminal-2026'
const mobile = (account: number) => `1380000000${account}`

let terminal: Terminal
let page: Page

async function start(options?: TerminalOptions) {
  // Replaces the shared terminal without stopping the old one, so the caller must have ended that
  // first.
  terminal = await startTerminal(options)
  page = await terminal.page('index')
}

/** Asks the local back end for what no terminal may know. */
const control = <T>(name: string, params = {}) => terminal.control<T>(name, params)

/** The names of the calls that have reached the back end since the last time. */
async function callsSince() {
  // Reading also empties the log. A test can therefore call this just to forget what came before,
  // but it cannot read the same calls twice.
  const calls = await control<{ path: string; params: object }[]>('log', { clear: 1 })
  // Keeps the last part of the path: /usercenter/auth/zd/login becomes "login".
  return calls.map(({ path, params }) => ({ name: path.split('/').pop(), params }))
}

/** Has the account service give another answer: the next time, or every time. */
const answerOddly = (call: string, reply: object, times = '') =>
  control('trouble', {
    path: `/usercenter/auth/${call}`,
    kind: 'odd',
    reply: JSON.stringify(reply),
    times,
  })

const field = (placeholder: string) => page.locator(`[placeholder="${placeholder}"]`)
const press = (caption: string) => page.locator(`button::-p-text(${caption})`).click()
const tick = (label: string) => page.locator(`label::-p-text(${label})`).click()
const seen = (text: string) => page.waitForSelector(`::-p-text(${text})`, { visible: true })
/**
 * Reads once and throws when the field is not there, so tests poll it where the form may still be
 * on its way.
 */
const valueOf = (placeholder: string) =>
  page.$eval(`[placeholder="${placeholder}"]`, (input) => (input as HTMLInputElement).value)
const enterMain = () => page.waitForFunction(() => location.hash === '#/main')

const signedInUser = () =>
  page.evaluate(async () => {
    // The page gets the user as JSON text, which has to be parsed before the name can be read.
    const { userInfo } = JSON.parse((await zuf.api.user.userInfo())!)
    return userInfo.loginName as string
  })

async function fill(account: number, secret = password) {
  await page.waitForSelector('[type="submit"]:enabled')
  await field('请输入手机号/邮箱').fill(mobile(account))
  await field('请输入密码').fill(secret)
}

async function submit(account: number, secret?: string) {
  // An omitted secret is passed on as undefined, which makes fill use its default password.
  await fill(account, secret)
  await press('登 录')
}

describe('an accepted sign-in', () => {
  beforeAll(() => start())
  afterAll(() => terminal.stop())

  it('asks for the server list once at the start and once before the encrypted call', async () => {
    // Each try empties the log, so this passes with the try that finds exactly one call. What is
    // read after the sign-in then starts from there.
    await expect.poll(callsSince).toEqual([expect.objectContaining({ name: 'serverlist' })])
    await submit(1)
    await enterMain()
    const [list, login] = await callsSince()
    expect([list?.name, login?.name]).toEqual(['serverlist', 'login'])
    // These two names are the whole of the request: neither account nor password may appear as a
    // parameter of its own.
    expect(Object.keys(login!.params)).toEqual(['ReqBody', 'Key'])
  })

  it('signs calls with the token that the last refresh has brought', async () => {
    const askForLog = () => page.evaluate(async () => (await zuf.api.user.getLoginInfo()).status)
    expect(await askForLog()).toBe(200)
    // Makes the token in use invalid: the same call now gives 401 until a refresh brings another.
    await control('expire')
    expect(await askForLog()).toBe(401)
    await page.evaluate(() => zuf.api.user.refreshToken())
    expect(await askForLog()).toBe(200)

    // A reply that claims success but brings no tokens, for one time only. It must not pass for a
    // success, and the token in use must survive it: the log call still gives 200, and the next
    // refresh works again.
    await answerOddly('refreshtoken', { status: 200, data: {} }, '1')
    const renew = () => page.evaluate(async () => JSON.parse(await zuf.api.user.refreshToken()))
    expect((await renew()).status).toBeUndefined()
    expect(await askForLog()).toBe(200)
    expect((await renew()).status).toBe(200)
  })

  it('offers a new sign-in for as long as the service does not know the old one', async () => {
    // Pretends that the network went away and came back. The frame after each change lets the page
    // react to both states; set in one go, they could pass as no change at all.
    const renew = () =>
      page.evaluate(`(async () => {
        const { $pinia } = document.querySelector('#app').__vue_app__.config.globalProperties
        for (const status of ['OFFLINE', 'ONLINE']) {
          $pinia._s.get('common').changeNetworkStatus(status)
          await new Promise(requestAnimationFrame)
        }
      })()`)
    // Given without a number of times, so it holds for every refresh until the trouble is cleared
    // below.
    await answerOddly('refreshtoken', { status: 401, msg: '登录已过期' })
    await renew()
    await inDialog(page, '提示').seen('登录已失效')
    await inDialog(page, '提示').press('确定')
    await press('重新登录')
    await inDialog(page, '提示').press('取消')

    // Without parameters this ends the trouble, so the next refresh succeeds and the offer has to
    // vanish by itself.
    await control('trouble')
    await renew()
    await page.waitForFunction(() => !document.body.innerText.includes('重新登录'))
  })
})

describe('the forms', () => {
  beforeAll(() => start())
  afterAll(() => terminal.stop())

  it('say why a sign-in was refused, and keep what was typed', async () => {
    await submit(2, 'wrong')
    await seen('账号或密码错误')
    expect(await valueOf('请输入密码')).toBe('wrong')

    // The server list is asked for before each sign-in, so its failure alone is enough to stop one
    // before the password is sent.
    await control('trouble', { path: '/usercenter/auth/zd/serverlist', kind: 'fail', times: 1 })
    await press('登 录')
    await seen('连接服务器失败，请检查网络')

    const tokens = { access_token: 'a', refresh_token: 'b' }
    const user = { userId: '2000002', loginName: mobile(2) }
    // Both replies carry status 200 but lack something needed: the first has null for the access
    // token, the second no user id, since JSON.stringify drops undefined. Neither may count as a
    // sign-in.
    for (const data of [
      { userInfo: user, ...tokens, access_token: null },
      { userInfo: { ...user, userId: undefined }, ...tokens },
    ]) {
      await answerOddly('zd/login', { status: 200, data }, '1')
      await press('登 录')
      await seen('服务器无法处理请求')
    }

    // The sign-ins above went through without touching this box, so it starts ticked and this
    // click clears it.
    await tick('同意')
    await press('登 录')
    await seen('请先阅读并同意用户协议和隐私政策')
  })

  it('take a code that was sent by SMS', async () => {
    await press('短信登录')
    await field('手机号').fill(mobile(2))
    await press('获取验证码')
    // The countdown appears once the code has been requested, so the back end is asked for the
    // codes only afterwards.
    await seen('重新获取 60s')
    const codes = await control<Record<string, string>>('codes')
    await field('短信验证码').fill(codes[mobile(2)]!)
    await press('登 录')
    await enterMain()
    expect(await signedInUser()).toBe(mobile(2))
  })
})

describe('a first sign-in', () => {
  // Both tests end signed in on the main page, so each needs a fresh terminal.
  beforeEach(() => start())
  afterEach(() => terminal.stop())

  it('leads to a new password', async () => {
    await submit(3)
    await field('请输入初始密码').fill(password)
    await field('请输入10-18位密码').fill('Changed-2026')
    await field('请确认新密码').fill('Changed-2026')
    await press('确定')
    await enterMain()
    expect(await signedInUser()).toBe(mobile(3))
  })

  it('leads to the missing information', async () => {
    await submit(4)
    // The number is carried over from the sign-in form. It is polled because the form for the
    // missing information appears only after the service has answered.
    await expect.poll(() => valueOf('请输入手机号码')).toBe(mobile(4))
    await press('完成')
    await seen('姓名不能为空')
    await field('请输入姓名').fill('王一')
    await field('请输入验证码').fill('123456')
    await press('完成')
    const confirm = await page.waitForSelector('button::-p-text(确认)', { visible: true })
    // Forgets the calls up to here, so that the count below covers the confirmation alone.
    await callsSince()
    // Both clicks happen within one script, before the page can redraw or disable the button. The
    // information must still be sent only once.
    await confirm!.evaluate((button) => [button.click(), button.click()])
    await enterMain()
    expect((await callsSince()).filter(({ name }) => name === 'idinfomod')).toHaveLength(1)
    expect(await signedInUser()).toBe(mobile(4))
  })
})

/**
 * Text and not a function, because it is put into scripts that reach the page's store from
 * outside.
 */
const rootStore = `document.querySelector('#app').__vue_app__.config.globalProperties.$pinia._s.get('root')`
const look = () =>
  page.evaluate(() => [
    document.querySelector('#app')!.className,
    getComputedStyle(document.documentElement).fontSize,
  ])

it('finds the account and the settings again after a restart, and the sign-in after a crash', async () => {
  await start()
  await fill(1)
  await tick('记住密码')
  await press('登 录')
  await enterMain()
  expect(await look()).toEqual(['theme-white white-red', '12px'])
  // Moves two settings away from their defaults: the size goes from 12px to 13px and white-red
  // becomes white-green, so the restart shows whether both were kept.
  await page.evaluate(`${rootStore}.setAppearance({ fontLevel: 3, riseColor: 'green' })`)
  // Who has left is signed out here also when the service doesn't say so in time.
  await control('trouble', { path: '/usercenter/auth/zd/logout', kind: 'silence' })
  await terminal.stop()

  await start({ home: terminal.home })
  // The same home brings back the account and the password, but after an orderly stop the form
  // must still be submitted.
  await expect.poll(() => valueOf('请输入密码')).toBe(password)
  expect(await valueOf('请输入手机号/邮箱')).toBe(mobile(1))
  await press('登 录')
  await enterMain()
  expect(await look()).toEqual(['theme-white white-green', '13px'])
  const ended = once(terminal.process, 'exit')
  // The process gets no chance to sign out or tidy up. The next start must therefore reach the
  // main page without any form being filled.
  terminal.process.kill('SIGKILL')
  await ended

  await start({ home: terminal.home })
  await enterMain()
  expect(await signedInUser()).toBe(mobile(1))
  await terminal.stop()
})

/** A proxy may know names that this computer does not. */
const everythingIsHere = ((
  _name: string,
  _options: object,
  found: (...answer: unknown[]) => void,
) => found(null, [{ address: '127.0.0.1', family: 4 }])) as typeof lookup

/** As when the user logs out of the desktop. */
function killEngine({ process: { pid } }: Terminal) {
  // Looks for a direct child of the terminal by its command line. Exactly one must match: with
  // none pgrep fails and throws, and two lines would not make a number.
  const engine = execFileSync('pgrep', ['-P', String(pid), '-f', 'remote-debugging-pipe'])
  process.kill(Number(engine), 'SIGKILL')
}

it.each([
  ['it was closed while its page was too busy for that', (ending: Terminal) => ending.stop()],
  ['its engine has gone first', killEngine],
])('is signed out after %s', async (_, end) => {
  // Hides the shared terminal of the same name, so the helpers above, which use the shared page,
  // do not act on this one.
  const terminal = await startTerminal()
  const main = await terminal.signIn()
  await main.waitForSelector('[role=tabpanel]', { visible: true })
  const shared = join(terminal.home, '.config/zive_shared_state.json')
  expect(existsSync(shared)).toBe(true)
  await main.evaluate(async () => {
    const own = await zuf.api.platform.getWindowById(zuf.id)
    // Blocks the page for five seconds as soon as the window is to close, so the page cannot do
    // the signing out in time and something outside it has to.
    await own?.on('close', () => {
      for (const end = performance.now() + 5_000; performance.now() < end;);
    })
  })
  const ended = once(terminal.process, 'exit')
  await end(terminal)
  // Code 0 and no signal: the terminal must end in an orderly way even when its engine was killed.
  // The shared file, there while the user was signed in, must be gone.
  expect(await ended).toEqual([0, null])
  expect(existsSync(shared)).toBe(false)
})

it('reaches the main site through a proxy that asks who is there', async () => {
  // Gets a host name only after the right user and password, so an entry proves both the way
  // through the proxy and the sign-in there.
  const passed: string[] = []
  const proxy = new Server({
    port: 0,
    host: '127.0.0.1',
    prepareRequestFunction({ username, password: secret, hostname }) {
      const isKnown = username === 'trader' && secret === 'secret'
      if (isKnown) passed.push(hostname)
      return {
        requestAuthentication: !isKnown,
        dnsLookup: everythingIsHere,
      }
    },
  })
  const sockets = new WebSocketServer({ port: 0 })
  sockets.on('connection', (socket) => socket.send('hello'))
  // Both must be running before their ports are read for the settings file and the form.
  const [backend] = await Promise.all([startBackend(), proxy.listen()])
  const folder = await mkdtemp(join(tmpdir(), 'settings-'))
  const settings = { sites: { 4: { protocol: 'http', host: 'site.example', port: backend.port } } }
  await writeFile(join(folder, 'settings.json'), JSON.stringify(settings))

  await start({ env: { DEVUZUD_SETTINGS: join(folder, 'settings.json') } })
  // No proxy is set yet, and the site's name is known only to the proxy, so this attempt has to
  // fail.
  await submit(1)
  await seen('连接服务器失败，请检查网络')

  const fillProxy = (label: string, text: string) =>
    page.locator(`[role="dialog"] [aria-label="${label}"]`).fill(text)
  await page.locator('[title="网络设置"]').click()
  await page.locator('[aria-label="代理类型"]').click()
  await page.locator('li::-p-text(HTTP代理)').click()
  await fillProxy('地址', '127.0.0.1')
  await fillProxy('端口', String(proxy.port))
  await fillProxy('用户名', 'trader')
  // First a wrong password, so that the success below can only come from the right one.
  await fillProxy('密码', 'wrong')
  await press('连接测试')
  await seen('连接服务器失败，请检查网络')
  await fillProxy('密码', 'secret')
  await press('连接测试')
  await seen('连接成功')
  expect(passed).toContain('site.example')

  // The function runs in the page and sees nothing of this scope, so the port is handed over as an
  // argument.
  const hearing = page.evaluate(
    (port) =>
      new Promise((resolve) => {
        const socket = new WebSocket(`ws://quotes.example:${port}`)
        socket.onmessage = ({ data }) => resolve(data)
      }),
    (sockets.address() as AddressInfo).port,
  )
  expect(await hearing).toBe('hello')
  // Sockets must take the same way as requests, although the proxy was set after the page had
  // loaded.
  expect(passed).toContain('quotes.example')

  await terminal.stop()
  sockets.close()
  await Promise.all([proxy.close(true), backend.close(), rm(folder, { recursive: true })])
})
