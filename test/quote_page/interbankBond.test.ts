/*
 * Tests the page of an interbank bond, and of an exchange's bond where it differs: charts of
 * quotes and deals, their tapes, the figures and the table of past bars. The backend is started
 * apart from the terminal with its clock at rest, so one market outlives a restart of the
 * terminal. A test names a bond, waits for its title and compares the panels with each other and
 * with the bond's quote. The tests share one page, so those that turn to the history and go on
 * with the same page return to the newest quotes at their end.
 */
import type { Page } from 'puppeteer-core'
import { afterAll, afterEach, beforeAll, expect, it } from 'vitest'
import { startBackend } from '@/backend'
import type { LoggedCall } from '@/backend/control/trouble'
import { startTerminal, type Terminal } from '../support/terminal'

let backend: Awaited<ReturnType<typeof startBackend>>
let terminal: Terminal
let page: Page

// Bonds come and go with the date, so the market begins on a known one.
const FRIDAY = 20261225
const [BUSY, BID_ONLY, UNTRADED] = ['CN260032.T', 'CN112601646.T', 'CN260037.T']

/**
 * With a home given, the terminal starts on the files of an earlier one. Both variables are set
 * anew, and the helpers below read them at each call, so they work with the new page.
 */
async function start(home?: string) {
  terminal = await startTerminal({ home, backend })
  page = await terminal.signIn()
  await page.setViewport({ width: 1440, height: 900 })
}

beforeAll(async () => {
  backend = await startBackend({ date: FRIDAY, clock: '10:30', speed: 0 })
  await start()
})
afterEach(() => terminal.control('trouble'))
afterAll(async () => {
  await terminal.stop()
  await backend.close()
})

const click = (text: string) => page.locator(`.quote-page ::-p-text(${text})`).click()
const panel = (name: string) => `section[aria-label="${name}"]`
const [quoteChart, dealChart] = [panel('日内报价走势图'), panel('日内成交走势图')]
const [quoteTape, dealTape, table] = [panel('做市报价'), panel('分笔成交'), panel('历史成交明细')]

const textOf = (selector: string) =>
  page.evaluate((css) => document.querySelector(css)?.textContent?.trim() ?? '', selector)
/**
 * Gives an empty array when nothing matches, which is how a panel without rows is recognised.
 */
const textsOf = (selector: string) =>
  page.$$eval(selector, (all) => all.map((each) => each.textContent!.trim()))
const captions = (chart: string) => textsOf(`${chart} output`)
const lastRow = (tape: string) => textsOf(`${tape} li:last-child > span`)
/**
 * A counter that is not there gives NaN, which is neither above nor below any limit, so polls go
 * on until a number stands there.
 */
const countOf = async (tape: string) => parseInt(await textOf(`${tape} .count`))
const lastBar = () => textsOf(`${table} tbody tr:last-child td`)

async function show(code: string, market = 'BONDCFES.FBR') {
  const found = await page.waitForFunction(
    (list, wanted) =>
      zuf.api.fin.cache.getProductList([list]).find((each) => !wanted || each.prod_code === wanted),
    {},
    market,
    code,
  )
  const currentStock = (await found.jsonValue())!
  await page.evaluate(
    (params) => zuf.api.platform.publish('vyr/main/tab/create', { code: '10100', params }),
    { currentStock },
  )
  await page.waitForSelector(`.quote-page strong[title="${currentStock.prod_name}"]`)
}

async function choose(chart: string, submenu: string, line: string) {
  const item = (text: string) => page.locator(`.rightMenuBox ::-p-text(${text})`)
  await page.locator(chart).click({ button: 'right', offset: { x: 200, y: 60 } })
  // The lines of a submenu are reached by hovering over its entry first.
  await item(submenu).hover()
  await item(line).click()
}

/** The last yield and net price of a bond, as its quote has them. */
const dealt = (code: string) =>
  page.evaluate(async (en_prod_code) => {
    const quotes = await zuf.api.fin.quote.getReal({ en_prod_code, fields: 'business_data_grp' })
    const groups = quotes[en_prod_code]!.business_data_grp as { last_px: number }[]
    // Group 1 holds the yield and group 2 the net price, and they are returned in that order with
    // four decimals, as the screen writes them.
    return [1, 2].map((type) => groups[type]!.last_px.toFixed(4)) as [string, string]
  }, `${code}.BONDCFES`)

