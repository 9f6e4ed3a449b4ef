/*
 * Drives the quote page of bonds in a live page, against a backend started at 10:30 on a fixed
 * Friday with speed 0. The setup signs in one user, keeps one page and picks ten interbank bonds,
 * which the tests share. A test opens a bond through the page's own message bus, waits for its
 * name, then polls the text on the screen, because the figures come after the name. Some tests
 * make a path of the backend late or failing, or read its log of calls to learn what the page
 * asked for.
 */
import type { Page } from 'puppeteer-core'
import { afterAll, afterEach, beforeAll, expect, it } from 'vitest'
import { startBackend } from '@/backend'
import type { LoggedCall } from '@/backend/control/trouble'
import type { StockCodeKey } from '@/contract/security'
import { watchHeldCodes } from '../support/heldCodes'
import { startTerminal, type Terminal } from '../support/terminal'

let terminal: Terminal
let page: Page
let stopBackend: () => Promise<unknown>
let interbank: StockCodeKey[]

const WITHOUT_VALUATIONS = '13800000006'
/** A benchmark of the state: it deals all the time. */
const BUSY = 'CN260032.T'

// Bonds come and go with the date, so the market begins on a known one.
beforeAll(async () => {
  const backend = await startBackend({ date: 20261225, clock: '10:30', speed: 0 })
  stopBackend = backend.close
  terminal = await startTerminal({ backend })
  page = await terminal.signIn({ loginName: WITHOUT_VALUATIONS })
  await page.setViewport({ width: 1440, height: 900 })
  // Needs the signed-in page. The tests index into this list up to 6, so it must hold at least
  // seven bonds.
  interbank = await listOf('BONDCFES.FBR')
})
// Without parameters this lifts the trouble, so a test that breaks off halfway leaves no late or
// failing answers to the next one.
afterEach(() => terminal.control('trouble'))
afterAll(async () => {
  // The terminal goes first, as it was started on top of this backend.
  await terminal.stop()
  await stopBackend()
})

async function listOf(market: string) {
  // An empty list has length 0, which is falsy, so the wait goes on until the page has loaded the
  // market.
  await page.waitForFunction((code) => zuf.api.fin.cache.getProductList([code]).length, {}, market)
  const all = await page.evaluate((code) => zuf.api.fin.cache.getProductList([code]), market)
  // The comparison gives 1, 0 or -1, which brings the busy bond to the front and leaves the others
  // in their order. Sorting comes before cutting: a busy bond at place 30 would otherwise be lost.
  return all.sort((a, b) => isBusy(b) - isBusy(a)).slice(0, 10)
}

const click = (selector: string) => page.locator(selector).click()
/**
 * A missing element gives an empty text instead of an error, so this can be polled before the
 * panel exists.
 */
const textOf = (selector: string) =>
  page.evaluate((css) => document.querySelector(css)?.textContent ?? '', selector)
const calls = (path: string) => terminal.control<LoggedCall[]>('log', { path })

const isBusy = ({ prod_code }: StockCodeKey) => Number(prod_code === BUSY)

/** The figures of the screen by their captions. */
const figures = (): Promise<Record<string, string>> =>
  page.evaluate(() =>
    Object.fromEntries(
      [...document.querySelectorAll('.quote-page dt')].map(
        ({ textContent, nextElementSibling: value }) => [
          textContent,
          value!.querySelector('[title^=无权限]') ? 'locked' : value!.textContent,
        ],
      ),
    ),
  )

/**
 * One array of cell texts for each row; a section that is not there yet gives an empty array.
 */
const rowsOf = (name: string) =>
  page.$$eval(`section[aria-label="${name}"] .grid-row`, (rows) =>
    rows.map((row) => [...row.children].map((cell) => cell.textContent!)),
  )

const openView = (code: string, params?: object) =>
  page.evaluate((wish) => zuf.api.platform.publish('vyr/main/tab/create', wish), { code, params })

