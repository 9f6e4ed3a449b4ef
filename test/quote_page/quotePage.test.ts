/*
 * Drives the quote page of a signed-in terminal in a browser and checks its prices, keys, order
 * levels, subscriptions and behaviour as the trading day moves on. One terminal and one page serve
 * the whole run, so the clock, the skin, set prices and open tabs pass from one test to the next,
 * and the tests need their order. A test brings the page to a security with open, mostly disturbs
 * the terminal through its control calls, and then polls the page until it shows the wanted state.
 * Prices are compared with each other within the page, so few tests need to know the real figure.
 */
import type { Page } from 'puppeteer-core'
import { afterAll, beforeAll, describe, expect, it } from 'vitest'
import type { StockCodeKey } from '@/contract/security'
import { goToDay } from '../support/days'
import { watchHeldCodes } from '../support/heldCodes'
import { startTerminal, type Terminal } from '../support/terminal'

let terminal: Terminal
let page: Page

beforeAll(async () => {
  terminal = await startTerminal()
  page = await terminal.signIn()
  // The test of the ten levels sets no size of its own: this height is its low window.
  await page.setViewport({ width: 1440, height: 820 })
})
afterAll(() => terminal.stop())

const side = '.quote-page aside'
const period = () => page.$eval('.quote-page nav .chosen', (chosen) => chosen.textContent)

/**
 * Splits the key at its last dot, since codes may hold dots themselves: USDCNY.T.FXCFES gives
 * USDCNY.T and FXCFES. A key without a code, such as .XSZO, takes the first product that the
 * market lists. Resolves once the side column shows the name; the prices may still be on their way
 * then.
 */
async function open(key: string) {
  const dot = key.lastIndexOf('.')
  const wanted = { prod_code: key.slice(0, dot), finance_mic: key.slice(dot + 1) }
  // The market tables come after the window, in any order.
  const isListed = ({ prod_code, finance_mic }: typeof wanted) =>
    zuf.api.fin.cache
      .getProductList([finance_mic])
      .some((each) => !prod_code || each.prod_code === prod_code)
  // The function is sent to the page as text, so it can use only its argument and the page's
  // globals. That is also why the same filter is written out again below.
  await page.waitForFunction(isListed, {}, wanted)
  const security = await page.evaluate(async ({ prod_code, finance_mic }) => {
    const [found] = zuf.api.fin.cache
      .getProductList([finance_mic])
      .filter((each) => !prod_code || each.prod_code === prod_code)
    const { hq_type_code, prod_name } = found!
    // A spread copies own fields only. These two are read by name, so they are in the copy even
    // where a product has them from its prototype.
    const currentStock = { ...found!, hq_type_code, prod_name }
    await zuf.api.platform.publish('vyr/main/tab/create', {
      code: '10100',
      params: { currentStock },
    })
    return currentStock
  }, wanted)
  await page.waitForSelector(`${side} ::-p-text(${security.prod_name})`)
  return security as StockCodeKey
}

/** The prices that the page shows at one moment: of the title, of the figures, of the newest trade. */
const prices = () =>
  page.$eval(side, (column) => {
    const text = (selector: string) => column.querySelector(selector)?.textContent?.trim()
    // The figure is found by the start of its caption, since its place in the list may differ.
    const figure = [...column.querySelectorAll('dl > div')].find((each) =>
      /^(最新|现价)/.test(each.textContent!),
    )
    const shown = [
      text('.stock-title b'),
      figure?.querySelector('dd')?.textContent,
      text('li:last-child :nth-child(2)'),
    ]
    // A place that is not on the page is left out, so the length tells how many prices are shown.
    // An empty text becomes 0 and a dash NaN, and neither passes as a price.
    return shown.filter((each) => each !== undefined).map(Number)
  })

