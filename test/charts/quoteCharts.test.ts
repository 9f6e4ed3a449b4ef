/*
 * Checks that the quote page's charts agree with the price in its title while periods, securities,
 * prices, loads and the clock change. The tests steer the terminal through its control calls and
 * read the chart through the data window, which the setup opens once for them all. With the
 * pointer off the chart that window tells the newest point, so a test that moves onto the chart
 * has to move away again. The clock tests run forward from one day to the next and rely on their
 * order.
 */
import type { Page } from 'puppeteer-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { goToDay } from '../support/days'
import { drawn } from '../support/hands'
import { watchHeldCodes } from '../support/heldCodes'
import { startTerminal, type Terminal } from '../support/terminal'

let terminal: Terminal
let page: Page

const chart = '.quote-page .chart-wrap'

beforeAll(async () => {
  terminal = await startTerminal()
  page = await terminal.signIn()
  // The window is wide enough for all periods beside the page's list.
  await page.setViewport({ width: 1650, height: 820 })
  // The lookup in call takes the security for granted, so the lists of the markets used here must
  // be filled first.
  await page.waitForFunction(() => {
    const { getProductList } = zuf.api.fin.cache
    return ['XSHG', 'XSHE', 'XSGE', 'AUCFES'].every((market) => getProductList([market]).length)
  })
  await open('600000.XSHG', -1)
  // From now on a window beside the charts says what they hold at the cursor; away from them, at the newest point.
  await page.waitForSelector(`${chart} [role=status]`, { hidden: true })
  await (await page.$(chart))!.click({ count: 2 })
  await page.mouse.move(0, 0)
})
afterAll(() => terminal.stop())

/** Has the page show a security, with minutes unless another period is named. Answers its name. */
function call(key: string, currentType?: number) {
  // The last dot divides, since a code may hold one itself: AU9999.T.AUCFES gives AU9999.T and
  // AUCFES.
  const dot = key.lastIndexOf('.')
  return page.evaluate(
    async (prod_code, finance_mic, period) => {
      const list = zuf.api.fin.cache.getProductList([finance_mic])
      const currentStock = list.find((each) => each.prod_code === prod_code)!
      // Without a period the key is left out altogether. The -1 of the minutes is truthy and gets
      // through.
      const params = { currentStock, ...(period && { currentType: period }) }
      await zuf.api.platform.publish('vyr/main/tab/create', { code: '10100', params })
      return currentStock.prod_name
    },
    key.slice(0, dot),
    key.slice(dot + 1),
    currentType,
  )
}
async function open(key: string, currentType?: number) {
  const name = await call(key, currentType)
  await page.waitForSelector(`.quote-page .stock-title ::-p-text(${name})`)
}

/**
 * The full caption has to match, so 1分 cannot hit a longer one that contains it.
 */
const choose = (period: string) =>
  page.locator(`.quote-page nav ::-p-xpath(//button[normalize-space()="${period}"])`).click()

/** What the chart says of a point, by its labels; of a bar the first label is the date. */
const point = () =>
  page.$eval(`${chart} dl`, (list) => {
    const labels = [...list.querySelectorAll('dt')]
    return Object.fromEntries(
      labels.map((label) => [label.textContent, label.nextElementSibling!.textContent]),
    ) as Record<string, string>
  })
/**
 * Relies on the order in which the labels were added. For minutes the first label is the word 日期
 * itself, which the F5 test uses to tell minutes from days.
 */
const dateOf = (shown: Record<string, string>) => Object.keys(shown)[0]!

/** The price above the chart's orders, and the one at its newest point. */
async function prices() {
  const shown = await point()
  const title = await page.$eval('.quote-page .stock-title b', (price) => price.textContent)
  // The label of the price differs by kind of chart. If none of the three is there the result is
  // NaN, which equals nothing, so polling goes on.
  return [title, shown['收盘'] ?? shown['价格'] ?? shown['成交价']].map(Number)
}

/**
 * Polls until both prices are equal and above zero and, if one is given, within half a percent of
 * it. Near 100, a price of 100.4 passes and 100.6 does not.
 */
const showsOnePrice = (near?: number) =>
  expect
    .poll(async () => {
      const [title, newest] = await prices()
      const isNear = !near || Math.abs(title! / near - 1) < 0.005
      return title === newest && title! > 0 && isNear
    })
    .toBe(true)

test.each([
  ['600519.XSHG', ['分时', 'Tick图', '日线', '1分']],
  ['000001.XSHG', ['分时', 'Tick图', '日线', '1分']],
  ['CU888.XSGE', ['分时', 'Tick图', '周线', '5分']],
  ['AU9999.T.AUCFES', ['Tick图', '日线']],
])('every chart of %s ends at the price of its title, and follows it', async (key, periods) => {
  await open(key)
  for (const period of periods) {
    await choose(period)
    await showsOnePrice()
    const [price] = await prices()
    // Steps of one or two percent exceed the tolerance of showsOnePrice, so the price before
    // cannot pass for the new one: 100 against 99 is already 1.01 percent off.
    const next = price! * (period === '分时' ? 1.02 : 0.99)
    await terminal.control('price', { code: key, price: String(next) })
    await showsOnePrice(next)
  }
})

