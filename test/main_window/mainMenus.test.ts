import type { Page } from 'puppeteer-core'
import { afterAll, beforeAll, expect, it } from 'vitest'
import { startBackend, type Backend } from '@/backend'
import type { LoginResult } from '@/contract/account'
import type { ServerList } from '@/contract/servers'
import { startTerminal, type Terminal } from '../support/terminal'
import { skipTours } from '../support/tours'

let backend: Backend
let terminal: Terminal
let page: Page

// This file has a back end of its own: favourites and chosen menus outlive a run of the usual one.
beforeAll(async () => {
  backend = await startBackend()
  terminal = await startTerminal({ backend })
  page = await terminal.page('index')
  await page.setViewport({ width: 1366, height: 728 })
  await terminal.signIn({ loginName: '13800000002' })
  await page.waitForSelector('zuf-webview', { visible: true })
  await skipTours(page)
})
afterAll(async () => {
  await terminal.stop()
  await backend.close()
})

const texts = (selector: string) =>
  page.$$eval(selector, (elements) => elements.map((element) => element.textContent!.trim()))
const bars = () => texts('nav > button')
const openBar = (caption: string) => page.locator(`nav > button::-p-text(${caption})`).click()
const entries = () => texts('nav section .open .caption')
const selected = () => page.$eval('[aria-selected=true] span', (tab) => tab.textContent)
const press = (title: string) => page.locator(`header [title="${title}"]`).click()

it('offers the menus of the user, and closes them when the user turns to something else', async () => {
  expect(await bars()).toEqual(['行情', '综合屏', '固定收益', '外汇', '分析', '工具', '收藏'])
  await openBar('外汇')
  expect(await entries()).toContain('离岸人民币')
  await openBar('工具')
  expect(await entries()).toEqual([
    '系统设置',
    '板块管理',
    '关于',
    'Excel插件',
    '即时通讯',
    '用户反馈',
  ])
  await page.mouse.click(900, 500)
  await expect.poll(entries).toEqual([])
})

it('keeps favourites', async () => {
  await openBar('行情')
  const star = (entry: string) =>
    page.locator(`nav .entry:has([title="${entry}"]) [title="保存到收藏"]`).click()
  await star('多周期')
  await star('行情列表')
  await star('LME行情')
  await openBar('收藏')
  expect(await entries()).toEqual(['多周期', '行情列表', 'LME行情'])
  await page.locator('nav .entry:has([title="行情列表"]) [title="从收藏移除"]').click()
  await expect.poll(entries).toEqual(['多周期', 'LME行情'])
  await page.keyboard.press('Escape')

  await page.evaluate(() => zuf.api.platform.refreshMenu())
  await openBar('收藏')
  await expect.poll(entries).toEqual(['多周期', 'LME行情'])
  await page.locator('nav [title="LME行情"]').click()
  await expect.poll(selected).toBe('LME行情')
  expect(await entries()).toEqual([])
})

it('lists what is much searched for, the rest behind one button', async () => {
  expect(await texts('nav .searched button')).toEqual([
    '商品行情',
    '季节性周期',
    '相关性分析',
    '回归分析',
    '...',
  ])
  await page.locator('nav .searched [title="更多"]').click()
  await page.locator('nav .searched li [title="波动率曲面"]').click()
  await expect.poll(selected).toBe('波动率曲面')
})

it('shows the menus that the user has chosen, with the tools, also where old records are answered first', async () => {
  const reply = JSON.stringify({ code: 200, data: { items: [] } })
  await page.evaluate(async () => {
    const { access_token, userInfo } = JSON.parse((await zuf.api.user.userInfo())!) as LoginResult
    const { serverlist } = JSON.parse((await zuf.api.storage.get('serverlist'))!) as ServerList
    const time = String(Date.now())
    await fetch(serverlist.find(({ name }) => name === 'User')!.value, {
      method: 'POST',
      headers: {
        Authorization: `Bearer ${access_token}`,
        Signature: await zuf.api.tool.getSignature(time, access_token),
        TimeStamp: time,
      },
      body: new URLSearchParams({
        pid: '271001',
        ucode: userInfo.userId,
        type: '4',
        value: JSON.stringify({ showSceneMenu: 1, sceneMenuIds: ['10101', 40102] }),
      }),
    })
  })
  const old = { path: '/userrecords', kind: 'odd', type: '1', reply, times: '2' }
  await terminal.control('trouble', old)
  await page.evaluate(() => zuf.api.platform.refreshMenu())
  await expect.poll(bars).toEqual(['行情', '外汇', '工具', '收藏'])
  await openBar('外汇')
  expect(await entries()).toEqual(['人民币外汇'])
  await openBar('收藏')
  expect(await entries()).toEqual([])
  await page.keyboard.press('Escape')
})

it('goes back in the page in view, although another one has moved since', async () => {
  const inPage = (index: number, source: string) =>
    page.$$eval(
      'zuf-webview',
      (views, index, script) => views[index]!.executeJavaScript(script),
      index,
      source,
    )
  const section = (index: number) => inPage(index, 'location.hash')

  await terminal.openView('KWNTPRDA0001')
  await expect.poll(selected).toBe('自定义首页')
  await expect.poll(() => section(1)).toBe('#/homeList')
  // What a page does before it has loaded is no step of its own.
  const hasLoaded = 'performance.getEntriesByType("navigation")[0].loadEventEnd > 0'
  await expect.poll(() => inPage(1, hasLoaded)).toBe(true)
  const engine = await page.createCDPSession()
  const stepsSoFar = async () => (await engine.send('Page.getNavigationHistory')).currentIndex
  const before = await stepsSoFar()
  await inPage(1, 'void (location.hash = "draft")')
  await inPage(0, 'void (location.hash = "news")')
  // A page has moved a moment before the engine can lead back from there.
  await expect.poll(stepsSoFar).toBe(before + 2)
  await press('返回')
  await expect.poll(() => section(1)).toBe('#/homeList')
  expect(await section(0)).toBe('#news')
})

it('tells of unread notices until they are looked at, in either skin', async () => {
  const hasDot = () =>
    page.$eval(
      '[title="消息通知"]',
      (button) => getComputedStyle(button, '::after').content !== 'none',
    )
  await page.evaluate(() => zuf.api.platform.publish('messageNotify/pushMessageStatus', true))
  await expect.poll(hasDot).toBe(true)
  await terminal.picture('mainMenus-white', page)

  await press('换肤')
  await page.locator('header li [title="蓝色"]').click()
  await page.waitForSelector('#app.theme-blue')
  await openBar('行情')
  await terminal.picture('mainMenus-blue', page)
  await press('消息通知')
  await expect.poll(hasDot).toBe(false)
})

it('makes room in the strip of tabs when the text grows', async () => {
  const titles = '.tabbar-show-tab > [role=tab]'
  const countTitles = async () => (await texts(titles)).length
  await page.evaluate(() => {
    for (let index = 0; index < 12; index++) {
      const request = {
        isThird: true,
        title: '上海银行间同业拆放',
        url: `http://127.0.0.1:1/${index}`,
      }
      void zuf.api.platform.publish('vyr/main/tab/create', request)
    }
  })
  await page.waitForFunction(() => document.querySelector('zuf-webview[src*=":1/11"]'))
  const before = await countTitles()
  await press('设置')
  await page.locator('[role=tab]::-p-text(外观设置)').click()
  await page.locator('[aria-label="字号5"]').click()
  await expect.poll(countTitles).toBeLessThan(before)
})
