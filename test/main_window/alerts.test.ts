/*
 * Plays the life of price alerts in the signed-in main window: setting them from a chart, letting
 * them strike, reading, changing and deleting them, and finding them again after a restart and a
 * reload. The back end is steered through `terminal.control`, which sets the clock and the prices
 * and makes chosen requests fail or wait. The tests build on one another, since alerts, results
 * and the last price stay for the next test. Notices and sounds are counted inside the page, so
 * `enter` must run again after every load.
 */
import type { Page } from 'puppeteer-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { startTerminal, type Terminal } from '../support/terminal'

let terminal: Terminal
let page: Page

const BANK = '600000.XSHG'
const RECORDS = '/userrecords'
const form = '.add-alert'
const manager = '.alerts'
const bell = '.stock-title .bell'

/**
 * Exists only in the page, where `watchNotices` puts it on the window; code outside reads it
 * through `counts`.
 */
declare const raised: { notices: number; chimes: number }

/** Counts the notices, and the sounds that the page could really play. */
function watchNotices() {
  // The function is serialised and run in the page, so it may use nothing from this module.
  const counts = { notices: 0, chimes: 0 }
  Object.assign(window, { raised: counts })
  zuf.channel.subscribe('openWarning', (request) => 'isOpenWarning' in request && counts.notices++)
  const { prototype } = HTMLMediaElement
  prototype.play = new Proxy(prototype.play, {
    // Counted after the promise of `play` has resolved, so a sound that the browser refuses does
    // not count.
    apply: (play, sound) => play.call(sound).then(() => counts.chimes++),
  })
}

async function enter(main: Page) {
  page = main
  await page.setViewport({ width: 1440, height: 820 })
  // A page that has just loaded has no market data yet.
  await page.waitForFunction(() => zuf.api.fin?.cache?.getProductList(['XSHG']).length)
  await page.evaluate(watchNotices)
}

async function start(home?: string) {
  terminal = await startTerminal({ home })
  // Clock and price are set before the sign-in, so the page starts at a price of 10 and no alert
  // can strike on an earlier one.
  await terminal.control('clock', { time: '20261225103000', speed: '0' })
  await setPrice(10)
  await enter(await terminal.signIn())
}
beforeAll(() => start())
afterAll(() => terminal.stop())

const setPrice = (price: number) => terminal.control('price', { code: BANK, price: String(price) })
const counts = () => page.evaluate(() => raised)
/**
 * Two selectors, because the caption may be the button's own text or that of an element inside it.
 * The locator waits until the button can be clicked.
 */
const press = (within: string, caption: string) =>
  page
    .locator(`${within} button::-p-text(${caption}), ${within} button ::-p-text(${caption})`)
    .click()
/**
 * Does not wait: without a match it returns an empty list, so callers poll where the rows come
 * later. Runs of white space become one space.
 */
const textOf = (selector: string) =>
  page.$$eval(selector, (all) =>
    all.map((one) => (one as HTMLElement).innerText.replace(/\s+/g, ' ').trim()),
  )
/**
 * Leaves out the row that is being edited, which holds a field in place of its text.
 */
const alerts = () => textOf('[aria-label=我的预警] tbody tr:not(.edit) td:nth-child(3)')
const results = (kind = '') => textOf(`[aria-label=预警结果] tbody tr${kind} td:nth-child(2)`)
const gone = (selector: string) => page.waitForSelector(selector, { hidden: true })
const closeManager = () => page.locator(`${manager} header .close`).click()
const openManager = () =>
  page.evaluate(() => zuf.api.platform.publish('vyr/main/tab/create', { code: '10108' }))

/**
 * Waits until the message is gone, so that the next call cannot mistake it for a new one.
 */
async function dismiss(message: string) {
  await page.waitForSelector(`[aria-label=提示] ::-p-text(${message})`, { visible: true })
  await press('[aria-label=提示]', '确定')
  await gone('[aria-label=提示]')
}

async function type(field: string, text: string) {
  // Three clicks select what is there and Backspace removes it. With an empty `text` this alone
  // clears the field, as typing nothing would leave the old value.
  await page.locator(field).click({ count: 3 })
  await page.keyboard.press('Backspace')
  await page.keyboard.type(text)
}

const fieldOf = (condition: string) => `[data-condition=${condition}] [type=number]`

async function want(condition: string, threshold: string) {
  await type(fieldOf(condition), threshold)
  await page.locator(`[data-condition=${condition}] label`).click()
}

async function openQuote(key: string) {
  await page.evaluate(async (wanted) => {
    const params = { currentStock: await zuf.api.fin.cache.getProdDetail(wanted) }
    await zuf.api.platform.publish('vyr/main/tab/create', { code: '10100', params })
  }, key)
}

async function addFromMenu(chart: string) {
  await page.waitForSelector(`${chart} canvas`)
  await page.locator(chart).click({ button: 'right', offset: { x: 200, y: 120 } })
  await page.locator('::-p-xpath(//button[normalize-space()="添加预警"])').click()
  // Waits for a digit in the form, which is the price that the thresholds are compared with.
  await expect.poll(async () => (await textOf(`${form} b`))[0]).toMatch(/^\d/)
}

