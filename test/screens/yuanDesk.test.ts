/*
 * Drives the currency desks of a running terminal through one browser page, and checks them by
 * their table text, the colour on their canvases and the quote codes they hold. Helpers turn each
 * table row into an array of cell texts, so that a test can match the joined row or pick a figure
 * by its index. The tests share page and market and run in the order written: prices, modes and
 * picked rows carry over from one to the next. What arrives late is polled; a plain check stands
 * where an earlier wait has settled the matter, or where the state must already hold.
 */
import { beforeAll, describe, expect, it } from 'vitest'
import { watchWriting } from '../support/hands'
import { page, restart, startOnMarket, subscriptions, terminal } from '../support/watchedStart'

/** What the page has written on canvases. */
declare const written: Set<string>

// The clock stands, so that a price that is set stays what it is.
startOnMarket({ clock: '16:45', speed: 0 })
beforeAll(() => page.setViewport({ width: 1600, height: 900 }))

/**
 * Only the end of the label is matched, so a panel is found whatever stands before its title, such
 * as the code of a pair.
 */
const panelOf = (code: string, title: string) =>
  `[data-code="${code}"] section[aria-label$="${title}"]`
/** The text of what is in sight: a page that is about to be shown has its new text before. */
const textOf = (selector: string) =>
  page.$$eval(selector, (found) =>
    found
      .filter((each) => each.checkVisibility())
      .map((each) => each.textContent!.trim())
      .join(' '),
  )
const rowsOf = (table: string) =>
  page.$$eval(`${table} .grid-row`, (rows) =>
    rows.map((row) => [...row.children].map((cell) => cell.textContent!)),
  )
/**
 * Looks for a cell that equals the text, not one that contains it. Without such a row the answer
 * is empty, so figures taken from it become NaN and a poll goes on trying.
 */
const rowWith = async (table: string, text: string) =>
  (await rowsOf(table)).find((row) => row.includes(text)) ?? []
const lineWith = async (table: string, text: string) => (await rowWith(table, text)).join(' ')
const cell = (table: string, row: number) =>
  page.locator(`${table} .grid-row:nth-child(${row}) .grid-cell:nth-child(2)`)
const clickHeader = (table: string, caption: string) =>
  page.locator(`${table} [role=columnheader] ::-p-text(${caption})`).click()
const chartTitle = (code: string) => textOf(`[data-code="${code}"] .kline-trend-chart`)
const setPrice = (code: string, price: number) =>
  terminal.control('price', { code, price: String(price) })
/**
 * One string of all codes, so that a check can look for part of a code, such as CSWAP.
 */
const heldCodes = () => Object.keys(subscriptions.held()).join()

async function chooseMode(table: string, name: string) {
  await page.locator(`${table} .choice-field .dropdown`).click()
  await page.locator(`${table} li button[title="${name}"]`).click()
}

/** How many pixels of a canvas have a strong colour, as lines and bars have and no axis. */
const inkOf = (chart: string) =>
  page.$$eval(`${chart} canvas`, (canvases) =>
    canvases.reduce((sum, canvas) => {
      // getImageData throws when asked for a width of zero.
      if (!canvas.width) return sum
      const { data } = canvas.getContext('2d')!.getImageData(0, 0, canvas.width, canvas.height)
      // Each pixel is four bytes: red, green, blue, opacity. Greys have red and blue alike and do
      // not count; (200, 40, 40) differs by 160 and does. A pure green would not, as its red and
      // blue are both 0.
      for (let i = 0; i < data.length; i += 4) if (Math.abs(data[i]! - data[i + 2]!) > 90) sum++
      return sum
    }, 0),
  )

async function expectDrawn(...charts: string[]) {
  for (const chart of charts) await expect.poll(() => inkOf(chart)).toBeGreaterThan(300)
}

