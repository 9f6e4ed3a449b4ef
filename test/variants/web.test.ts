/*
 * Runs the terminal as a web site in a real browser and checks sign-in, downloads, frames and tabs
 * against a live backend. One page serves nearly all tests and keeps its state, so their order
 * matters: the price set early is expected after later reloads, and the sign-out comes near the
 * end. Listeners gather page errors, warnings and dialogs in arrays that the tests read. `control`
 * changes the backend from outside, while the frame helpers open a page in a tab, press its
 * buttons and read the replies it has listed.
 */
import { createHmac } from 'node:crypto'
import { mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { read, utils, write } from '@e965/xlsx'
import { launch, type Browser, type Frame, type Page } from 'puppeteer-core'
import { afterAll, afterEach, beforeAll, expect, it } from 'vitest'
import type { Backend } from '@/backend'
import { controlAddress } from '@/backend/control/key'
import { startWebSite } from '@/scripts/webSite'
import { findEngine } from '@/shell/engine/find'
import { PATIENCE, prepareStart } from '../support/terminal'

const downloads = mkdtempSync(join(tmpdir(), 'web-'))
let site: Backend
let browser: Browser
let page: Page
const errors: string[] = []
/**
 * Warnings are not cleared between tests, so counts taken from them add up.
 */
const warnings: string[] = []
const alerts: string[] = []

beforeAll(async () => {
  const { env } = await prepareStart('web')
  site = await startWebSite(env!.DEVUZUD_APP_FOLDER!, { date: 20261225, clock: '10:30' })
  browser = await launch({
    executablePath: findEngine(),
    // A browser trusts no page that comes unencrypted under such a name.
    args: ['--no-sandbox', '--host-resolver-rules=MAP terminal.test 127.0.0.1'],
    defaultViewport: { width: 1440, height: 860 },
    downloadBehavior: { policy: 'allow', downloadPath: downloads },
  })
  page = await browser.newPage()
  page.setDefaultTimeout(PATIENCE)
  page.on('pageerror', (error) => errors.push(String(error)))
  page.on('console', (line) => line.type() === 'warn' && warnings.push(line.text()))
  // An open dialog blocks its page until it is answered, so each is accepted at once and its text
  // kept.
  page.on('dialog', (dialog) => {
    alerts.push(dialog.message())
    void dialog.accept()
  })
})
// `splice(0)` also empties the list, so an error fails the test it came up in and not the next one
// as well.
afterEach(() => expect(errors.splice(0)).toEqual([]))
afterAll(async () => {
  await browser.close()
  await site.close()
  rmSync(downloads, { recursive: true })
})

const control = (name: string, parameters: Record<string, string>) =>
  fetch(controlAddress(site.url, name, parameters))

const texts = (selector: string) =>
  page.$$eval(selector, (all) => all.map((each) => each.textContent!.trim()))
const click = (selector: string) => page.locator(selector).click()
/**
 * Joining makes the comparison strict: two selected tabs would give "a,b", and none an empty text.
 */
const shownTab = async () => (await texts('header [role=tab][aria-selected=true]')).join()
const WATCHED = '[aria-label=自选股] .grid-row'
/**
 * During a reload the page's context goes away and the query rejects. That counts as no row yet,
 * so polling goes on.
 */
const firstRow = async () => (await texts(WATCHED).catch(() => []))[0]
const saved = (name: string) => readFileSync(join(downloads, name))
const token = () => page.evaluate(() => zuf.api.pluginFin.getToken())

it('turns a stranger away from the main window, and signs in by address as "QVWB"', async () => {
  await page.goto(`${site.url}/#/main`)
  await expect.poll(firstRow).toContain('贵州茅台')
  // Taking the alerts out here lets a later test expect an empty list after its reloads.
  expect(alerts.splice(0)).toEqual(['请先登录'])
  expect(await page.$('header [aria-label=最小化]')).toBeNull()
  const signIns = await page.evaluate(async () => JSON.stringify(await zuf.api.user.getLoginInfo()))
  expect(signIns).toContain('QVWB')
})

it('shows a set price on the board and in the chart, and saves the chart in the browser', async () => {
  await control('clock', { speed: '0' })
  await control('price', { code: '600519.XSHG', price: '1411.23' })
  await expect.poll(firstRow).toContain('1411.23')
  // The worker reads the market tables.
  await page.waitForFunction(() => zuf.api.fin.cache.getProductList(['XSHE']).length)

  await page.locator('.home ::-p-text(导出)').hover()
  await click('.home ::-p-text(导出)')
  await click('::-p-text(导出数据)')
  // The workbook is the first download, so the folder's joined names end with it, and index 0
  // below is that file. The `$` keeps out a partial download with a further ending.
  await expect.poll(() => readdirSync(downloads).join()).toMatch(/贵州茅台.*\.xlsx$/)
  const [sheet] = Object.values(read(saved(readdirSync(downloads)[0]!)).Sheets)
  expect(utils.sheet_to_csv(sheet!)).toContain('1411.23')

  await click('.home ::-p-text(导出)')
  await click('::-p-text(导出图形)')
  // With two files the image may stand anywhere in the joined list, so its name may end at a
  // comma. `[^,]*` keeps the match within one name.
  await expect.poll(() => readdirSync(downloads).join()).toMatch(/贵州茅台[^,]*\.png(,|$)/)
})

it('stays signed in over reloads, each of which renews the tokens', async () => {
  // The second round shows that a renewed sign-in can itself be renewed.
  for (let round = 0; round < 2; round++) {
    const before = await token()
    await page.reload()
    await expect.poll(firstRow).toContain('1411.23')
    expect(await token()).not.toBe(before)
    expect(await page.evaluate(() => zuf.api.storage.get('appTokenAi'))).toBe(await token())
  }
  expect(alerts).toEqual([])
})

it('imports a workbook through the file chooser of the page', async () => {
  await page.evaluate(() => zuf.api.individual.openIndividualManager())
  await click('.watch-lists button::-p-text(导入)')
  await click('button::-p-text(下载模板)')
  await expect.poll(() => readdirSync(downloads).join()).toMatch(/模板\.xlsx(,|$)/)
  const book = read(saved(readdirSync(downloads).find((name) => name.includes('模板'))!))
  // The template is written back under another name with its content as it came, which gives the
  // import a workbook of the expected layout.
  const path = join(downloads, 'chosen.xlsx')
  writeFileSync(path, write(book, { type: 'buffer' }))
  // The wait has to be in place before the click, or the chooser could open unnoticed.
  const [chooser] = await Promise.all([
    page.waitForFileChooser(),
    click('button::-p-text(选择文件)'),
  ])
  await chooser.accept([path])
  await page.waitForSelector('::-p-text(成功导入文件)')
  await page.reload()
  await expect.poll(firstRow).toContain('贵州茅台')
})

/**
 * Finds a frame by the beginning of its address, so a query such as `?left` tells it from others
 * on the same path. Waiting for the complete document lets the page's own scripts run before a
 * button is pressed.
 */
async function loadedFrame(url: string) {
  const frame = await page.waitForFrame((shown) => shown.url().startsWith(url))
  await frame.waitForFunction(() => document.readyState === 'complete')
  return frame
}

async function openFrame(url: string) {
  await page.evaluate((wanted) => zuf.api.platform.openPage({ url: wanted, isOpen: true }), url)
  return loadedFrame(url)
}

/**
 * The page keeps each answer as a `reply` property on its list item, newest first.
 */
const replies = (frame: Frame) =>
  frame.$$eval('#replies li', (lines) =>
    lines.map((line) => Reflect.get(line, 'reply') as Record<string, unknown>),
  )

/**
 * The element's own `click()` works without a mouse position, so it does not matter whether the
 * button is in view.
 */
const press = (frame: Frame, name: string) =>
  frame.$eval(`[name=${name}]`, (button) => (button as HTMLElement).click())

/**
 * Counts the replies, presses, and waits for exactly one more, which is then at index 0. It suits
 * only requests that are answered; those that just switch tabs go through `press`.
 */
async function ask(frame: Frame, name: string) {
  const { length } = await replies(frame)
  await press(frame, name)
  await expect.poll(() => replies(frame)).toHaveLength(length + 1)
  return (await replies(frame))[0]!
}

it('answers every request of a listed page in a frame', async () => {
  const frame = await openFrame(`${site.url}/web/frame-requests`)
  await expect.poll(shownTab).toBe('框架通信示例')
  const access = await token()
  expect(await ask(frame, 'TOKEN')).toEqual({ type: 'TOKEN', requestId: 1, payload: access })
  expect((await ask(frame, 'USER_INFO')).payload).toMatchObject({ mobile: '13800000001' })
  // The signature is an HMAC-SHA256 keyed with the access token, so it is worked out again here
  // from the same token.
  expect((await ask(frame, 'SIGNATURE')).payload).toBe(
    createHmac('sha256', access).update('1700000000000').digest('hex'),
  )
  expect((await ask(frame, 'GETCONTAINERTYPE')).payload).toBe('rareraruzad-avu')
  expect(await ask(frame, 'loginJson')).toEqual({
    channel: 'loginJson',
    uuid: 5,
    params: expect.stringContaining(access),
  })
  expect(await ask(frame, 'queryChosenMenu')).toEqual({
    channel: 'getChosenMenu',
    menuList: await page.evaluate(() => zuf.api.favorite.getChosenMenu()),
  })
  // Arrays must agree in length here, so these two are all the tabs there are.
  expect((await ask(frame, 'getAllTabsMeta')).metas).toMatchObject([
    { title: '首页' },
    { title: '框架通信示例', isThird: true },
  ])
  await press(frame, 'newTab')
  await expect.poll(shownTab).toBe('新手指引')
  await press(frame, 'excuteFunctionByCode')
  await expect.poll(shownTab).toBe('用户反馈')
  expect((await ask(frame, 'ZUFFUNC')).payload).toBe(true)
  await expect.poll(shownTab).toBe('首页')
})

it('gives a page of the own origin keys, tabs and signed files, and has tabs for windows', async () => {
  const frame = await openFrame(`${site.url}/web/page/10606?again`)
  // The source text of a built-in function contains "native code". Once that is gone, the terminal
  // has put its own `window.open` into the frame.
  await frame.waitForFunction(() => !String(window.open).includes('native'))
  await frame.evaluate(() => void window.open('/web/web/policy.html'))
  await page.waitForFrame((shown) => shown.url().includes('policy.html'))
  // The browser's first blank page and the test's page: `window.open` has made a tab within the
  // terminal and no third page.
  expect(await browser.pages()).toHaveLength(2)

  await frame.$eval('button::-p-text(A股代码表)', (offer) => (offer as HTMLElement).click())
  // Reading throws until the file exists; the poll takes that as a failed try and repeats.
  await expect.poll(() => String(saved('A股代码表.csv'))).toContain('贵州茅台')

  await click('header [title=分享]')
  await expect.poll(shownTab).toBe('即时通讯')
  const chat = await page.waitForFrame((shown) => shown.url().includes('/web/page/2003'))
  await chat.waitForSelector('ol button::-p-text(打开)')
  await chat.waitForFunction(() => document.activeElement?.tagName === 'TEXTAREA')
  await page.waitForSelector('header .unread[title=即时通讯]', { hidden: true })
  expect(await chat.$$eval('form button', (all) => all.map((each) => each.textContent))).toEqual([
    '发送',
  ])

  await control('notice', { title: '停牌公告' })
  await page.waitForSelector('header .unread[title=消息通知]')

  await chat.waitForFunction(() => !String(window.open).includes('native'))
  // The click puts the focus into the frame, yet the key typed next has to arrive in an input of
  // the outer page.
  await chat.click('ol')
  await page.keyboard.press('6')
  await page.waitForFunction(() => (document.activeElement as HTMLInputElement).value === '6')
  await page.keyboard.press('Escape')
})

it('gives no token to a frame that is not listed, or has left its address', async () => {
  // The same server under another host name is another origin, which the server list does not hold
  // at first.
  const other = `http://localhost:${site.port}`
  const refusals = () => warnings.filter((text) => text === '找不到请求数据的iframe').length
  const foreign = await openFrame(`${other}/web/frame-requests`)
  await press(foreign, 'loginJson')
  await press(foreign, 'TOKEN')
  // Two presses leave one warning, and neither gets a reply.
  await expect.poll(refusals).toBe(1)
  expect(await replies(foreign)).toEqual([])

  // Adds the other address to the server list: `fetch` is replaced for one update, which then
  // receives the stored list with one more entry, and is put back afterwards.
  await page.evaluate(async (value) => {
    const servers = JSON.parse((await zuf.api.storage.get('serverlist'))!)
    servers.serverlist.push({ name: 'domain2', value })
    const { fetch } = window
    window.fetch = async () => Response.json({ data: servers })
    await zuf.api.user.updateServerlist(JSON.parse(zuf.api.user.getMainSiteServers())[0])
    window.fetch = fetch
  }, other)
  expect((await ask(foreign, 'TOKEN')).payload).toBe(await token())
  // The requests refused before are not answered late.
  expect(await replies(foreign)).toHaveLength(1)
  await page.evaluate(() =>
    zuf.api.platform.publish('ChangeSkin', { windowId: zuf.id, target: 'blue' } as never),
  )
  await expect
    .poll(() => replies(foreign))
    .toContainEqual({ channel: 'exexuteJavascript', params: expect.stringContaining('"Dark"') })

  const elsewhere = `${site.url}/web/frame-requests?left`
  // The timer lets `evaluate` return before the navigation destroys the context it runs in.
  await foreign.evaluate((url) => void setTimeout(() => location.assign(url)), elsewhere)
  const moved = await loadedFrame(elsewhere)
  await press(moved, 'TOKEN')
  await expect.poll(refusals).toBe(2)
  // Messages such as the skin change carry a `channel` and may arrive here too. An answer to
  // `TOKEN` would have a `type`.
  expect((await replies(moved)).filter(({ type }) => type)).toEqual([])
})

it('starts no second terminal in a tab', async () => {
  const frame = await openFrame(`${site.url}/?inside`)
  // The terminal's code defines this element first of all, before its document is complete.
  const hasBegun = () => !!customElements.get('zuf-webview')
  // Each window has its own registry of elements, so the outer page has the element and the frame
  // does not.
  expect([await page.evaluate(hasBegun), await frame.evaluate(hasBegun)]).toEqual([true, false])
  expect(await page.evaluate(() => zuf.api.user.refreshToken())).toContain('"status":200')
})

it('opens a view that could not be loaded once the server is back', async () => {
  // `data-load-state` is gone once the view has loaded, so its absence is the sign of success
  // below.
  const view = '[data-code="10404"] > .main-tab-content'
  await page.setOfflineMode(true)
  await page.evaluate(() => zuf.api.platform.publish('vyr/main/tab/create', { code: '10404' }))
  await page.waitForSelector(`${view}[data-load-state=failed]`)
  await page.setOfflineMode(false)
  await click(`${view} button::-p-text(重试)`)
  await page.waitForSelector(`${view}:not([data-load-state])`)
})

it('signs out for good, keeps what was chosen, and a remembered password unreadable', async () => {
  // Kept from before the sign-out, to show afterwards that it is neither stored nor accepted.
  const access = await token()
  const choices = () =>
    page.evaluate(async () => Object.keys(JSON.parse((await zuf.api.storage.get('allStorage'))!)))
  const chosen = await choices()
  const stored = () => page.evaluate(() => JSON.stringify(localStorage))
  await click('header [title=退出]')
  // Watching starts together with the click, and the header's button disappears when the sign-out
  // is done.
  await Promise.all([
    page.waitForFunction(() => !document.querySelector('header [title=退出]')),
    click('footer button::-p-text(退出)'),
  ])
  await page.locator('[placeholder="请输入手机号/邮箱"]').fill('13800000001')
  expect(await page.$('[aria-label=最小化]')).toBeNull()
  // Every key from before must still be there; further ones may have come.
  expect(await choices()).toEqual(expect.arrayContaining(chosen))
  expect(await stored()).not.toContain(access)
  const asked = await fetch(`${site.url}/usercenter/auth/userinfo/v2`, {
    method: 'POST',
    headers: { Authorization: `Bearer ${access}` },
  })
  // The verdict is the `status` in the body, not that of the HTTP response.
  expect(await asked.json()).not.toMatchObject({ status: 200 })

  await page.locator('[placeholder="请输入密码"]').fill('Terminal-2026')
  await click('::-p-text(记住密码)')
  await click('[type="submit"]:enabled')
  await expect.poll(firstRow).toContain('贵州茅台')
  await page.reload()
  await expect.poll(firstRow).toContain('贵州茅台')
  // The match ends at the first character outside the class, such as a closing quote. Without a
  // match `form` is undefined, and the last check fails.
  const [form] = /protected:[\w+/=]+/.exec(await stored()) ?? []
  expect(await stored()).not.toContain('Terminal-2026')
  expect(await page.evaluate((text) => zuf.api.tool.reveal(text), form!)).toBe('Terminal-2026')
})

it('leaves each tab the sign-in that it has', async () => {
  // Undefined while nobody is signed in, since the missing record is read as `{}`.
  const userOf = (tab: Page) =>
    tab.evaluate(async () => JSON.parse((await zuf.api.user.userInfo()) ?? '{}').userInfo?.mobile)
  const other = await browser.newPage()
  await other.goto(`${site.url}/#/main`)
  // The new tab first comes up with the same user as the old one. Until its scripts have run, the
  // call rejects and counts as an empty text.
  await expect.poll(() => userOf(other).catch(() => '')).toBe('13800000001')
  // Somebody else signs in there.
  await other.evaluate(async () => {
    const reply = await zuf.api.user.userLogin({
      loginName: '13800000006',
      password: 'Terminal-2026',
    })
    const { storage } = zuf.api
    // Both the user record and the token are replaced, in this tab, so that a reload finds the
    // second user.
    await storage.set('USER_INFO_WEB', JSON.stringify(reply.data))
    await storage.set('appTokenAi', reply.data!.access_token)
  })
  const mainTabs = [
    [page, '13800000001'],
    [other, '13800000006'],
  ] as const
  for (const [tab, user] of mainTabs) {
    await tab.bringToFront()
    await tab.reload()
    await tab.waitForSelector(WATCHED)
    expect(await userOf(tab)).toBe(user)
  }

  await page.bringToFront()
  // Leaving navigates the page away, so the wait starts first and the call's promise is not
  // returned from a context about to vanish.
  await Promise.all([page.waitForNavigation(), page.evaluate(() => void zuf.api.tool.exitApp())])
  await other.bringToFront()
  await other.reload()
  await other.waitForSelector(WATCHED)
  // Leaving in one tab has not touched the sign-in of the other.
  expect(await userOf(other)).toBe('13800000006')
  await other.close()
})

it('opens and copies where it comes unencrypted from the network', async () => {
  await browser.defaultBrowserContext().overridePermissions(site.url, ['clipboard-read'])
  const tab = await browser.newPage()
  // The browser maps this name to the local machine. Over plain HTTP it is no secure context, so
  // `navigator.clipboard` is missing and the copy must get by without it.
  await tab.goto(`http://terminal.test:${site.port}`)
  await tab.waitForSelector(WATCHED, { timeout: PATIENCE })
  await tab.evaluate(() => zuf.api.tool.copyToClipboard('text', '贵州茅台'))
  await tab.close()
  // Reading the clipboard needs a focused document, and the permission above was given to this
  // page's origin.
  await page.bringToFront()
  expect(await page.evaluate(() => navigator.clipboard.readText())).toBe('贵州茅台')
})
