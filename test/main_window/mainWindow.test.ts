import { once } from 'node:events'
import { readFile } from 'node:fs/promises'
import { join } from 'node:path'
import type { Page } from 'puppeteer-core'
import { afterAll, beforeAll, describe, expect, it, vi } from 'vitest'
import { controlAddress } from '@/backend/control/key'
import { startBackend } from '@/backend'
import type { AddTabOptions } from '@/contract/topics'
import { startTerminal, type Terminal, type TerminalOptions } from '../support/terminal'

const loginName = '13800000001'

let terminal: Terminal
let page: Page

async function start(options?: TerminalOptions) {
  terminal = await startTerminal(options)
  page = await terminal.page('index')
  await page.setViewport({ width: 1366, height: 728 })
}

const seen = (text: string) =>
  page.waitForFunction((wanted) => document.body.innerText.includes(wanted), {}, text)

/** Views keep dialogs that nobody sees: only the button in sight counts. */
const press = (caption: string) =>
  // Presses again where another message has taken the place of the button's own meanwhile.
  vi.waitFor(async () => {
    const button = await page.waitForFunction(
      (wanted) =>
        [...document.querySelectorAll('button')].find(
          (each) => each.textContent!.trim() === wanted && each.checkVisibility(),
        )!,
      {},
      caption,
    )
    await button.click()
  })

const titles = () =>
  page.$$eval('.tabbar-show-tab [role=tab] span', (tabs) => tabs.map((tab) => tab.textContent))
const selected = () => page.$eval('[aria-selected=true] span', (tab) => tab.textContent)

async function signIn() {
  await terminal.signIn({ loginName })
  await page.waitForSelector('[role=tabpanel]', { visible: true })
}

async function openFromMenu(bar: string, entry: string, title = entry) {
  await page.locator(`nav > button::-p-text(${bar})`).click()
  await page.locator(`nav [title="${entry}"]`).click()
  await expect.poll(selected).toBe(title)
}

async function chooseOnTab(title: string, choice: string) {
  await page.locator(`.tabbar-show-tab [title="${title}"]`).click({ button: 'right' })
  await press(choice)
}

const request = (...requests: AddTabOptions[]) =>
  page.evaluate((all) => {
    for (const each of all) void zuf.api.platform.publish('vyr/main/tab/create', each)
  }, requests)