describe('the onshore yuan', () => {
  const root = '[data-code="10500"]'
  const [spot, swaps] = [panelOf('10500', '人民币即期'), panelOf('10500', '掉期和远期报价')]
  const curve = `${root} .swap-curve`
  // The gap in ten-thousandths: 7.1000 and 7.1004 give 4. Rounding takes away the error of the
  // floating-point subtraction.
  const spreadOfDollar = async () => {
    const [, , , bid, offer] = await rowWith(spot, 'USDCNY')
    return Math.round((Number(offer) - Number(bid)) * 10_000)
  }

  it('opens on the dollar, with its swaps, forwards, curve and chart', async () => {
    await terminal.openView('10500')
    await expect
      .poll(() => lineWith(spot, 'USDCNY'))
      .toMatch(
        /^1 USDCNY 美元对人民币( \d\.\d{4}){3} -?\d\.\d\d -?0\.\d{4} 16:4\d( \d\.\d{4}){6} 2026-12-22$/,
      )
    expect(await lineWith(spot, '100JPYCNY')).toMatch(/ 100日元对人民币 \d\.\d{4}/)
    await expect
      .poll(() => lineWith(swaps, '1M'))
      .toMatch(/^7 1M( -\d+\.\d\d){6} 16:4\d( \d\.\d{4}){3} \S+ 16:4\d 2027-01-25$/)
    await expect
      .poll(() => textOf(`${swaps} header`))
      .toMatch(/^USDCNY掉期和远期报价\s*交易日期:2026-12-23/)
    await expectDrawn(curve, `${root} .kline-trend-chart`)
    await terminal.picture('onshore-yuan', page)
  })

  it('works the forwards out from a new spot price', async () => {
    await setPrice('USDCNY.T.FXCFES', 7.1002)
    await expect.poll(() => lineWith(spot, 'USDCNY')).toContain('7.1000 7.1004 7.1002')
    // Swap points are ten-thousandths of the price, so -150.00 becomes -0.0150. In these rows
    // index 2 is the bid, 3 the offer, and 9 the bid of the forward.
    const points = async (term: string, index: number) =>
      Number((await rowWith(swaps, term))[index]) / 10_000
    const forwardBid = async (term: string) => Number((await rowWith(swaps, term))[9])
    // A term after spot adds its points to the spot bid of 7.1000: with -150.00 the forward bid is
    // 7.0850, and taking the points off again gives 7.1.
    await expect
      .poll(async () => (await forwardBid('1M')) - (await points('1M', 2)))
      .toBeCloseTo(7.1, 4)
    // ON lies before spot, so it is reckoned backwards over two swaps and with the offers: if both
    // are -5.00, a forward bid of 7.1010 comes back to 7.1000.
    expect(
      (await forwardBid('ON')) + (await points('ON', 3)) + (await points('TN', 3)),
    ).toBeCloseTo(7.1, 4)
  })

  it('walks the three ways of trading', async () => {
    await cell(swaps, 7).click()
    await expect.poll(() => chartTitle('10500')).toContain('美元对人民币 1M掉期')
    expect(await textOf(`${curve} .series-title`)).toContain('USDCNY掉期曲线')

    // The three modes quote the dollar with gaps of 2, 8 and 4, so the gap tells whose prices have
    // arrived.
    await chooseMode(spot, '撮合')
    await expect.poll(spreadOfDollar).toBe(2)
    await expect.poll(heldCodes).toContain('USDCNYCSWAP1M.Q.FXCFES')
    await expect.poll(() => chartTitle('10500')).toContain('美元对人民币外汇即期行情')
    await chooseMode(spot, '竞价')
    await expect.poll(spreadOfDollar).toBe(8)
    expect((await rowsOf(spot)).slice(0, 2).map((row) => row[1])).toEqual(['USDCNY', 'EURCNY'])
    // The swaps of the mode that was left must be let go, or they would stay subscribed unseen.
    await expect.poll(heldCodes).not.toContain('CSWAP')
    await chooseMode(spot, '询价')
    await expect.poll(spreadOfDollar).toBe(4)
  })

  it('sorts both tables, and finds back', async () => {
    // The first click puts the largest price on top. The swaps below follow the new first row, and
    // go back to the dollar with the order.
    await clickHeader(spot, '混合成交价')
    await expect
      .poll(async () => (await rowsOf(spot))[0]?.join(' '))
      .toMatch(/^1 CNYKRW 人民币对韩元 \d{3}\.\d\d /)
    await expect.poll(() => textOf(`${swaps} h2`)).toBe('CNYKRW掉期和远期报价')
    await clickHeader(spot, '恢复')
    await expect.poll(() => textOf(`${swaps} h2`)).toBe('USDCNY掉期和远期报价')

    // The second click turns the order round, so that the most negative points come first.
    await clickHeader(swaps, '掉期成交价')
    await clickHeader(swaps, '掉期成交价')
    // The longest term that has traded has no offer, and so its forward has none.
    await expect
      .poll(async () => (await rowsOf(swaps))[0]?.join(' '))
      .toMatch(/^1 4Y -[\d.]+ -- -.* 6\.\d{4} -- 6\./)
    await clickHeader(swaps, '恢复')
    await expect.poll(async () => (await rowsOf(swaps))[0]?.[1]).toBe('ON')
  })

  it('begins a new day at the first pair', async () => {
    await cell(spot, 2).click()
    await expect.poll(() => textOf(`${swaps} h2`)).toBe('EURCNY掉期和远期报价')
    // The clock stands still, so the reset is published by hand.
    await page.evaluate(() => zuf.channel.publish('quote/marketReset', ['FXCFES']))
    await expect.poll(() => textOf(`${swaps} h2`)).toBe('USDCNY掉期和远期报价')
    await expect.poll(() => lineWith(swaps, '1M')).toMatch(/ 16:4\d 7\.\d{4} /)
  })

  it('shows no old swap while those of another pair are late or fail', async () => {
    const path = '/quote/v1/block/sort'
    await terminal.control('trouble', { path, kind: 'held' })
    await cell(spot, 2).click()
    await expect.poll(() => textOf(`${swaps} h2`)).toBe('EURCNY掉期和远期报价')
    // Not polled: the old rows must be gone as soon as the title names the new pair, while its
    // answer is still held back.
    expect(await rowsOf(swaps)).toEqual([])
    await expect.poll(() => inkOf(curve)).toBe(0)

    // Without details this ends the trouble, here the held requests, before the next kind is set.
    await terminal.control('trouble')
    await terminal.control('trouble', { path, kind: 'fail' })
    await cell(spot, 5).click()
    for (const part of [swaps, curve]) await page.waitForSelector(`${part} ::-p-text(未能加载)`)
    // This has to come before the retries, which would otherwise fail again. Table and curve each
    // have their own.
    await terminal.control('trouble')
    for (const part of [swaps, curve]) await page.locator(`${part} ::-p-text(重试)`).click()
    // The picked pair trades above 8, so rows left over from the dollar, near 7, would not match.
    await expect.poll(() => lineWith(swaps, '1M')).toMatch(/ 16:4\d (8|9|10)\.\d{4} /)
    await expectDrawn(curve)
  })

  it('shows no swap of another way of trading while the pairs fail', async () => {
    // This path serves the pairs; the swaps come from the block path used in the test before.
    await terminal.control('trouble', { path: '/quote/v1/sort', kind: 'fail' })
    await chooseMode(spot, '撮合')
    await page.waitForSelector(`${spot} ::-p-text(未能加载)`)
    expect(await rowsOf(swaps)).toEqual([])
    // With no pair to go by, the title stands without a code in front.
    expect(await textOf(`${swaps} header`)).toMatch(/^掉期和远期报价\s*交易日期:2026-12-23/)
    await terminal.control('trouble')
    await chooseMode(spot, '询价')
    await expect.poll(() => lineWith(swaps, '1M')).toMatch(/ 16:4\d 7\.0\d{3} /)
  })

  it('has news behind the curve', async () => {
    // The last test builds on this click: it wants all three boxes of the curve ticked after a
    // restart.
    await page.locator(`${curve} ::-p-text(成交价)`).click()
    await page.locator(`${root} [role=tab][title="人民币资讯"]`).click()
    await expect.poll(() => textOf(panelOf('10500', '人民币资讯'))).toMatch(/\d\d:\d\d/)
    // The curve is taken out of the page, not merely hidden.
    expect(await page.$(curve)).toBeNull()
    await page.locator(`${root} [role=tab][title="外汇掉期曲线"]`).click()
  })

  it("opens a swap's page with ticks and bars below zero, and holds no code behind it", async () => {
    const quotePage = '[data-code="10100"]'
    await cell(spot, 1).click()
    // Waits for the dollar's own swaps, since the double click opens whatever the seventh row then
    // holds.
    await expect.poll(() => lineWith(swaps, '1M')).toMatch(/ 16:4\d 7\.0\d{3} /)
    await cell(swaps, 7).click({ count: 2 })
    await expect
      .poll(() => textOf(quotePage))
      .toMatch(/USDCNYSWAP1M.*最优买价.*-1\d\d\.\d\d.*16:4\d:\d\d\s*-1\d\d\.\d\d/s)
    await expectDrawn(quotePage)
    await terminal.picture('swap-page', page)
    // Text on a canvas is not in the document, so the recording must begin before the click that
    // draws the bars.
    await page.evaluate(watchWriting)
    await page.locator(`${quotePage} ::-p-text(日线)`).click()
    await expect.poll(() => page.evaluate(() => [...written].join())).toMatch(/MA5:-\d+\.\d\d/)
    await terminal.picture('swap-bars', page)
    await expect.poll(heldCodes).not.toMatch(/FWD|CNYKRW|GBPCNY/)
  })
})

