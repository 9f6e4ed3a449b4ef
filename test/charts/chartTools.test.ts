/*
 * Operates a security's chart through its menu, tabs, keys, overlays and settings, and judges it
 * mostly by the texts it draws. These gather in the page's `written` set, which `writing` empties
 * before it provokes a new drawing, so that old titles do not count. Terminal and page are shared
 * and choices persist between tests; the last test stops the terminal and starts another on the
 * same home.
 */
import type { Page } from 'puppeteer-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { drawn, watchWriting } from '../support/hands'
import { watchHeldCodes } from '../support/heldCodes'
import { startTerminal, type Terminal } from '../support/terminal'

let terminal: Terminal
let page: Page

const chart = '.quote-page .chart-wrap'
const DAY = 6

/** What the charts write: their titles and axes are no text of the page. */
declare const written: Set<string>

/** What a chart writes with the pointer at a part of its width; without one, with the pointer elsewhere. */
async function writing(at?: number) {
  // The set is cleared between two moves, because the second one makes the chart write its titles
  // for the new position. Without `at` the pointer ends at the top of the page, off the chart.
  const { x, y, width } = (await (await page.$(chart))!.boundingBox())!
  await page.mouse.move(x + width / 2, y + 120)
  await page.evaluate(() => written.clear())
  await page.mouse.move(x + width * (at ?? 0.5), at ? y + 120 : 0)
  await drawn(page)
  return page.evaluate(() => [...written].join('\n'))
}
const writes = (at?: number) => expect.poll(() => writing(at))

async function open(prod_code: string, currentType: number, market = 'XSHG') {
  await page.evaluate(
    (code, period, mic) => {
      const currentStock = zuf.api.fin.cache
        .getProductList([mic])
        .find((each) => each.prod_code === code)
      const params = { currentStock, currentType: period }
      return zuf.api.platform.publish('vyr/main/tab/create', { code: '10100', params })
    },
    prod_code,
    currentType,
    market,
  )
  await page.waitForSelector(`${chart} canvas`)
}

async function start(home?: string) {
  terminal = await startTerminal({ home })
  page = await terminal.signIn()
  await page.setViewport({ width: 1440, height: 820 })
  await page.waitForFunction(() => zuf.api.fin.cache.getProductList(['XSHG']).length)
  // Needed at every start, since the watch lives in the page and a restart brings a new one.
  await page.evaluate(watchWriting)
  await open('600000', DAY)
  await page.waitForSelector(`${chart} .index-arrow`)
}
beforeAll(() => start())
afterAll(() => terminal.stop())

const button = (text: string) => page.locator(`::-p-xpath(//button[normalize-space()="${text}"])`)
const offer = (name: string) => page.locator(`.picker .offered ::-p-text(${name})`).click()
const closeDialog = (title: string) => page.locator(`[aria-label="${title}"] header .close`).click()

/**
 * A right click opens the menu and hovering over a line brings up its choices, so the order of the
 * three steps is fixed.
 */
async function chooseInMenu(line: string, choice: string) {
  await page.locator(chart).click({ button: 'right', offset: { x: 200, y: 8 } })
  await button(line).hover()
  await button(choice).click()
}

/** After a choice around the chart the arrows zoom it. */
const hasKeys = () =>
  expect
    .poll(() => page.$eval(chart, (section) => section.contains(document.activeElement)))
    .toBe(true)

test('the menu, the tabs and the keys change the chart', async () => {
  await chooseInMenu('主图指标', 'BOLL布林带')
  await writes().toContain('BOLL(')
  await page.keyboard.press('Tab')
  await writes().not.toContain('BOLL(')
  await page.keyboard.press('Tab')

  await page.keyboard.down('Control')
  await page.keyboard.press('b')
  await page.keyboard.up('Control')
  await button('后复权').click()
  await button('前复权').click()
  await hasKeys()

  await button('窗口').click()
  await button('1个窗口').click()
  await writes().not.toContain('MACD(')
  await button('KDJ').click()
  await writes().toContain('KDJ(')
  await hasKeys()
  // The last arrow belongs to the lowest window, the one whose indicator the tabs mark.
  await (await page.$$(`${chart} .index-arrow`)).at(-1)!.click()
  await page.locator('.index-arrow li [title=MACD]').click()
  await writes().toContain('MACD(')
  await page.waitForSelector('.index-tabs [aria-pressed=true]::-p-text(MACD)')
  await hasKeys()
})