/** Waits until all prices in sight are one, near the wanted one. */
const showsOnePrice = (count: number, near?: number) =>
  expect
    .poll(async () => {
      const shown = await prices()
      // Within half a percent: for 1500 anything between 1492.5 and 1507.5 will do. Without a
      // wanted price every value is near.
      const isNear = !near || Math.abs(shown[0]! / near - 1) < 0.005
      // Yields the number of different prices, or false while a condition fails. Three times 1380
      // gives 1 and passes; 1380, 1380 and 1381 give 2, and the poll goes on.
      return shown.length === count && shown[0]! > 0 && isNear && new Set(shown).size
    })
    .toBe(1)

/** Opens the first row of a board, then the next one of its list from the page itself. */
async function stepThrough(board: string) {
  // The second row must be there, or the list would have nothing to step on to.
  await page.waitForSelector(`${board} .grid-row:nth-child(2)`)
  const names = await page.$eval(board, (shown) => {
    const captions = [...shown.querySelectorAll('[role=columnheader]')]
    const column = captions.findIndex((caption) => caption.textContent!.trim() === '名称')
    const rows = [...shown.querySelectorAll('.grid-row')]
    return rows.map((row) => row.querySelectorAll('.grid-cell')[column]!.textContent!.trim())
  })
  const [first] = names
  await page.locator(`${board} .grid-row ::-p-text(${first})`).click({ count: 2 })
  await page.waitForSelector(`${side} .stock-title ::-p-text(${first})`)
  await page.keyboard.press('PageDown')
  const shownIndex = () =>
    page
      .$eval(`${side} .stock-title strong`, (name) => name.textContent!)
      .then((name) => names.indexOf(name))
  // The first row has index 0 and a name from outside the list has -1, so only a later row of the
  // same board passes.
  await expect.poll(shownIndex).toBeGreaterThan(0)
}

it('opens from the rows of boards, and steps on through their lists', async () => {
  // The rows of the boards keep their places.
  await terminal.control('clock', { speed: '0' })
  await stepThrough('[role=tabpanel] .quote-board-table')
  await open('000001.XSHG')
  await page.locator('.quote-page .main [role=tab]::-p-text(成分股)').click()
  await stepThrough('.quote-page .main .quote-board-table')
  // The board is gone, and the keys are the chart's again.
  await page.keyboard.press('F5')
  await page.waitForSelector('.quote-page nav .chosen::-p-text(日线)')
  // The terminal is shared, so the clock has to run again for the tests that follow.
  await terminal.control('clock', { speed: '1' })
})

it('hears its keys when a pressed tab has taken the table that had them, and after the status bar was used', async () => {
  await open('600519.XSHG')
  const tab = (name: string) => page.locator(`.quote-page .main [role=tab][title=${name}]`).click()
  await tab('关联报价')
  await page.locator('.quote-page .main .grid-row:nth-child(2) .grid-cell').click()
  // The table must really have the focus, or its removal by the next tab would prove nothing.
  await page.waitForSelector('.quote-page .main .quote-board-table:focus')
  await tab('新闻')
  await page.waitForSelector('.quote-page:focus')
  const before = await period()
  await page.keyboard.press('F5')
  await expect.poll(period).not.toBe(before)

  await page.locator('footer ::-p-text(代码/名称/简拼/功能)').click()
  await page.waitForSelector('.keyboard-wizard :focus')
  await page.keyboard.press('Escape')
  await page.waitForSelector('.keyboard-wizard', { hidden: true })
  // F5 switches between two periods here: the first press left the old one, and this one has to
  // bring it back.
  await page.keyboard.press('F5')
  await expect.poll(period).toBe(before)
})

it('leaves Enter to a button that a key has come to, and takes it after a click on one', async () => {
  await open('600519.XSHG')
  const weeks = page.locator('.quote-page nav button::-p-text(周线)')
  await page.keyboard.press('Escape')
  // Focus is given without a pointer, as a key would give it. Enter then presses the button, while
  // after the click below the same key belongs to the page.
  await weeks.waitHandle().then((button) => button.focus())
  await page.keyboard.press('Enter')
  await expect.poll(period).toBe('周线')
  await weeks.click()
  await page.keyboard.press('Enter')
  await expect.poll(period).toBe('分时')
})