async function pictures(name: string) {
  for (const skin of ['blue', 'white'] as const) {
    await page.evaluate(
      (target) => zuf.api.platform.publish('ChangeSkin', { target, windowId: zuf.id }),
      skin,
    )
    // The picture must wait for the new theme. The loop ends on white, which stays on for the
    // tests that follow.
    await page.waitForSelector(`.theme-${skin}`)
    await terminal.picture(`alerts-${name}-${skin}`, page)
  }
}

test("alerts are set from a chart's menu; the form stays until each is saved, once", async () => {
  await openQuote(BANK)
  await addFromMenu('.quote-page .chart-wrap')
  expect(await page.$(manager)).toBeNull()
  // Nothing has been chosen yet, so the form refuses and stays open.
  await press(form, '确定')
  await page.waitForSelector(`${form} ::-p-text(至少选择一种预警条件)`)

  // Some Chinese keyboards write the decimal point so.
  await want('px_up', '10。5')
  // The price is 10, so a fall to 10 is already met and must be refused, independently of the
  // failing request that hits `px_up`.
  await want('px_down', '10')
  await page.locator(`${form} label ::-p-text(警报)`).click()
  await terminal.control('trouble', { path: RECORDS, kind: 'fail' })
  await press(form, '确定')
  await page.waitForSelector('[data-condition=px_up] .failed')
  expect(await textOf(`${form} .error`)).toEqual(['所填阈值已触发预警，请重设阈值'])

  // Called without details, this ends the trouble that was set before.
  await terminal.control('trouble')
  await press(form, '确定')
  await page.waitForSelector('[data-condition=px_up] .saved')
  // Only the threshold is typed, without another click on the label, because `px_down` is still
  // chosen from the first attempt.
  await type(fieldOf('px_down'), '9')
  await want('px_down_rate_day', '90')
  await pictures('form')
  // Saves the two that are left. `px_up` went through the round before, and the three entries
  // expected below show that it is not saved twice.
  await press(form, '确定')
  await gone(form)

  await page.locator(bell).click()
  // Sorted, as the order of the rows is not what is being tested.
  await expect
    .poll(async () => (await alerts()).sort())
    .toEqual(['价格上涨到10.5元', '价格下跌到9元', '日跌幅超90%'])
  expect(await textOf(`${manager} th .face`)).toEqual(['浦发银行', '监控中'])
  // Opening by the bell leaves the focus outside the manager, and yet Escape closes it.
  expect(await page.$(`${manager}:focus-within`)).toBeNull()
  await page.keyboard.press('Escape')
  await gone(manager)
})

test('a strike raises one notice, and the bell blinks until its result is read', async () => {
  await page.keyboard.press('F7')
  await press('.watch-lists', '新建')
  await page.waitForSelector('#group-name:focus')
  await page.keyboard.type('银行')
  // 10.6 passes the threshold of 10.5; the result names the threshold, with two decimals, and not
  // the price reached.
  await setPrice(10.6)
  await expect.poll(() => results('.unread')).toEqual(['价格上涨到10.50元'])
  await page.waitForSelector(`${bell}.twinkling`)
  await expect.poll(counts).toEqual({ notices: 1, chimes: 1 })
  // The manager covers what is being typed: the first Escape is for it alone.
  await page.keyboard.press('Escape')
  await gone(manager)
  // The field still has the focus and its text, so the Escape closed the manager and nothing
  // beneath it.
  expect(await page.$eval('#group-name:focus', (field) => (field as HTMLInputElement).value)).toBe(
    '银行',
  )
  await page.keyboard.press('Escape')
  await page.keyboard.press('Escape')
  await gone('.watch-lists')

  await page.locator(bell).click()
  await page.locator('tr.unread').click()
  await page.waitForSelector(`${bell}:not(.twinkling)`)
  // The keys of the chart behind come back with a press on a tab.
  await page.locator('.quote-page .chart-wrap').click({ offset: { x: 30, y: 120 } })
  await press(manager, '预警结果')
  await page.keyboard.press('Escape')
  await gone(manager)
})