test('the marked tab is that of an indicator in view, whatever windows a security brings', async () => {
  const marked = () =>
    expect.poll(() =>
      page.$$eval('.index-tabs [aria-pressed=true]', (all) =>
        all.map((tab) => tab.textContent!.trim()),
      ),
    )
  const titled = (name: string) => page.waitForSelector(`.stock-title ::-p-text(${name})`)
  await page.waitForFunction(() => zuf.api.fin.cache.getProductList(['XSGE']).length)
  await open('CU888', DAY, 'XSGE')
  await writes().toContain('持仓量')
  await marked().toEqual([])

  await button('分时').click()
  await button('RSI').click()
  await open('600000', -1)
  await titled('浦发银行')
  await writes().toContain('RSI(')
  await marked().toEqual(['RSI'])

  // The daily chart has kept its own indicator, the MACD left by the test before, and not the RSI
  // chosen for 分时.
  await button('日线').click()
  await writes().toContain('MACD(')
  await marked().toEqual(['MACD'])
})

test('overlays are live, reach as far back as the bars, outlast a failure and leave nothing behind', async () => {
  const { held, stop } = await watchHeldCodes(page)
  await button('叠加').click()
  await offer('沪深300')
  await writes().toContain('沪深300:')

  await terminal.control('trouble', { path: '/quote/v1/kline' })
  await offer('公用指数')
  await page.waitForSelector(`${chart} [role=alert]::-p-text(公用指数)`)
  await closeDialog('品种叠加')
  // With the clock stopped no later tick replaces the price sent, so its exact figure can be
  // awaited. The trouble concerns history requests only and does not hold back this price.
  await terminal.control('clock', { speed: '0' })
  await terminal.control('price', { code: '000300.XSHG', price: '4321.5' })
  await writes().toContain('沪深300:4321.50')
  await terminal.control('trouble')
  await writes().toContain('公用指数:')
  expect(await page.$(`${chart} [role=alert]`)).toBeNull()

  // The first page holds two years.
  const year = (text: string) => Math.min(...(text.match(/^20\d\d(?=[-/]|$)/gm) ?? []).map(Number))
  await page.focus(chart)
  await expect
    .poll(async () => {
      // Each poll zooms out one step and reads the smallest year at the left edge: labels
      // '2022-05' and '2024' give 2022. Without a year the minimum is Infinity, so polling goes
      // on.
      await page.keyboard.press('ArrowDown')
      return year(await writing(0.02))
    })
    .toBeLessThan(2023)
  await writes(0.02).toContain('公用指数:')

  await open('600519', DAY)
  // The code is given as an array because a plain string would be split at its dot into a path. An
  // overlay out of view must no longer be held.
  await expect.poll(held).not.toHaveProperty(['000007.XSHG'])
  await writes().not.toContain('公用指数')
  await open('600000', DAY)
  await writes().toContain('公用指数:')
  await chooseInMenu('叠加品种', '删除所有叠加')
  await expect.poll(held).not.toHaveProperty(['000007.XSHG'])
  await stop()
})

test('parameters are put back by "取消", and survive a restart after "确定"', async () => {
  async function setShort(value: string, answer: string) {
    const arrow = (await (await page.$$(`${chart} .index-arrow`)).at(-1)!.boundingBox())!
    await page.mouse.click(arrow.x - 30, arrow.y + 8, { count: 2 })
    await page
      .locator('[aria-label="MACD指标用法和设置"] input[aria-label=SHORT]')
      .click({ count: 3 })
    await page.keyboard.type(value)
    await page.keyboard.press('Tab')
    // The title must show the new value before either button is pressed; otherwise "取消" would have
    // nothing to put back.
    await page.waitForFunction((text) => written.has(text), {}, `MACD(${value},26,9)`)
    await page.locator(`.settings footer ::-p-text(${answer})`).click()
  }
  await setShort('7', '取消')
  await writes().toContain('MACD(12,26,9)')
  await setShort('8', '确定')

  await terminal.stop()
  // `terminal.home` is read before `start` replaces the variable, so the new terminal gets the old
  // one's home. `afterAll` then stops the new one.
  await start(terminal.home)
  await writes().toContain('MACD(8,26,9)')
})
