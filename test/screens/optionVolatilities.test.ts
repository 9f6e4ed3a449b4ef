/*
 * Checks the views of option volatilities: that tables, curves and history agree on a number, that
 * late, missing, failed and refused data show as such, and that the surface is redrawn when its
 * inputs change. open() must come first in a test, because it sets the view that the other helpers
 * put before their selectors. Texts are read from the page and compared with one another or with
 * prices set through terminal.control. The order of the tests matters, as the last one expects
 * choices made in earlier ones to have survived a restart.
 */
import { expect, it } from 'vitest'
import { page, restart, startOnMarket, terminal } from '../support/watchedStart'

/** The screens of option volatilities and the surface. The tour sees that each of them opens full. */
startOnMarket({ clock: '10:30', speed: 0 })

/** The selector of the view that is open. */
let view: string

async function open(code: string) {
  await terminal.openView(code)
  view = `[data-code="${code}"]`
}

/**
 * Runs of white space become one space, so figures on separate lines of a cell can be compared
 * with a one-line text. innerText also leaves out what is not displayed.
 */
const texts = (selector: string) =>
  page.$$eval(`${view} ${selector}`, (found) =>
    found.map((each) => (each as HTMLElement).innerText.replace(/\s+/g, ' ').trim()),
  )
const click = (selector: string) => page.locator(`${view} ${selector}`).click()

/** Rows and columns count from 1, the titles being the first column. */
const cellAt = (row: number, column: number) =>
  `.grid-row:nth-child(${row}) .grid-cell:nth-child(${column})`
/**
 * An absent cell gives an empty string, so a poll with a pattern goes on waiting where undefined
 * would not suit it.
 */
const cell = async (row: number, column: number) => (await texts(cellAt(row, column)))[0] ?? ''
const titles = () => texts('.series-title')
/**
 * Lists the load states present in the view. An empty list is what the tests expect once
 * everything has loaded.
 */
const states = () =>
  page.$$eval(`${view} [data-load-state]`, (found) =>
    found.map((each) => (each as HTMLElement).dataset.loadState),
  )

/**
 * With an empty label the first choice field of the view is used, which suits views whose pair or
 * product has no labelled field.
 */
async function choose(label: string, name: string) {
  const field = label ? `.choice-field[aria-label="${label}"]` : '.choice-field'
  await click(`${field} .face`)
  await click(`${field} li [title="${name}"]`)
}

/**
 * The number of steps to the right that is taken to reach the end of a curve from anywhere on it;
 * a curve with more points would need a higher one.
 */
const MOST_POINTS = 25

/** Walks the cursor of a pane's curve to the left until its title names a point. */
async function pointOf(pane: number, name: string) {
  const area = (await page.$$(`${view} .series-body > .chart-area[tabindex]`))[pane]!
  await area.focus()
  // A cursor left alone stands on the last quote that has come, so it goes to the end first.
  for (let step = 0; step < MOST_POINTS; step++) await page.keyboard.press('ArrowRight')
  await expect
    .poll(async () => {
      // The title is read before the key is pressed, and once it names the point no further key
      // follows, so the cursor stays there for the tests that read or move on from it.
      const title = (await titles())[pane]!
      if (!title.includes(name)) await page.keyboard.press('ArrowLeft')
      return title
    })
    .toContain(name)
  // The last word of the title is the value, so a title ending in 'ATM 21.50' gives '21.50'.
  return (await titles())[pane]!.split(' ').at(-1)
}

/**
 * Counts the logged requests for a path. Tests take the number before and after a change to show
 * that it caused none.
 */
const requests = async (path: string) => (await terminal.control<unknown[]>('log', { path })).length
/**
 * Looks for the module among the resources that the page has loaded, which tells whether the
 * drawing code has been fetched yet.
 */
const has3dCode = () =>
  page.evaluate(() =>
    performance.getEntriesByType('resource').some(({ name }) => name.includes('surfaceModules')),
  )