it('finds a forward by its code, and shows its deals', async () => {
  const quotePage = '[data-code="10100"]'
  await page.keyboard.type('USDCNYFWD3M', { delay: 60 })
  // Enter takes what the search has found, so the match must be in sight first.
  await page.waitForSelector('::-p-text(3M远期)', { visible: true })
  await page.keyboard.press('Enter')
  await expect.poll(() => textOf(quotePage)).toMatch(/USDCNYFWD3M.*16:4\d:\d\d\s*7\.\d{4}/s)
  await terminal.picture('forward-page', page)
})

it('shows the pairs of two foreign currencies, whose swaps have no forwards', async () => {
  const [spot, swaps] = [panelOf('10501', '外币对即期'), panelOf('10501', '掉期报价')]
  await terminal.openView('10501')
  await expect
    .poll(() => lineWith(spot, 'EURUSD'))
    .toMatch(/^1 EURUSD 欧元对美元( [\d.:-]{4,}){11}$/)
  // Four figures and then the end of the row: there are no columns for forwards.
  await expect.poll(() => lineWith(swaps, '1M')).toMatch(/^7 1M( \d+\.\d\d){4}$/)
  await expectDrawn('[data-code="10501"] .swap-curve', '[data-code="10501"] .kline-trend-chart')
  expect(heldCodes()).not.toContain('EURUSDFWD')
  await terminal.picture('currency-pairs', page)

  await chooseMode(spot, '撮合')
  await expect.poll(heldCodes).toMatch(/EURUSDCSWAP1M\.Q/)
  await expect.poll(() => lineWith(spot, 'USDJPY')).toMatch(/^3 USDJPY 美元对日元( \d+\.\d\d){3} /)
  await cell(spot, 3).click()
  await page.keyboard.down('Control')
  await page.keyboard.press('m')
  await page.keyboard.up('Control')
  await expect
    .poll(() => textOf('[data-code="10105"]'))
    .toMatch(/^外币对即期.*美元对日元.*澳元对美元/s)
})