describe.each(['white', 'blue'])('in the %s skin', (skin) => {
  beforeAll(() =>
    page.evaluate(
      (target) => zuf.api.platform.publish('ChangeSkin', { target, windowId: zuf.id }),
      skin,
    ),
  )

  // The number is how many places show a price, and it goes to showsOnePrice as the count,
  // whatever its parameter is called. Only the pair with 2 lacks one of the three places.
  it.each([
    ['share', '600519.XSHG', 3],
    ['index', '000001.XSHG', 3],
    ['Hong Kong share', '00001.XHKG-M', 3],
    ['US share', 'AAPL.XNAS', 3],
    ['future', 'CU888.XSGE', 3],
    ['foreign future', 'AAD.3M.S.XLME', 3],
    ['option', '.XSZO', 3],
    ['exchange fund', '510300.XSHG', 3],
    ['currency', 'USDCNY.T.FXCFES', 3],
    ['international currency', 'USDCNH.ZIVE.RDNQ', 2],
    ['gold', 'AU9999.T.AUCFES', 3],
  ])('the page of one %s (%s) shows one price', async (kind, key, decimals) => {
    await open(key)
    await showsOnePrice(decimals)
    await terminal.picture(`quote page ${kind} ${skin}`, page)
  })
})

it('follows the price wherever it is shown', async () => {
  await open('600519.XSHG')
  await showsOnePrice(3)
  // Two different prices, so that a page stuck at the first one fails at the second.
  for (const price of [1500, 1380]) {
    await terminal.control('price', { code: '600519.XSHG', price: String(price) })
    await showsOnePrice(3, price)
  }
})

it('never shows the price of the security before', async () => {
  await open('600519.XSHG')
  await showsOnePrice(3)
  // A function cannot be handed over from the page. The handle keeps it there, and calling it
  // later ends the watch and returns what was seen.
  const seen = await page.evaluateHandle((selector) => {
    const shown = new Set<string>()
    // Takes the time out before the text is kept: 09:31:14 followed by 13.80 would otherwise read
    // as 1413.80 and look like a price of the first share.
    const look = () => {
      // A time stands right before its price.
      const text = document.querySelector(selector)!.textContent!.replace(/\d+:\d+:\d\d/g, ' ')
      if (!text.startsWith('贵州茅台')) shown.add(text)
    }
    // Looking once per frame catches a wrong state that a poll from outside would miss.
    let frame = requestAnimationFrame(function everyFrame() {
      look()
      frame = requestAnimationFrame(everyFrame)
    })
    // One more look after the last frame, so that the final state is among the results too.
    return () => (cancelAnimationFrame(frame), look(), [...shown])
  }, side)
  await open('600000.XSHG')
  await showsOnePrice(3)
  const states = await seen.evaluate((end) => end())
  // Nothing of the other share costs more than a hundred.
  expect(states.filter((text) => /1[34]\d\d\.\d\d/.test(text))).toEqual([])
})

it('says that the trades before could not be loaded, and loads them by itself', async () => {
  await open('600000.XSHG')
  // Set between the two openings, so that it meets the requests of the second share.
  await terminal.control('trouble', { path: '/quote/v1/tick', times: '1' })
  await open('600519.XSHG')
  await page.waitForSelector(`${side} [role=status]`)
  // Nobody presses anything in between: the notice has to go by itself.
  await page.waitForSelector(`${side} [role=status]`, { hidden: true })
  await showsOnePrice(3)
})

it('shows all ten levels of a side, also in a low window', async () => {
  await open('00700.XHKG-M')
  const levels = () =>
    page.$$eval(`${side} .level`, (rows) => rows.filter((row) => row.checkVisibility()).length)
  // Ten levels on each of two sides. A level counts when it is rendered, even if it is scrolled
  // out of sight.
  await expect.poll(levels).toBe(20)
})

