/*
 * Checks the chart and the panels of the quote page for funds, rates, repos and currencies on a
 * Monday, when the last full day is the Friday before. One page serves all tests in order, with
 * the data window opened once in the setup and used from then on to read the newest point. A test
 * turns to a security and a period, then changes prices or the clock at the backend and polls what
 * the page draws. The log of calls is emptied whenever it is read, so each reading covers only
 * what was asked since the last.
 */
import type { Page } from 'puppeteer-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import type { LoggedCall } from '@/backend/control/trouble'
import { drawn, watchWriting } from '../support/hands'
import { startTerminal, type Terminal } from '../support/terminal'

let terminal: Terminal
let page: Page

const box = '.quote-page .chart-box'
const chart = `${box} .chart-wrap`
const [MINUTES, TICKS, PAST_TICKS, DAY] = [-1, -3, -4, 6]
const [KLINE, TICK_RANGE] = ['/quote/v1/kline', '/quote/v1/tick_range']
/**
 * Lives in the browser page, where watchWriting sets it up. The declaration only serves the types,
 * so it can be used only inside functions that run in the page.
 */
declare const written: Set<string>

beforeAll(async () => {
  // A Monday, and the day of a loan prime rate.
  const defaults = '--date 20261221 --clock 14:10'
  terminal = await startTerminal({ env: { DEVUZUD_BACKEND_DEFAULTS: defaults } })
  page = await terminal.signIn()
  await terminal.control('clock', { time: '20261221141025', speed: '0' })
  await page.setViewport({ width: 1500, height: 820 })
  // turnTo looks a security up without waiting, so these four lists must be filled before it is
  // first called.
  await page.waitForFunction(() =>
    ['MMCFES', 'QPLRVT', 'RDNQ', 'FXCFES'].every(
      (one) => zuf.api.fin.cache.getProductList([one]).length,
    ),
  )
  // The share that the page begins with has no such period.
  await open('GBPUSD.ZIVE.RDNQ', PAST_TICKS)
  await page.waitForSelector(`${box} nav .chosen::-p-text(历史Tick)`)
  await open('000001.OF', DAY)
  // From now on the data window says what is at the cursor; away from the chart, at its right end.
  await page.locator(chart).click({ count: 2, offset: { x: 400, y: 150 } })
})
afterAll(() => terminal.stop())

/**
 * Loaded means that a canvas exists and no status note in the chart is visible; a note that is
 * merely hidden does not count.
 */
const loaded = () =>
  page.waitForFunction(
    (all) =>
      document.querySelector(`${all} canvas`) &&
      ![...document.querySelectorAll(`${all} [role=status]`)].some((note) =>
        note.checkVisibility(),
      ),
    {},
    chart,
  )

async function turnTo(key: string, currentType: number) {
  // The last dot parts the market from the code: GBPUSD.ZIVE.RDNQ gives GBPUSD.ZIVE and RDNQ.
  const dot = key.lastIndexOf('.')
  const name = await page.evaluate(
    async (code, market, period) => {
      const isFund = market === 'OF'
      // Funds are listed under QPLRVT, the market of their estimates, so a key ending in OF is
      // looked up there and then given OF as its market and type.
      const list = zuf.api.fin.cache.getProductList([isFund ? 'QPLRVT' : market])
      const found = list.find(({ prod_code }) => prod_code === code)!
      const currentStock = isFund ? { ...found, finance_mic: market, hq_type_code: market } : found
      const params = { currentStock, currentType: period }
      await zuf.api.platform.publish('vyr/main/tab/create', { code: '10100', params })
      return found.prod_name
    },
    key.slice(0, dot),
    key.slice(dot + 1),
    currentType,
  )
  await page.waitForSelector(`.quote-page ::-p-text(${name})`)
}
/**
 * turnTo alone waits only for the name, which suits charts that are meant to fail or have nothing
 * to load; open waits for the chart too.
 */
const open = (key: string, period: number) => turnTo(key, period).then(loaded)

/** Labels and their values, read at once: the page may draw them anew between two questions. */
const pairsIn = (selector: string) =>
  page.evaluate((from) => {
    const labels = [...document.querySelectorAll(`${from} dt`)]
    return Object.fromEntries(
      labels.map((each) => [each.textContent.trim(), each.nextElementSibling!.textContent.trim()]),
    ) as Record<string, string>
  }, selector)