it("has a picked cell's number in both curves and at the end of its history, in any skew and model", async () => {
  await open('10317')
  await expect.poll(() => cell(1, 2)).toMatch(/^4\.\d\d \/ \d+\.\d\d$/)
  // A cell reads 'strike / volatility', and parseFloat stops at the space, so '4.10 / 80.00' gives
  // 4.1.
  const atTheMoney = parseFloat(await cell(3, 4))
  await click(cellAt(2, 4))
  // Moves the selection from row 2 to row 3, so cell(3, 4) is the selected one in all that
  // follows.
  await page.keyboard.press('ArrowDown')
  await choose('偏度', 'ATM+150')
  // ATM+150 lies 150 basis points higher, which is 1.5 in percent: a strike of 4.10 becomes 5.60.
  // Two digits of precision allow for rounding.
  await expect.poll(async () => parseFloat(await cell(3, 4))).toBeCloseTo(atTheMoney + 1.5, 2)

  const normal = await cell(3, 4)
  const blocks = await requests('/quote/v1/block/sort')
  await choose('波动率', '对数正态波动率')
  await expect.poll(() => cell(3, 4)).not.toBe(normal)
  const [strike, volatility] = (await cell(3, 4)).split(' / ')
  // Another model changes the volatility and leaves the strike alone, and the count below shows
  // that no new block was asked for.
  expect(normal).toContain(`${strike} / `)
  expect(await requests('/quote/v1/block/sort')).toBe(blocks)

  // The same cell is a point of two curves, one over the tenors and one over the expiries, so both
  // must give its number.
  expect(await pointOf(0, '3Y 波动率 6M')).toBe(volatility)
  expect(await pointOf(1, '6M 波动率 3Y')).toBe(volatility)
  await click('[role=tab][title="走势图"]')
  await expect
    .poll(async () => (await texts('.chart-title'))[0])
    .toContain(`6M×3Y ATM+150 ${volatility}`)
  await terminal.picture('options-swaption', page)
})

it('shows the volatility of an interbank swaption, not its strike, and the date of its quotes', async () => {
  await open('10319')
  await choose('偏度', 'ATM-25')
  await expect.poll(() => cell(1, 2)).toMatch(/^2\.\d{4}\/\d+\.\d\d$/)
  expect(await texts('.note')).toContain('数据日期：2026-12-23')
  await click('[role=tab][title="走势图"]')
  await terminal.control('price', { code: 'LPR1YSWN1M6MATM-25.C.MMCFES', price: '41.5' })
  // The new price appears after the slash, where the volatility stands, and the strike before it
  // is not touched. The chart's title must follow the same tick.
  await expect.poll(() => cell(1, 2)).toMatch(/\/41\.50$/)
  await expect.poll(async () => (await texts('.chart-title'))[0]).toContain('ATM-25 41.50')
})

it('puts the ATM of a cap among the strikes, and does not select its rate', async () => {
  await open('10318')
  await expect.poll(() => cell(2, 2)).toMatch(/^4\.[34]\d$/)
  await click(cellAt(2, 2))
  expect(await pointOf(1, '1Y 波动率 ATM')).toBe(await cell(1, 3))
  // The rate at the money is 4.3 or 4.4 and some hundredths, so the strike to its left is 4.25.
  // This shows that ATM is placed by its value and not at an end of the curve.
  await page.keyboard.press('ArrowLeft')
  await expect.poll(async () => (await titles())[1]).toContain('1Y 波动率 4.25')
})

it('empties for a late block, leaves a gap for a missing or unnamed tenor, and says that a block has failed', async () => {
  await open('10215')
  await expect.poll(() => cell(4, 3)).toMatch(/^\d/)
  const path = '/quote/v1/block/sort'
  // Answers are held back until 'release', which gives time to see that the old product's cells
  // and titles are gone and not left under the new name.
  await terminal.control('trouble', { path, kind: 'held' })
  await choose('', 'Copper.LME')
  await expect.poll(async () => [await texts('.grid-cell'), await titles()]).toEqual([[], ['', '']])
  await terminal.control('trouble')
  await terminal.control('release')
  await expect.poll(() => cell(4, 3)).toMatch(/^\d/)
  const ofTwoMonths = await cell(4, 3)

  // Wraps the page's own call so that one quote is missing and another has no term. The optional
  // chaining matters because blocks of other products do not contain that key. The wrapper stays
  // in the page after this test.
  await page.evaluate(() => {
    const { block } = zuf.api.fin
    const { sort } = block
    block.sort = async (...asked) => {
      const { 'CU40P1M.XBCMOPV': _, ...others } = await sort(...asked)
      delete others['CUATM1W.XBCMOPV']?.business_term
      return others
    }
  })
  // The failure is limited to one request, so the retry succeeds without ending the trouble first.
  await terminal.control('trouble', { path, kind: 'fail', times: '1' })
  await choose('', 'Zinc.LME')
  await expect.poll(states).toEqual(['failed'])
  await click('::-p-text(重试)')
  await expect.poll(() => cell(3, 3)).toMatch(/^\d/)
  await choose('', 'Copper.LME')
  // The missing quote leaves '--' in row 3 while row 4 keeps the number noted before, so the later
  // tenors have not moved up. The quote without a term is likewise '--' in its own row.
  await expect.poll(async () => [await cell(3, 3), await cell(4, 3)]).toEqual(['--', ofTwoMonths])
  expect([await cell(1, 2), (await texts('.row-title')).at(-1)]).toEqual(['--', '2Y'])

  await click('[aria-label="收起"]')
  await page.waitForSelector(`${view} [aria-label="商品期权波动率行情列表"]`, { hidden: true })
})