async function show(currentStock: StockCodeKey) {
  await openView('10100', { currentStock })
  // Only the name is awaited, not the answers about the bond. Callers must poll for figures, and
  // can move on to another bond while requests are still open.
  await page.waitForSelector(`.quote-page strong[title="${currentStock.prod_name}"]`)
}

it('locks the valuations that the user has no right to, and does not ask for them', async () => {
  await show(interbank[0]!)
  await expect.poll(figures).toMatchObject({
    发行人: '中华人民共和国财政部',
    CFETS动态估值: expect.stringMatching(/^\d+\.\d{4}\(10:29\)$/),
    CFETS收盘估值: expect.stringMatching(/^\d+\.\d{4}\(12-24\)$/),
    中证估值净价: 'locked',
    中债估值收益率: 'locked',
    最优买: expect.stringMatching(/^\d\.\d{4} [\d.]+[万亿] \S+$/),
  })
  // A lock on the screen could hide a value that was fetched all the same, so the log is searched
  // too. The query that must be in it shows that the log is not merely empty.
  const queries = JSON.stringify(await calls('/report/query'))
  expect(queries).toContain('33592')
  expect(queries).not.toMatch(/33570|33564|55992|55990/)

  await terminal.control('price', { code: `${interbank[0]!.prod_code}.BONDCFES`, price: '110.25' })
  await expect.poll(figures).toMatchObject({ 净价: '110.2500', 最高净价: '110.2500' })

  // The code of a bond's quotes leads to the same bond.
  const { 净价, 到期日期 } = await figures()
  // Another bond comes in between, so that the equal figures below cannot be left over from the
  // first showing.
  await show(interbank[1]!)
  const prod_code = interbank[0]!.prod_code.replace('.T', '.Q')
  await show({ ...interbank[0]!, prod_code, hq_type_code: 'FBCR' })
  await expect.poll(figures).toMatchObject({ 净价, 到期日期 })
})

it('leaves no terms of another bond standing while answers are late or fail', async () => {
  await show(interbank[1]!)
  await expect.poll(figures).toMatchObject({ 剩余期限: expect.stringMatching(/Y$/) })
  const { held, stop } = await watchHeldCodes(page)

  await terminal.control('trouble', { path: '/report/query', kind: 'late', delay: '1500' })
  // Each bond is opened without waiting for the late answers to the one before, so these can come
  // in when the page has moved on.
  for (const bond of interbank.slice(2, 6)) await show(bond)
  await terminal.control('trouble')
  await terminal.control('trouble', { path: '/report/query', kind: 'fail' })
  await show(interbank[6]!)
  await expect.poll(() => textOf('.bond-base-info')).toContain('债券资料未能加载')
  // Late answers must have had their time to arrive before the figures are read. The next check
  // does not poll, as a poll would be content with the first moment of dashes.
  await page.waitForNetworkIdle({ idleTime: 300 })
  expect(await figures()).toMatchObject({ 剩余期限: '--', 发行人: '--' })

  await terminal.control('trouble')
  await click('.bond-base-info button::-p-text(重试)')
  await expect.poll(figures).toMatchObject({ 剩余期限: expect.stringMatching(/Y$/) })
  // Without its ending the code covers all forms of the same bond: for CN260037.T, a key that
  // starts with CN260037 is its own, while CN260032.T belongs to another.
  const own = interbank[6]!.prod_code.replace('.T', '')
  const isOfAnother = (key: string) => /^CN\d/.test(key) && !key.startsWith(own)
  await expect.poll(() => Object.keys(held()).filter(isOfAnother)).toEqual([])
  await stop()
})