/** What the data window says of the newest point. */
async function newest() {
  // The pointer first enters the chart and then leaves it at the top of the page, so the window
  // falls back to the newest point. The drawing must be done before the labels are read.
  const { x, y, width } = (await (await page.$(chart))!.boundingBox())!
  await page.mouse.move(x + width / 2, y + 350)
  await page.mouse.move(x + width / 2, 0)
  await drawn(page)
  return pairsIn(chart)
}
/**
 * Labels and values become one line of text, so a caller can look for a value alone or for a label
 * followed by its value.
 */
const showsNewest = (text: string) =>
  expect
    .poll(async () =>
      Object.entries(await newest())
        .flat()
        .join(' '),
    )
    .toContain(text)

/**
 * The given text need only be contained: '-20261218' checks the end of the range, '20241227-' its
 * beginning. Hidden toggles are passed over.
 */
const names = (dates: string) =>
  expect
    .poll(() =>
      page.$$eval(
        `${box} [data-role=range-toggle]`,
        (all) => all.find((one) => one.checkVisibility())?.textContent,
      ),
    )
    .toMatch(dates)
const periods = () =>
  page.$eval(`${box} nav`, (bar) => (bar as HTMLElement).innerText.split(/\s+/).filter(Boolean))
/**
 * Reading also empties the log, so a call whose result is dropped serves to start afresh.
 */
const calls = (path: string) => terminal.control<LoggedCall[]>('log', { path, clear: '1' })
const press = (key: 'ArrowDown' | 'ArrowUp' | 'F8') =>
  page.focus(chart).then(() => page.keyboard.press(key))

async function menuLines() {
  await page.locator(chart).click({ button: 'right', offset: { x: 500, y: 300 } })
  const menu = await page.waitForSelector('[role=menu]', { visible: true })
  const text = await menu!.evaluate((shown) => (shown as HTMLElement).innerText)
  // The menu is closed again, or it would stay open over the chart for the steps that follow.
  await page.keyboard.press('Escape')
  return text
}

test('a fund shows its net values up to the one of its profile, adjusted by its own setting', async () => {
  await expect.poll(async () => (await pairsIn('.quote-page'))['累计净值']).toMatch(/^\d/)
  const { 最新净值: value, 累计净值: withDividends } = await pairsIn('.quote-page')
  await showsNewest(value!)
  // The page stands on Monday the 21st, but the latest net value is that of Friday the 18th.
  await names('-20261218')
  expect(await menuLines()).toMatch(/分析周期\s+复权处理\s+主图指标/)

  await page.focus(chart)
  await page.keyboard.down('Control')
  await page.keyboard.press('b')
  await page.keyboard.up('Control')
  // The two values must differ, or the next check would pass without any adjustment.
  expect(Number(withDividends)).toBeGreaterThan(Number(value))
  await showsNewest(withDividends!)
  await press('F8')
  await names('20241227-')
})

test("a fund's estimate follows its quote, which leaves the net values alone", async () => {
  await page.evaluate(watchWriting)
  await open('000001.OF', MINUTES)
  // Emptied after the chart has loaded, so that only texts written from the price change on are
  // counted.
  await page.evaluate(() => written.clear())
  await terminal.control('price', { code: '000001.QPLRVT', price: '2.4' })
  await showsNewest('2.4000')
  // An estimate has no average, whose 0 would flatten the line.
  expect(
    await page.evaluate(() => [written.has('实时估值:2.4000'), written.has('0.0000')]),
  ).toEqual([true, false])
  // The estimate of Monday must not have added a point to the net values, which still end on
  // Friday.
  await open('000001.OF', DAY)
  await names('-20261218')
})

test('a money-market fund has no estimate, and shows its yield', async () => {
  // The minutes are asked for although this fund has none, so the page must offer only the periods
  // from the day upwards.
  await turnTo('003001.OF', MINUTES)
  await expect.poll(periods).toEqual(['日线', '周线', '月线', '年线'])
  await expect.poll(async () => (await pairsIn('.quote-page'))['万份收益']).toMatch(/^0\.\d{4}$/)
  await showsNewest(`万份收益 ${(await pairsIn('.quote-page aside'))['万份收益']}`)
  await showsNewest('年化')
})

const averages = () => pairsIn('.interbank-avg')