it('keeps the places of both selections when the pair changes, with ticks and history of each', async () => {
  await open('10505')
  await expect.poll(() => cell(12, 5)).toMatch(/^--\/\d\.\d{4}$/)
  await click(cellAt(2, 4))
  // The view has two tables, and a bare cell selector would click in the first. The label leads to
  // the second.
  await click(`[aria-label="外汇期权成交价"] ${cellAt(4, 2)}`)
  await choose('', 'EURCNY')
  await expect.poll(async () => parseFloat(await cell(2, 4))).toBeGreaterThan(6)
  const [bid, ask] = (await cell(2, 4)).split('/')
  // Both tables have a cell at this place, and the matches come in document order, so index 1 is
  // the one in the table of deals.
  const dealt = async () => (await texts(cellAt(4, 2)))[1]
  await expect.poll(dealt).toMatch(/^\d/)
  for (const name of ['Tick图', '走势图']) {
    // Both panes have a tab of this name, so all matches are clicked and the two titles change
    // together.
    for (const tab of await page.$$(`${view} [role=tab][title="${name}"]`)) await tab.click()
    await expect
      .poll(titles)
      .toEqual([
        `EURCNY 25D CALL 2W 买价:${bid} 卖价:${ask}`,
        expect.stringMatching(`^EURCNY期权 1M (波动率:)?${await dealt()}$`),
      ])
    await terminal.picture(`options-fx-${name}`, page)
  }
})

it("takes a side's row for its term, and another rate for another curve of deltas", async () => {
  await open('10509')
  await expect.poll(() => cell(3, 7)).toMatch(/\d\.\d{4}$/)
  // Row 3 is a side of the first term, 1W, and clicking it selects the whole term: the history
  // below has the middle, bid and ask of rows 1 to 3.
  await click(cellAt(3, 7))
  // A risk reversal of 0 is a value like any other.
  await terminal.control('price', { code: 'USDCNY25RR3Y.C.FXCFES', price: '0' })
  await expect.poll(async () => (await titles())[0]).toMatch(/^25D RR 3Y 波动率:0\.0000 /)
  await click('[role=tab][title="走势图"]')
  const [middle, bid, ask] = [await cell(1, 7), await cell(2, 7), await cell(3, 7)]
  await expect
    .poll(async () => (await titles())[0])
    .toBe(`25D RR 1W 波动率:${middle} 报买:${bid} 报卖:${ask}`)
  const rate = async () => (await texts(cellAt(9, 5)))[1] ?? ''
  const ofShibor = await rate()
  await choose('欧式期权ATM 人民币利率', 'FR007利率互换收盘曲线')
  // The number has to be complete as well as different, since an empty or missing value during
  // loading would differ too.
  await expect
    .poll(async () => /^1\.\d{4}$/.test(await rate()) && (await rate()) !== ofShibor)
    .toBe(true)
})

/** How often others ask for a frame within one. The wishes of a page are numbered. */
async function wishesForNextFrame() {
  let last = 0
  // Waiting for one frame first makes the count start at a frame's beginning. If our second
  // request is number 40 and others ask twice, our third is 43, and 43 - 40 - 1 gives 2.
  await new Promise((done) => requestAnimationFrame(done))
  await new Promise((done) => (last = requestAnimationFrame(done)))
  return requestAnimationFrame(() => {}) - last - 1
}