describe('the tabs', () => {
  beforeAll(async () => {
    await start()
    await signIn()
  })
  afterAll(() => terminal.stop())

  it('open from the menus and close from their own', async () => {
    await openFromMenu('行情', '行情列表', '报价-全部A股')
    await openFromMenu('行情', '股票排名')
    await openFromMenu('综合屏', '沪深综合屏')
    await openFromMenu('固定收益', '债券综合屏')
    await openFromMenu('外汇', '外汇综合屏')
    await terminal.picture('mainWindow', page)
    expect(await page.evaluate(() => zuf.api.platform.getActiveTab())).toMatchObject({
      code: '10307',
      functionCode: 'HQ00010307',
    })
    await chooseOnTab('股票排名', '关闭其它')
    await expect.poll(titles).toEqual(['首页', '股票排名'])

    await page.locator('[title="换肤"]').click()
    await press('蓝色')
    await page.waitForSelector('#app.theme-blue')
    await terminal.picture('mainWindow-blue', page)
  })

  it('let nobody mark their figures as text', async () => {
    await seen('上证指数')
    await page.keyboard.down('Control')
    await page.keyboard.press('a')
    await page.keyboard.up('Control')
    expect(await page.evaluate(() => getSelection()!.toString().trim())).toBe('')
  })

  const inPage = (source: string) =>
    page.$eval(
      '[role=tabpanel]:not([style*=none]) zuf-webview',
      (view, script) => view.executeJavaScript(script),
      source,
    )
  const heading = () => inPage('document.querySelector("h1")?.textContent')

  it('let the keyboard scroll their page at once', async () => {
    await openFromMenu('分析', '沪深F9', 'F9-浦发银行 600000.SH')
    await expect.poll(heading).toBe('浦发银行 600000.SH')
    expect(await inPage('document.documentElement.className'), 'the skin').toBe('dark')
    const isAt = (place: string) => inPage(`Math.round(scrollY) === ${place}`)
    await page.keyboard.press('End')
    await expect.poll(() => isAt('document.documentElement.scrollHeight - innerHeight')).toBe(true)
    await page.keyboard.press('Home')
    await expect.poll(() => isAt('0')).toBe(true)
  })

  it('lead to the quotes of the company that was just entered, or of the one in view', async () => {
    await page.keyboard.type('600036')
    await page.waitForSelector('.keyboard-wizard input:focus')
    await page.keyboard.press('Enter')
    await page.keyboard.press('F5')
    await expect.poll(selected).toBe('行情-招商银行')
    await page.locator('.tabbar-show-tab ::-p-text(F9-招商银行)').click()
    await page.locator('[title="返回"]').click()
    await expect.poll(heading).toBe('浦发银行 600000.SH')
    await page.keyboard.press('F5')
    await expect.poll(selected).toBe('行情-浦发银行')
    await chooseOnTab('行情-浦发银行', '关闭')
    await page.locator('.tabbar-show-tab ::-p-text(F9-浦发银行)').click()
  })

  it('load their page again, and lead back to the security before', async () => {
    const waysBack = {
      'the button': () => page.locator('[title="返回"]').click(),
      'the mouse': () => page.mouse.click(600, 400, { button: 'back' }),
    }
    for (const [message, goBack] of Object.entries(waysBack)) {
      await page.evaluate(() =>
        zuf.api.platform.executeFunctionByCode('MBQ1000200', ['QuoteF9', '600519', 'XSHG']),
      )
      await expect.poll(heading, { message }).toBe('贵州茅台 600519.SH')
      expect(await selected()).toBe('F9-贵州茅台 600519.SH')
      await goBack()
      await expect.poll(heading, { message }).toBe('浦发银行 600000.SH')
      await expect.poll(selected).toBe('F9-浦发银行 600000.SH')
    }
    // Beside the page, that button does nothing.
    await page.mouse.click(600, 10, { button: 'back' })
    // All that is done with the tab from here on is about that security.
    expect(await page.evaluate(() => zuf.api.platform.getActiveTab())).toMatchObject({
      f9config: { gilcode: '600000.SH' },
    })
    await inPage('void (window.isOld = true)')
    await page.locator('[title="刷新页面"]').click()
    await expect.poll(() => inPage('window.isOld')).toBeUndefined()
    await expect.poll(heading).toBe('浦发银行 600000.SH')

    // Pages of our own servers may ask who the user is, and close their tab.
    const ask = 'new Promise((tell) => zuf.api.platform.nativeActions("loginJson", "", "", tell))'
    expect(JSON.parse(String(await inPage(ask))).userInfo.loginName).toBe(loginName)
    await inPage('void zuf.api.platform.closeTab()')
    await expect.poll(titles).toEqual(['首页', '股票排名'])
  })

  it('open in the order in which they were asked for, and no more than thirty', async () => {
    const views = '10200 10202 10300 10301 10302 10303 10304 10305 10306 10307'.split(' ')
    const others =
      '10401 10402 10404 10405 10406 10408 10500 10501 10502 10503 10504 10505 10506 10507 10508 10509 10510 10511'.split(
        ' ',
      )
    await request(...views.map((code) => ({ code })))
    const openViews = () =>
      page.evaluate(async () => (await zuf.api.platform.getAllTabsMeta())!.map(({ code }) => code))
    await expect.poll(openViews).toEqual(['10000', '10201', ...views])

    await request(...others.map((code) => ({ code })))
    await expect.poll(openViews).toHaveLength(30)
    await request({ code: '10203' }, { code: '10204' })
    await seen('页签已达上限，可关闭任意页签后重新打开新页签')
    await terminal.picture('mainWindow-full', page)
    await press('确定')
    await request({ code: '10300' })
    await expect.poll(selected).toBe('沪深综合屏')
    expect(await openViews()).toHaveLength(30)
  })
})

it('shows its tabs although a part of the start fails, and says so', async () => {
  await start()
  await terminal.control('trouble', { path: '/userrecords' })
  await signIn()
  await seen('自选股未能加载')
  await terminal.picture('mainWindow-failure', page)
  expect(await titles()).toEqual(['首页'])
  await terminal.control('trouble')
  await press('确定')
  await expect.poll(() => terminal.text(page)).not.toMatch(/未能加载|正在加载/)

  // The reason must not stay behind a dialog, nor in the task bar.
  await page.locator('header [title="关闭"]').click()
  await seen('退出')
  await page.evaluate(async () => (await zuf.api.platform.getWindowById(zuf.id))?.minimize())
  await terminal.control('signout', { loginName })
  await seen('当前用户已在其他设备登录，如需继续使用请重新登录！')
  await expect.poll(() => page.evaluate('document.hidden')).toBe(false)
  await page.waitForSelector('[role=dialog][aria-label="退出"]', { hidden: true })
  const ended = once(terminal.process, 'exit')
  await press('确定')
  expect(await ended).toEqual([0, null])
})

it('signs out when the user leaves, and keeps what the page has stored', async () => {
  const backend = await startBackend()
  await start({ backend })
  await signIn()
  await openFromMenu('行情', '行情列表', '报价-全部A股')

  await page.locator('header [title="关闭"]').click()
  await seen('取消')
  await terminal.picture('mainWindow-exit', page)
  const ended = once(terminal.process, 'exit')
  await press('退出')
  expect(await ended).toEqual([0, null])

  const calls = await (await fetch(controlAddress(backend.url, 'log'))).json()
  expect(calls.map(({ path }: { path: string }) => path)).toContain('/usercenter/auth/zd/logout')
  const stored = JSON.parse(await readFile(join(terminal.home, 'data/storage.json'), 'utf8'))
  expect(JSON.parse(stored.allStorage)['history.tabs']).toHaveLength(2)
  await backend.close()
})