it('follows a deal in its figures, its chart, its tape and its bar, with one new row', async () => {
  await show(BUSY)
  const [rate, price] = await dealt(BUSY)
  await expect.poll(() => captions(dealChart)).toEqual([rate])
  // The time is cut off. The tape names the price before the yield, the reverse of what dealt
  // returns.
  await expect.poll(async () => (await lastRow(dealTape)).slice(1)).toEqual([price, rate])
  await expect.poll(() => countOf(dealTape)).toBeGreaterThan(100)
  await page.waitForSelector(`${quoteTape} li`)
  await terminal.picture('interbank-bond', page)
  const count = await countOf(dealTape)

  // The price is set before the clock moves, so that the deal of those seconds is struck near it.
  // The rise counts from the price at the start of the test, not from the deal before.
  const deal = async (time: string, rise: number) => {
    const wanted = (Number(price) + rise).toFixed(4)
    await terminal.control('price', { code: `${BUSY}.BONDCFES`, price: wanted })
    await terminal.control('clock', { time: FRIDAY + time, speed: '0' })
    return dealt(BUSY)
  }
  const [newRate, newPrice] = await deal('103003', 0.5)
  expect(Number(newPrice) - Number(price)).toBeCloseTo(0.5, 1)
  await expect.poll(() => lastRow(dealTape)).toEqual(['10:30:02', newPrice, newRate])
  await expect.poll(() => captions(dealChart)).toEqual([newRate])
  expect(await textOf('.bond-snapshot')).toContain(newPrice)
  // Exactly one row more: the new deal must not be entered twice, nor older rows be dropped.
  expect(await countOf(dealTape)).toBe(count + 1)
  // Kept before the tab changes, to compare its volume with the bar of the day in the history.
  const figures = await textOf('.bond-snapshot')

  await click('历史行情')
  await expect.poll(async () => (await lastBar()).slice(0, 2)).toEqual(['2026-12-25', newRate])
  expect(figures).toContain(`成交量${(await lastBar())[3]}`)
  await page.locator('.bond-history-chart canvas').click({ count: 2 })
  // Away from the chart, the box beside it tells of the newest bar and not of the one that was
  // clicked.
  await page.mouse.move(0, 0)
  await expect.poll(() => textOf('.bond-history-quote dl')).toContain('涨跌BP')
  await terminal.picture('interbank-bond-history', page)
  // A second deal while the history is open must change the bar of the day. The price rises, so
  // the yield falls and its change begins with a minus.
  const [lastRate, lastPrice] = await deal('103006', 1)
  await expect
    .poll(async () => (await lastBar()).slice(1, 5))
    .toEqual([lastRate, expect.stringMatching(/^-/), expect.any(String), lastPrice])
  await expect.poll(() => textOf('.bond-history-quote dl')).toContain(`收益率${lastRate}`)
  await choose('.bond-history-chart', '切换坐标', '净价')
  await expect.poll(() => textOf('.bond-history-quote dl')).toContain(`净价${lastPrice}`)
  await click('最新行情')
})

it('walks the deals with the arrow keys, and comes back to the newest', async () => {
  await show(BUSY)
  const [newest] = await dealt(BUSY)
  await expect.poll(() => captions(dealChart)).toEqual([newest])
  // The double click near the left edge sets the cursor on an early deal, from where the arrow key
  // walks to the right.
  await page.locator(`${dealChart} canvas`).click({ count: 2, offset: { x: 9, y: 60 } })
  await expect.poll(() => captions(dealChart)).not.toEqual([newest])
  const seen = new Set<string>()
  for (let step = 0; step < 10; step++) {
    await page.keyboard.press('ArrowRight')
    seen.add((await captions(dealChart))[0]!)
  }
  // Neighbouring deals may share a yield, so ten steps need not give ten different captions.
  expect(seen.size).toBeGreaterThan(3)
  await terminal.picture('interbank-bond-cross', page)
  await page.mouse.move(0, 0)
  await expect.poll(() => captions(dealChart)).toEqual([newest])
})

it('shows the one side of a bond that nobody offers, and no deal of an untraded one', async () => {
  await show(BID_ONLY)
  await expect
    .poll(() => captions(quoteChart))
    .toEqual([expect.stringMatching(/^\d\.\d{4}$/), '--'])
  // The last row of the tape must show the same as the chart, including the dashes for the side
  // that nobody offers.
  await expect
    .poll(async () => (await lastRow(quoteTape)).slice(1))
    .toEqual(await captions(quoteChart))
  expect(await textsOf(`${quoteTape} li .best-sell`)).toEqual([])

  await show(UNTRADED)
  await expect.poll(() => textOf(dealChart)).toContain('今日暂无成交')
  expect([await captions(dealChart), await countOf(dealTape)]).toEqual([['--'], 0])
  await click('历史行情')
  // The last bar of an untraded bond is of an earlier day in December, so today must not get an
  // empty bar.
  await expect.poll(async () => (await lastBar())[0]).toMatch(/^2026-12-(?!25)/)
  expect(await textOf(table)).not.toContain('21474')
  await click('最新行情')
})