it('shows gold, whose keys follow a picked swap', async () => {
  const [spot, swaps] = [panelOf('10217', '黄金即期询价'), panelOf('10217', '掉期和远期报价')]
  await terminal.openView('10217')
  await expect.poll(() => lineWith(spot, 'AU9999')).toMatch(/^1 AU9999 黄金9999( [\d.:-]{4,}){12}$/)
  await expect
    .poll(() => lineWith(swaps, '1M'))
    .toMatch(/^6 1M( [\d.:-]{4,}){10} \S+ 16:4\d 2027-01-25$/)
  await expectDrawn('[data-code="10217"] .swap-curve', '[data-code="10217"] .kline-trend-chart')
  await terminal.picture('gold', page)
  // The sixth row is 1M here. F5 must then open the swap, not the gold it belongs to.
  await cell(swaps, 6).click()
  await page.keyboard.press('F5')
  await expect.poll(() => textOf('[data-code="10100"]')).toContain('AU9999SWAP1M')
})

describe('the offshore yuan', () => {
  const [offshore, onshore, spread, offshoreSwaps, onshoreSwaps, swapSpread] = [
    'CNH 即期',
    'CNY 即期',
    '即期价差',
    'USDCNH 掉期和远期',
    'USDCNY 掉期和远期',
    '掉期和远期价差',
  ].map((title) => panelOf('10504', title)) as [string, string, string, string, string, string]

  /** What the spreads of the dollar are off the figures above them. */
  async function misses() {
    const at = async (table: string, text: string, index: number) =>
      Number((await rowWith(table, text))[index])
    // These tables have no column of row numbers, so the bid is at index 2. Bids of 7.1020 and
    // 7.1000 make a spread of 20.
    const pips = ((await at(offshore, 'USDCNH', 2)) - (await at(onshore, 'USDCNY', 2))) * 10_000
    // Index 5 is the forward's offer. Its spread stays in units of price, unlike that of the spot.
    const forward = (await at(offshoreSwaps, '1W', 5)) - (await at(onshoreSwaps, '1W', 5))
    const points = (await at(offshoreSwaps, '1W', 1)) - (await at(onshoreSwaps, '1W', 1))
    // Absolute values keep one miss from cancelling another. A missing row makes the sum NaN,
    // which is not below the limit.
    return (
      Math.abs(pips - (await at(spread, 'USDCNH-USDCNY', 2))) +
      Math.abs(points - (await at(swapSpread, '1W', 1))) +
      Math.abs(forward - (await at(swapSpread, '1W', 4)))
    )
  }

  it('stands beside the onshore one', async () => {
    await terminal.openView('10504')
    await expect
      .poll(() => lineWith(offshore, 'USDCNH'))
      .toMatch(/^USDCNH 美元对离岸人民币( [\d.:%-]{5,}){8}$/)
    await expect.poll(misses).toBeLessThan(1e-6)
    const [, , bid, offer] = await rowWith(offshore, 'USDCNH')
    // The SPOT row repeats the spot's bid and offer where other terms have their forwards.
    expect((await rowWith(offshoreSwaps, 'SPOT')).slice(4)).toEqual([bid, offer])
    expect(await rowWith(swapSpread, 'SPOT')).toEqual([])
    await expect
      .poll(() => chartTitle('10504'))
      .toMatch(/美元对离岸人民币 买价.*美元对离岸人民币 买价/s)
    await expectDrawn('[data-code="10504"] .kline-trend-chart')
    await terminal.picture('offshore-yuan', page)
  })

  it('follows the dollar with its forwards and spreads', async () => {
    // Spot is now 6.9000 bid, and negative points bring the week's forwards to 6.89, which the
    // earlier price of 7.1002 could not give.
    await setPrice('USDCNY.T.FXCFES', 6.9002)
    await expect.poll(() => lineWith(onshoreSwaps, '1W')).toMatch(/ 6\.89\d\d 6\.89\d\d$/)
    await expect.poll(() => lineWith(offshoreSwaps, '1W')).toMatch(/ 6\.[89]\d{3}$/)
    await expect.poll(misses).toBeLessThan(1e-6)
    await terminal.openView('10217')
    await expect.poll(heldCodes).not.toMatch(/CNHSWAP|CNYSWAP|EURCNH/)
  })
})

it("remembers the curve's lines through a restart", async () => {
  await restart()
  await terminal.openView('10500')
  const ticked = () =>
    page.$$eval('[data-code="10500"] .swap-curve input', (boxes) => boxes.map((box) => box.checked))
  await expect.poll(ticked).toEqual([true, true, true])
})