it('says that the watch list could not be changed', async () => {
  await open('00700.XHKG-M')
  await terminal.control('trouble', { path: '/userrecords' })
  await page.locator(`${side} .stock-title button::-p-text(自选)`).click()
  await page.waitForSelector('::-p-text(自选股未能保存)')
  // Ends the trouble before the message is closed, so that later tests can save again.
  await terminal.control('trouble')
  await page.locator('::-p-aria([name="确定"][role="button"])').click()
  await page.waitForSelector('::-p-text(自选股未能保存)', { hidden: true })
})

it('leaves no code subscribed behind thirty steps through a list', async () => {
  await open('600000.XSHG')
  const requests = await watchHeldCodes(page)
  await page.evaluate(() => {
    interface QuotesStore {
      setMarketData(list: { items: object[] }): void
    }
    interface Root {
      __vue_app__: { config: { globalProperties: { $pinia: { _s: Map<string, QuotesStore> } } } }
    }
    const { config } = (document.querySelector('#app') as unknown as Root).__vue_app__
    const items = zuf.api.fin.cache.getProductList(['XSHE.ESA.M']).slice(0, 40)
    // Puts forty shares into the store as the list that PageDown walks through, enough for thirty
    // steps.
    config.globalProperties.$pinia._s.get('quotes')!.setMarketData({ items })
  })
  const shown = () => page.$eval(`${side} .stock-title span`, (code) => `${code.textContent}.XSHE`)
  await page.focus('.quote-page')
  for (let step = 0; step < 30; step++) {
    const before = await shown()
    await page.keyboard.press('PageDown')
    // Each step waits for a new code, so no key press is lost; the short interval keeps the pace
    // quick.
    await expect.poll(shown, { interval: 20 }).not.toBe(before)
  }
  // Proves that the watch has seen the subscriptions at all. Otherwise an empty result below would
  // mean nothing.
  expect(requests.asked.size).toBeGreaterThan(20)
  // The related boards hold their rows for as long as they are open.
  await page.locator('.quote-page .strip [title=收起]').click()
  // Exactly one code may be left, the one in view, and it may be held just once.
  await expect.poll(requests.held).toEqual({ [await shown()]: 1 })
  await requests.stop()
})

it('gets the closing trade when it stays open over the close', async () => {
  await terminal.control('clock', { time: '20261225145000', speed: '0' })
  await open('600519.XSHG')
  const lastTrade = () => page.$eval(`${side} li:last-child time`, (time) => time.textContent)
  // A trade before the close must be on the page first, so that the one at 15:00 can only have
  // come while it was open.
  await expect.poll(lastTrade).toMatch(/^14:/)
  await terminal.control('clock', { time: '20261225150500', speed: '0' })
  await expect.poll(lastTrade).toMatch(/^15:00/)
  await showsOnePrice(3)
})

it('fills with the new day when it stays open overnight', async () => {
  await open('600519.XSHG')
  await goToDay(terminal, '20261225150500')
  await goToDay(terminal, '20261228085900')
  const tape = () =>
    page.$$eval(`${side} li time`, (times) => times.map((each) => each.textContent))
  // No matching element gives an empty list, so this waits until the trades of the old day are
  // gone.
  await expect.poll(tape).toEqual([])
  await goToDay(terminal, '20261228093002')
  await expect.poll(tape).toContainEqual(expect.stringMatching(/^09:30/))
  await showsOnePrice(3)
})

it('keeps its prices when it wakes up after the close of a later day', async () => {
  await open('600519.XSHG')
  // The promise is wrapped in an object because a bare one would be awaited right here, before the
  // clock has moved. The subscription has to stand before the socket drops, or the reset could be
  // missed.
  const reset = await page.evaluateHandle(() => ({
    done: new Promise<void>((resolve) =>
      zuf.channel.subscribe('quote/marketReset', (all) => void (all.includes('XSHG') && resolve())),
    ),
  }))
  await terminal.control('drop', { socket: 'quotes' })
  await terminal.control('clock', { time: '20261230200000', speed: '0' })
  await reset.evaluate(({ done }) => done)
  await showsOnePrice(3)
})