test('a change that fails says so and keeps what was typed; the alerts stay watched', async () => {
  await openManager()
  const row = '::-p-xpath(//tr[contains(., "价格下跌到9元")]//button[normalize-space()="修改"])'
  await page.locator(row).click()
  await page.waitForSelector('.edit [type=number]:focus')
  await page.keyboard.press('Tab')
  await page.keyboard.press('Escape')
  await gone('.edit')
  await page.locator(row).click()
  await type('.edit [type=number]', '')
  await press('.edit', '保存')
  await dismiss('阈值不可为空')

  // The same path serves saving and loading, so the change fails and the list cannot be loaded
  // afterwards either.
  await terminal.control('trouble', { path: RECORDS, kind: 'fail' })
  await type('.edit [type=number]', '9.5')
  await press('.edit', '保存')
  await dismiss('修改失败')
  await page.waitForSelector(`${manager} [role=alert]::-p-text(预警列表未能加载)`)
  await pictures('list')

  // The strike before is neither pushed nor raised again by a new connection.
  await terminal.control('drop', { socket: 'quotes' })
  // 8.9 is below 9, the threshold that still holds because the change to 9.5 failed. The newest
  // result is expected first.
  await setPrice(8.9)
  await expect.poll(results).toEqual(['价格下跌到9.00元', '价格上涨到10.50元'])
  // One notice from the test before and one from now; a third would mean that the older strike was
  // raised again.
  await expect.poll(async () => (await counts()).notices).toBe(2)
  await pictures('results')

  await terminal.control('trouble')
  // At 8.9 a fall to 9.5 would be met from the start, so the price goes back to 10 before the
  // change is tried again.
  await setPrice(10)
  await press(manager, '我的预警')
  // The row has stayed in editing with 9.5 in it, so pressing save is enough.
  await press('.edit', '保存')
  await expect.poll(alerts).toContain('价格下跌到9.5元')
  await gone('.edit')
})

test('a ticked row preselects its security; "警报" alone opens nothing', async () => {
  await closeManager()
  await openQuote('CN260032.T.BONDCFES')
  await addFromMenu('.bond-screen .panel .right')
  await want('buy_price_down', '50')
  await pictures('bond')
  await press(form, '确定')
  await page.locator('.bond-name .bell').click()
  await expect.poll(alerts).toEqual(['卖出价低于50元'])
  await page.locator('[aria-label=我的预警] tbody label').click()
  await press(manager, '添加预警')
  await page.waitForSelector('[data-condition=YTM_up]')

  // A yen has two decimals, other pairs of its market have four.
  await type(`${form} .search input`, 'USDJPY\n')
  await expect.poll(async () => (await textOf(`${form} b`))[0]).toMatch(/^\d{3}\.\d\d$/)
  // All that follows is given, and even confirmed, before the share is found: the alert is for that one.
  await terminal.control('trouble', { path: '/webservice/keyghost', kind: 'held' })
  await type(`${form} .search input`, '600000\n')
  await want('px_up', '11')
  // The popup is ticked beforehand, so this click takes it away and leaves no way of warning,
  // which the form then reports.
  await page.locator(`${form} label ::-p-text(弹窗)`).click()
  await press(form, '确定')
  // Ends the trouble for new requests first; the next line lets go of those that are still held.
  await terminal.control('trouble')
  await terminal.control('release')
  await page.waitForSelector(`${form} ::-p-text(至少选择一种预警方式)`)
  await page.locator(`${form} label ::-p-text(警报)`).click()
  await press(form, '确定')
  await gone(form)

  await page.locator('[aria-label=我的预警] thead label').click()
  await press(manager, '删除所选')
  await gone('.bond-name .bell')
  await closeManager()

  // The bond's going has renewed the subscription, which is handed the last push again.
  await setPrice(11)
  // The price of 11 just reaches the threshold, which is enough to strike. That makes the third
  // notice and the third sound, and the manager stays closed as no popup was chosen.
  await expect.poll(counts).toEqual({ notices: 3, chimes: 3 })
  expect(await page.$(manager)).toBeNull()
})

test('after a restart alerts are watched unasked; two that strike together give two results', async () => {
  await terminal.stop()
  // The stopped terminal's home is handed on, so the alerts and results kept there are found
  // again.
  await start(terminal.home)
  // 0.5 lies below 9.5 and is also a fall of more than 90 percent, so both alerts strike on one
  // price.
  await setPrice(0.5)
  await expect
    .poll(async () => (await results()).slice(0, 2).sort())
    .toEqual(['价格下跌到9.50元', '日跌幅超90.00%'])
  expect(await results(':not(.unread)')).toEqual(['价格上涨到10.50元'])
  // The strikes so far: 10.50, 9.00, 11.00, 9.50 and the fall by 90 percent.
  expect(await results()).toHaveLength(5)

  await press(manager, '已读全部')
  await expect.poll(() => results('.unread')).toEqual([])
  await page.locator('[aria-label=预警结果] tbody tr').click({ count: 2 })
  await gone(manager)
  await page.waitForSelector('.stock-title ::-p-text(浦发银行)')
})

test('a page that is loaded again raises only what is new', async () => {
  await addFromMenu('.quote-page .chart-wrap')
  await want('px_up', '11.5')
  await press(form, '确定')
  await gone(form)
  await page.reload()
  // The reload has wiped the counters and the wrapped `play`, so they are installed anew and count
  // from 0.
  await enter(page)
  await setPrice(12)
  await expect.poll(() => results('.unread')).toEqual(['价格上涨到11.50元'])
  // No sound, because this alert was saved without a click on its label. One notice means that
  // none of the earlier strikes was raised again.
  await expect.poll(counts).toEqual({ notices: 1, chimes: 0 })
})