it('shows the book of an exchange’s bond, and in Shenzhen polls its unmatched orders', async () => {
  const [shanghai] = await listOf('XSHG.D.CPF')
  const [shenzhen] = await listOf('XSHE.D.CPF')
  await show(shanghai!)
  await expect.poll(async () => (await rowsOf('匹配成交委托')).length).toBe(5)
  const [level, , bid, offer, , time] = (await rowsOf('匹配成交委托'))[0]!
  expect([level, time]).toEqual(['1档', '10:29:59'])
  expect(Number(bid)).toBeLessThan(Number(offer))
  expect(await figures()).toMatchObject({ 久期: expect.stringMatching(/^\d+\.\d{3}$/) })
  // The log also holds earlier calls, so this has to be checked before the Shenzhen bond asks for
  // orders.
  expect(await calls('/quote/v1/order')).toEqual([])

  await terminal.control('trouble', { path: '/quote/v1/order', kind: 'late', delay: '4000' })
  await show(shenzhen!)
  const types = async () => (await rowsOf('非匹配成交委托')).map(([type]) => type)
  await expect.poll(types).toEqual(['点击成交', '竞买成交', '意向申报'])
  await terminal.control('trouble')
  const before = await rowsOf('非匹配成交委托')
  // The clock moves five minutes and nothing is clicked, so changed rows can only come from the
  // page asking again.
  await terminal.control('clock', { time: '20261225103500' })
  await expect.poll(() => rowsOf('非匹配成交委托')).not.toEqual(before)

  await click('.bond-name button::-p-text(+ 自选)')
  // Taking the bond off again leaves the watch list as the test found it.
  await click('.bond-name.watched button::-p-text(- 自选)')
  await page.waitForSelector('.bond-name:not(.watched)')
})

it('steps the period of the history with F8, and F1 opens what the tab shows', async () => {
  await show((await listOf('XSHG.D.GBF'))[0]!)
  // All of a tab answers, up to its edge.
  const tab = await page.waitForSelector('.bond-screen .tab:has([title=历史行情])')
  await tab!.click({ offset: { x: 1, y: 12 } })
  await expect.poll(() => textOf('.history-head')).toMatch(/^日线\s*\d\d国债\d+\s*\d+\.\d{3}$/)
  await page.keyboard.press('F8')
  await expect.poll(() => textOf('.history-head')).toMatch(/^周线/)
  await expect.poll(() => textOf('.bond-screen')).toContain('历史成交明细(周线)')

  const selectedTab = () => textOf('[role=tab][aria-selected=true]')
  // F1 depends on the chosen tab: from the history it leads to the bars, from the newest quotes to
  // the single deals.
  await page.keyboard.press('F1')
  await expect.poll(selectedTab).toContain('历史成交')
  await openView('10100')
  await click('.bond-screen [role=tab][title=最新行情]')
  await page.keyboard.press('F1')
  await expect.poll(selectedTab).toContain('成交明细')
})

it('shows the best quotes of a forward above its figures, and its bars in 10103', async () => {
  // Written by hand because it cannot be picked from a list; the name is needed as well, since
  // show waits for it.
  const forward = { prod_code: 'CDB10_2703.T', finance_mic: 'BONDCFES', hq_type_code: 'FBSR' }
  await show({ ...forward, prod_name: '国开10年2703' })
  const price = expect.stringMatching(/^\d+\.\d{4}$/)
  await expect.poll(figures).toMatchObject({ 最优卖价: price, 最优买价: price, 结算: price })
  const { 最优卖价, 最优买价 } = await figures()
  expect(Number(最优买价)).toBeLessThan(Number(最优卖价))

  // No table lists the forward, so its hours come from the server.
  const hours = await page.evaluate(
    (code) => zuf.api.fin.cache.getTradeSectionGroup(code, 'BONDCFES.FBSR'),
    forward.prod_code,
  )
  expect(hours).toMatchObject([{ open_time: 900 }, { close_time: 1700 }])

  // No stock is given, so the page stays with the forward and changes only its period.
  await openView('10100', { currentType: 6 })
  await page.waitForSelector('.quote-page nav .chosen::-p-text(日)')
  await page.keyboard.press('F1')
  const table = '[role=tabpanel]:not([style*=none]) .quote-table'
  await expect.poll(() => textOf(table)).toMatch(/2026-12-24.*\d+\.\d{4}/)
})