test("a fixing's line and averages follow a price, and nothing stays of it when the next rate fails", async () => {
  await calls(KLINE)
  await open('CNYSHIBOR3M.MMCFES', DAY)
  await expect.poll(async () => (await averages())['250日平均']).toMatch(/^\d\.\d{4}$/)
  expect(new Set((await calls(KLINE)).map(({ params }) => String(params.business_type)))).toEqual(
    new Set(['1']),
  )
  const before = Number((await averages())['5日平均'])
  const last = await page.$eval('.quote-page .stock-title b', (shown) => Number(shown.textContent))
  const price = (last + 0.5).toFixed(4)
  await terminal.control('price', { code: 'CNYSHIBOR3M.MMCFES', price })
  await showsNewest(price)
  // Raising the last of five values by 0.5 raises their mean by 0.5 / 5 = 0.1.
  await expect.poll(async () => Number((await averages())['5日平均'])).toBeCloseTo(before + 0.1, 3)
  expect(await menuLines()).toMatch(/^\s*分析周期\s+主图指标/)

  await terminal.control('trouble', { path: KLINE })
  await turnTo('LPR1Y.MMCFES', DAY)
  await page.waitForSelector(`${chart} ::-p-text(数据加载失败)`)
  await page.waitForSelector('.interbank-avg ::-p-text(均值未能加载)')
  // The captions already belong to the new rate and their values are blank, so no average of the
  // rate before is left beside them.
  expect(await averages()).toEqual({ 最近3月平均: '', 最近6月平均: '', 最近12月平均: '' })
  await terminal.control('trouble')
  await page.locator('.interbank-avg ::-p-text(重试)').click()
  await expect.poll(async () => (await averages())['最近12月平均']).toMatch(/^\d\.\d{4}$/)
  await names('20190820-20261221')
})

test('a repo shows its deals beside their weighted mean', async () => {
  await open('R007.MMCFES', TICKS)
  const tape = '.quote-page .business-type-tick'
  await page.waitForSelector(`${tape} ::-p-text(14:10:23)`)
  await terminal.control('clock', { time: '20261221141200' })
  // The price is set between two steps of the clock, so that a deal can be struck at it in the
  // five seconds that follow.
  await terminal.control('price', { code: 'R007.MMCFES', price: '2.5' })
  await terminal.control('clock', { time: '20261221141205' })
  await expect.poll(async () => Number((await newest())['价格'])).toBeCloseTo(2.5, 1)
  const { 时间: time, 价格: price, 均价: mean } = await newest()
  // One deal at 2.5 hardly moves a mean weighted over the whole day, so the line of the mean must
  // stay well below the price.
  expect(Number(mean)).toBeLessThan(1.8)
  const rows = () =>
    page.$eval(tape, (shown) => (shown as HTMLElement).innerText.replace(/\s+/g, ' '))
  await expect.poll(rows).toContain(`${time} ${price} ${mean}`)

  await page.locator(`${tape} ::-p-text(${time})`).click({ count: 2 })
  await page.waitForSelector('[data-code="10104"]', { visible: true })
})

const datesAsked = async (path: string, field: string) =>
  [
    ...new Set(
      (await calls(path)).flatMap(({ params }) =>
        params[field] ? String(params[field]).slice(4, 8) : [],
      ),
    ),
  ].sort()

test.each([
  ['an international currency', 'EURUSD.ZIVE.RDNQ', KLINE, 'start_date', '1.07'],
  ['an interbank currency', 'USDCNY.T.FXCFES', TICK_RANGE, 'start_date_time', '7.35'],
])(
  'on a Monday %s shows five days; Down fetches one more, Up none',
  async (_, key, path, field, price) => {
    await calls(path)
    await open(key, PAST_TICKS)
    // Five trading days: the 15th to the 18th and Monday the 21st. The request dates below include
    // the weekend, which brings nothing to show.
    await names('20261215-20261221')
    expect((await datesAsked(path, field)).join()).toBe('1215,1216,1217,1218,1219,1220,1221')

    // A day that fails is not remembered as empty.
    await terminal.control('trouble', { path, times: '1' })
    await press('ArrowDown')
    await names('20261214-20261221')
    // Only the added day and the current one are asked for; the days in between are kept and not
    // fetched again.
    expect(await datesAsked(path, field)).toEqual(['1214', '1221'])
    await press('ArrowUp')
    await names('20261215-20261221')
    expect(await datesAsked(path, field)).toEqual(['1221'])

    await terminal.control('price', { code: key, price })
    await showsNewest(Number(price).toFixed(4))
    expect(await menuLines()).toContain('切换坐标')

    await page.locator(`${box} .chart-toolbar-host [data-role=range-toggle]`).click()
    await page.locator('.toolbar-dropdown-menu ::-p-text(近10天)').click()
    // Ten days back from the 21st is the 11th, a Friday.
    await names('20261211-20261221')
    await loaded()
    await showsNewest(Number(price).toFixed(4))
  },
)