it('draws the surface of every market, and another model without a request', async () => {
  // Holds only while no earlier test has opened the surface in this page, since a resource once
  // loaded stays listed.
  expect(await has3dCode()).toBe(false)
  await open('10408')
  const surface = await page.waitForSelector(`${view} .surface canvas`)
  expect(await has3dCode()).toBe(true)
  // A picture as a base64 string can be compared and kept in a set, which is how the test tells
  // one surface from another.
  const drawing = () => surface!.screenshot({ encoding: 'base64' })
  // prettier-ignore
  const markets = {
    上期所: '行权价', 上期能源: '行权价', 大商所: '行权价', 郑商所: '行权价', 中金所: '行权价',
    CFETS利率互换: '偏度 ATM-50', CFETS利率上下限: '偏度 -30BP', FENICS利率互换: '偏度 ATM-500',
    FENICS利率上下限: '执行利率 0.25', FENICS商品: 'Delta 5P', FENICS外汇: 'Delta 10P',
  }
  const seen = new Set<string>()
  for (const [market, firstColumn] of Object.entries(markets)) {
    await choose('市场', market)
    await expect.poll(states).toEqual([])
    expect((await texts('[aria-label="多期限图"] .choice-field'))[0]).toContain(firstColumn)
    // A picture not seen before shows that this market's surface has replaced the last one; an
    // unchanged canvas would keep the poll waiting.
    await expect.poll(async () => seen.has(await drawing())).toBe(false)
    seen.add(await drawing())
    await terminal.picture(`surface-${market}`, page)
  }
  expect(await texts('.data-date')).toEqual(['数据日期: 2026-12-23 10:29:59'])

  const [linear, asked] = [await drawing(), await requests('/quote/v1/real')]
  await choose('模型', '三次样条')
  await expect.poll(async () => (await drawing()) === linear).toBe(false)
  // The spline is computed from data already there, so the number of requests must stay the same
  // although the picture has changed.
  expect(await requests('/quote/v1/real')).toBe(asked)

  // A still surface asks for no frames, and yet follows the wheel.
  const { x, y, width, height } = (await surface!.boundingBox())!
  await page.mouse.move(x + width / 8, y + height / 8)
  await expect.poll(() => page.evaluate(wishesForNextFrame)).toBe(0)
  const still = await drawing()
  // Stillness is awaited again after the picture was taken, so the change that follows comes from
  // the wheel and not from a drawing still under way.
  await expect.poll(() => page.evaluate(wishesForNextFrame)).toBe(0)
  await page.mouse.wheel({ deltaY: 300 })
  await expect.poll(async () => (await drawing()) === still).toBe(false)

  await terminal.control('trouble', { path: '/quote/v1/real', kind: 'fail' })
  await click('[aria-label="刷新"]')
  await expect.poll(states).toEqual(['failed'])
  await terminal.control('trouble')
  await click('::-p-text(重试)')
  await expect.poll(states).toEqual([])
})

it('keeps choices and ticked lines over a restart, and locks what is refused', async () => {
  await open('10511')
  await choose('', 'USDKRW')
  await expect.poll(() => texts('.row-title')).toEqual(['1M', '2M', '3M', '6M', '1Y'])
  // The ticked line is saved along with the pair, and both must be there when the titles are read
  // after the restart.
  await click('.check:first-child')
  await terminal.control('rights', { market: 'XBCFOPV' })
  await restart()

  await open('10511')
  await expect
    .poll(titles)
    .toEqual([
      expect.stringMatching(/^ATM 1Y 买价 卖价:\d/),
      expect.stringMatching(/^1M 波动率 10C 买价:\d/),
    ])
  await open('10317')
  // These three were chosen in the first test of the file, or were its defaults, and have come
  // through the restart.
  await expect.poll(() => texts('.face')).toEqual(['USD LIBOR', 'ATM+150', '对数正态波动率'])

  const notice = '该数据由交易所提供授权'
  await terminal.control('rights', { market: 'XBMM' })
  await open('10320')
  await expect.poll(states).toEqual(['refused'])
  // The refused state alone is expected here, without the notice, whereas the view opened at the
  // end must show it.
  expect(await terminal.text(page)).not.toContain(notice)

  await open('10408')
  await expect
    .poll(() => texts('header.volatility-select .face'))
    .toEqual(['FENICS外汇', 'USDCNY', '买价', '三次样条'])
  const padlocks = async () => (await page.$$(`${view} .no-auth`)).length
  await choose('市场', 'FENICS利率上下限')
  // The padlocks belong to the chosen market: three for the refused one, and none once a market
  // that is allowed is chosen.
  await expect.poll(padlocks).toBe(3)
  await terminal.picture('surface-refused', page)
  await choose('市场', '上期所')
  await expect.poll(padlocks).toBe(0)

  await open('10318')
  await expect.poll(() => terminal.text(page)).toContain(notice)
})