test('F5 leads to the days and back, and Alt with a digit to more windows or days', async () => {
  await open('600000.XSHG', -1)
  // The keys go to the focused element, so the chart must have the focus.
  await page.focus(chart)
  const chosen = () => page.$eval('.quote-page nav .chosen', (button) => button.textContent)
  await page.keyboard.press('F5')
  await expect.poll(async () => dateOf(await point())).toMatch(/^\d{4}-\d\d-\d\d$/)
  expect(await chosen()).toBe('日线')
  await page.keyboard.press('F5')
  await expect.poll(async () => dateOf(await point())).toBe('日期')
  await page.keyboard.down('Alt')
  await page.keyboard.press('Digit3')
  // The key has to be let go, or it would stay down for the tests that follow.
  await page.keyboard.up('Alt')
  await expect.poll(chosen).toBe('3日')
})

test('days of ten years ago are there for whoever scrolls back', async () => {
  await open('600000.XSHG', 6)
  await showsOnePrice()
  const { x, y, height } = (await (await page.$(chart))!.boundingBox())!
  // Ten pixels above the lower edge, on the axis that is dragged to scroll.
  const timeAxis = y + height - 10
  await page.focus(chart)
  for (let step = 0; step < 4; step++) await page.keyboard.press('ArrowDown')
  // Each try drags 700 pixels to the right, towards older bars, then reads the bar under the
  // pointer. Dates compare as text: 2016-11-30 comes before 2016-12, while 2016-12-01 does not,
  // being longer.
  const scroll = async () => {
    await page.mouse.move(x + 200, timeAxis)
    await page.mouse.down()
    await page.mouse.move(x + 900, timeAxis, { steps: 5 })
    await page.mouse.up()
    await page.mouse.move(x + 200, y + 200)
    const shown = await point()
    return dateOf(shown) < '2016-12' && Number(shown['收盘']) > 0
  }
  await expect.poll(scroll, { interval: 100 }).toBe(true)
  // Later tests read the newest point, which needs the pointer away from the chart.
  await page.mouse.move(0, 0)
})

test('a load that fails is told, shows nothing of the security before, and is made up for', async () => {
  await open('600519.XSHG', 6)
  await showsOnePrice()
  await terminal.control('trouble', { path: '/quote/v1/kline' })
  await open('600000.XSHG', 6)
  await page.waitForSelector(`${chart} .failed`)
  // Even with the pointer on the chart no value may appear, neither of this security nor of the
  // one before.
  await page.hover(chart)
  await drawn(page)
  expect(await page.$(`${chart} dd`)).toBeNull()
  await page.mouse.move(0, 0)
  // Called without a path, this ends the trouble. Nothing is clicked afterwards: the page has to
  // load again on its own.
  await terminal.control('trouble')
  await page.waitForSelector(`${chart} .failed`, { hidden: true })
  await showsOnePrice()
})

test('thirty quick changes leave one subscription a code', async () => {
  // Takes 31 codes: the first is the start, the others make the thirty changes.
  const keys = await page.evaluate(() =>
    zuf.api.fin.cache
      .getProductList(['XSHE.ESA.M'])
      .slice(0, 31)
      .map(({ prod_code }) => `${prod_code}.XSHE`),
  )
  const [first, last] = [keys[0]!, keys.at(-1)!]
  const before = await watchHeldCodes(page)
  await open(first, 6)
  await showsOnePrice()
  // The related boards hold their rows for as long as they are open.
  await page.locator('.quote-page .strip [title=收起]').click()
  // What the boards held must be released before the second watch begins, or it would blur the
  // count.
  await expect.poll(() => Object.keys(before.held()).filter((key) => key !== first)).toEqual([])
  await before.stop()
  const { held, asked, stop } = await watchHeldCodes(page)
  for (const [i, key] of keys.slice(1).entries()) {
    // Bars and minutes take turns, long before either have loaded.
    await call(key, i % 2 ? 6 : -1)
    // Going on only once the code has been asked for makes every change start a load, which the
    // next one then overtakes.
    await expect.poll(() => asked.has(key), { interval: 10 }).toBe(true)
  }
  // The thirtieth change has index 29 and so shows days; its code alone may be left, held once.
  await expect.poll(held).toEqual({ [last]: 1 })
  await showsOnePrice()
  await stop()
})

test('over the opening, a page left open fills with the new day', async () => {
  await open('600519.XSHG', -1)
  await goToDay(terminal, '20261225150500')
  await expect.poll(point).toMatchObject({ 日期: '12/25', 时间: '15:00' })
  // The page stays open from before the opening until two seconds after it. The first minute of
  // the day is labelled by its end, 09:31.
  await goToDay(terminal, '20261228085900')
  await goToDay(terminal, '20261228093002')
  await expect.poll(point).toMatchObject({ 日期: '12/28', 时间: '09:31' })
  expect(await point()).toHaveProperty('均价')
  await showsOnePrice()
  await choose('日线')
  await expect.poll(async () => dateOf(await point())).toBe('2026-12-28')
  await showsOnePrice()
})

test.each([
  ['minutes', -1, '20261228'],
  ['days', 6, '20261229'],
])('%s that are left open over the close end at the closing price', async (_name, period, date) => {
  // Speed 0 makes the clock stand at ten minutes to three, so nothing reaches the close before the
  // jump below.
  await terminal.control('clock', { time: `${date}145000`, speed: '0' })
  await open('600000.XSHG', period)
  await open('600519.XSHG', period)
  await showsOnePrice()
  const [before] = await prices()
  await terminal.control('clock', { time: `${date}150500`, speed: '0' })
  // Waits for the title to change first; otherwise the comparison could pass on the two equal
  // prices from before the close.
  await expect.poll(async () => (await prices())[0]).not.toBe(before)
  await showsOnePrice()
})