it('leaves nothing of another bond standing while answers are late or fail', async () => {
  const shown = async () => [...(await captions(quoteChart)), ...(await captions(dealChart))]
  await show(BUSY)
  // The first bond must be fully loaded, or there would be nothing that could wrongly stay behind.
  await expect.poll(() => countOf(dealTape)).toBeGreaterThan(100)
  await terminal.control('trouble', { path: '/quote/v1/tick', kind: 'fail' })
  await show(BID_ONLY)
  for (const failed of [quoteChart, dealChart, quoteTape, dealTape])
    await expect.poll(() => textOf(failed)).toContain('加载失败')
  expect(await shown()).toEqual(['--', '--', '--'])
  expect(await countOf(dealTape)).toBeLessThan(2)
  await terminal.control('trouble')
  // The quotes come back once the trouble is lifted, without a press on a retry button.
  await expect.poll(async () => (await shown())[0]).not.toBe('--')

  await click('历史行情')
  await expect.poll(lastBar).toHaveLength(11)
  await terminal.control('trouble', { path: '/quote/v1/kline', kind: 'held' })
  await show(UNTRADED)
  // Checked at once while the answer is held: the bars of the busy bond must already be gone.
  expect(await lastBar()).toEqual([])
  // Back to the busy bond before the release, so the held answer for the other bond comes in late
  // and must not take the table over.
  await show(BUSY)
  await terminal.control('trouble')
  await terminal.control('release')
  const [rate] = await dealt(BUSY)
  await expect.poll(async () => (await lastBar())[1]).toBe(rate)
  await click('最新行情')
})

it('opens the deals by a double click, and the bars of the shown period by "更多"', async () => {
  await show(BUSY)
  await page.locator(`${dealTape} li`).click({ count: 2 })
  await page.waitForSelector('[role=tabpanel][data-code="10104"] [role=cell]', { visible: true })

  await show('', 'XSHG.D.GBF')
  await expect.poll(() => textOf(`${dealChart} header`)).toMatch(/^成交价/)
  await expect.poll(() => textOf(`${dealTape} header`)).toBe('时间净价成交额')
  await terminal.picture('exchange-bond', page)
  await click('历史行情')
  await choose('.bond-history-chart', '分析周期', '月线')
  await expect.poll(() => textOf(`${table} h3`)).toBe('历史成交明细(月线)')
  // An exchange's bond has eight columns, the interbank one eleven.
  await expect.poll(lastBar).toHaveLength(8)
  await choose('.bond-history-chart', '主图线型', '蜡烛线')
  await terminal.picture('exchange-bond-history', page)
  const [date] = await lastBar()
  await click('更多')
  await page.waitForSelector(`[role=tabpanel][data-code="10103"] ::-p-text(${date})`)
  // The last entry of the log is the request that the opened view made. It must ask for months,
  // the period chosen in the chart, and carry no business type for this bond.
  const [asked] = (await terminal.control<LoggedCall[]>('log', { path: '/quote/v1/kline' })).slice(
    -1,
  )
  expect(asked!.params).toMatchObject({ candle_period: '8' })
  expect(asked!.params).not.toHaveProperty('business_type')
})

it('stands in 10106 in the periods that the cells are named after', async () => {
  await show(BUSY)
  // Emptied before the view opens, so that only the periods asked for from here on are counted.
  await terminal.control('log', { clear: '1' })
  const cells = await terminal.openView('10106')
  const names = () =>
    cells.$$eval('header button[title*="("]', (all) => all.map(({ title }) => title))
  await expect.poll(async () => (await names()).join()).toMatch(/\(周线\).*\(月线\)/)
  async function periods() {
    const asked = await terminal.control<LoggedCall[]>('log', { path: '/quote/v1/kline' })
    return [...new Set(asked.map(({ params }) => String(params.candle_period)))].sort()
  }
  await expect.poll(periods).toEqual(['6', '7', '8'])
})

it('changes the chart and the tape of quotes to net prices together, and for good', async () => {
  async function expectNetPrices() {
    // Two digits before the point tell a net price from a yield, which has one. The chart of deals
    // must keep its yields.
    await expect.poll(() => textOf(`${quoteChart} header`)).toMatch(/^买入净价.*\d{2}\.\d{4}/s)
    await expect.poll(async () => (await lastRow(quoteTape)).join()).toMatch(/,\d{2,3}\.\d{4}/)
    expect(await textOf(`${dealChart} header`)).toMatch(/^成交收益率/)
  }
  await show(BUSY)
  // The tape has to start with yields, or the change to net prices would prove nothing.
  await expect.poll(async () => (await lastRow(quoteTape)).join()).toMatch(/,\d\.\d{4}/)
  await choose(quoteChart, '切换坐标', '净价')
  await expectNetPrices()

  await terminal.stop()
  // Only the chart's menu was used, and the choice must be found again in the home that the
  // stopped terminal left.
  await start(terminal.home)
  await show(BUSY)
  await expectNetPrices()
})
