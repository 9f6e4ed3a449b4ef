/*
 * Drives the currency views in one shared page: it picks rates, pairs, tenors and tabs and checks
 * that tables, chart titles and subscriptions follow. Two rules recur: a number must not stay
 * under a heading it doesn't belong to, be the answer late, failed or empty, and a choice must
 * outlast a restart. Tests of the same view build on each other's clicks, and the last test
 * expects the choices that earlier ones left in 10507, 10508, 10510 and 10502, so it can't run
 * alone.
 */
import { describe, expect, it } from 'vitest'
import { page, restart, startOnMarket, subscriptions, terminal } from '../support/watchedStart'

startOnMarket({ clock: '14:30' })

const BLOCKS = '/quote/v1/block/sort'
const view = (code: string) => `[data-code="${code}"]`
const panel = (code: string, title: string) => `${view(code)} [aria-label^="${title}"]`

/** The texts of all elements that fit, with a blank between them. */
const text = (selector: string) =>
  page.$$eval(selector, (found) =>
    found.map((each) => each.textContent!.replace(/\s+/g, ' ').trim()).join(' '),
  )
const rowAt = (table: string, row: number) => `${table} .grid-row:nth-child(${row})`
const rowText = (table: string, row: number) => text(`${rowAt(table, row)} .grid-cell`)
const pickedRow = (table: string) => text(`${table} .grid-row.active .grid-cell`)
const click = (table: string, row: number, column: number, count = 1) =>
  page.locator(`${rowAt(table, row)} .grid-cell:nth-child(${column})`).click({ count })
const showTab = (part: string, name: string) =>
  page.locator(`${part} [role=tab][title="${name}"]`).click()
const retry = (part: string) => page.locator(`${part} ::-p-text(重试)`).click()
const isShown = (selector: string) => page.$eval(selector, (found) => found.checkVisibility())

/**
 * A field is found by the value it shows now, since a part may have several. from must therefore
 * be the current choice, or the click waits for a field that doesn't exist.
 */
async function choose(part: string, from: string, to: string) {
  await page.locator(`${part} .choice-field .low[title="${from}"]`).click()
  await page.locator(`${part} .choice-field li [title="${to}"]`).click()
}

describe('bank rates', () => {
  const root = view('10503')
  const dollar = async () => Number((await rowText(root, 1)).split(' ')[1])

  it('marks the extremes, and shows no rate of another type or day', async () => {
    await terminal.openView('10503')
    await expect.poll(dollar).toBeGreaterThan(600)
    const bought = await dollar()
    // Two marked cells are expected, the highest and the lowest, both beginning with 7; a blank
    // joins them.
    expect(await text(`${root} .grid-cell:nth-child(2):is(.highest, .lowest)`)).toMatch(/^7.* 7/)
    await terminal.picture('fx-bank-rates', page)

    await terminal.control('trouble', { path: '/report/query', kind: 'fail' })
    await showTab(root, '现汇卖出价')
    await page.waitForSelector(`${root} [data-load-state=failed]`)
    // The buying rates have to be gone, since the tab already says 现汇卖出价.
    expect(await rowText(root, 1)).toBe('')
    await terminal.control('trouble')
    await retry(root)
    await expect.poll(dollar).toBeGreaterThan(bought)

    await page.locator(`${root} .date-picker input`).fill('1999-01-04')
    await page.keyboard.press('Enter')
    await page.waitForSelector(`${root} [data-load-state=empty]`)
  })
})

describe('SDDS', () => {
  const [exchange, interest] = [panel('10506', 'SDDS汇率'), panel('10506', 'SDDS利率')]
  const titles = () => text(`${view('10506')} section:has(.chart-area) header :is(h2, span)`)

  it('charts the picked rate of each list, and nothing for a pair or a date', async () => {
    await terminal.openView('10506')
    await expect
      .poll(titles)
      .toMatch(/^SDDS 美元对人民币即期 7\.\d{4} 隔夜同业拆借加权利率 1\.\d{4}$/)
    await expect.poll(() => rowText(exchange, 3)).toMatch(/^100JPYCNY( 4\.\d{4}){3} 2026-12-22$/)
    await click(exchange, 3, 3)
    // Column 1 is the pair and column 5 the date. Neither click may move the chart, which has to
    // stay on the 3M rate picked in column 3 of row 3.
    await click(exchange, 2, 1)
    await click(exchange, 2, 5)
    await click(interest, 4, 1)
    await expect
      .poll(titles)
      .toMatch(/^SDDS 100日元对人民币远期3M 4\.\d{4} 10年期国债收益率 \d\.\d{4}$/)
    await terminal.picture('fx-sdds', page)
  })
})

describe('lending', () => {
  const [lend, weighted, ciror, index] = [
    '外币拆借',
    '美元拆借加权',
    '境内美元',
    '美元拆借资金',
  ].map((title) => panel('10507', title)) as [string, string, string, string]
  // Inside :has() the selector must match below .half, so the part with the view's code is cut
  // off: splitting the panel selector at its blank leaves [aria-label^="外币拆借"]. This works while
  // the titles hold no blank.
  const chartOf = (board: string) =>
    `${view('10507')} .half:has(${board.split(' ')[1]}) .series-pane`
  const [left, right] = [chartOf(lend), chartOf(ciror)]
  const titleOf = (chart: string) => text(`${chart} .series-title > *`)
  // Rows and cells of the dollar boards are asked for together: were a second mark left on another
  // board, its text would be added and the patterns below would fail.
  const marks = () => text(`${view('10507')} .dollar-boards .active:is(.grid-row, .grid-cell)`)

  it('leaves no old rate under a currency whose answer is late or fails', async () => {
    await terminal.openView('10507')
    await expect
      .poll(() => pickedRow(lend))
      .toMatch(/^ON 4\.\d\d -?0\.\d{4}( 4\.\d{4}){3} 14:\d\d 2026/)
    await expect.poll(() => titleOf(left)).toMatch(/^拆借利率 1Y 4\.\d{4}$/)
    await click(lend, 4, 2)
    // One answer is kept back, that for JPY. It is let go after EUR has been loaded, and the tick
    // chart must then still show the euro.
    await terminal.control('trouble', { path: BLOCKS, kind: 'held', times: '1' })
    await choose(lend, 'USD', 'JPY')
    await expect.poll(() => rowText(lend, 1)).toBe('')
    await terminal.control('trouble', { path: BLOCKS, kind: 'fail' })
    await choose(lend, 'JPY', 'EUR')
    await page.waitForSelector(`${lend} [data-load-state=failed]`)
    expect(await titleOf(left)).not.toMatch(/\d\.\d/)
    await terminal.control('trouble')
    await retry(lend)
    // Row 4 was picked under USD, but after the change of currency the mark is back on ON.
    await expect.poll(() => pickedRow(lend)).toMatch(/^ON [23]\.\d\d /)
    await terminal.control('release')
    await showTab(left, 'Tick图')
    await expect.poll(() => titleOf(left)).toMatch(/^欧元拆借ON [23]\.\d{4}$/)
  })

  it('feeds the right chart from one of three boards', async () => {
    await expect.poll(() => titleOf(right)).toMatch(/^银行间美元拆借加权成交利率 6M 4\./)
    await click(ciror, 2, 2)
    await expect.poll(() => titleOf(right)).toMatch(/^境内美元同业拆放参考利率 1Y 4\./)
    await click(weighted, 2, 1)
    // The row's own textContent has no blanks between cells, so tenor, rate, time and date run
    // together.
    expect(await marks()).toMatch(/^1W4\.\d{4}11:002026-12-23$/)
    await click(index, 1, 1)
    await expect.poll(() => titleOf(right)).toMatch(/^美元拆借资金面情绪指数 \d\d\.\d\d$/)
    expect(await text(`${right} [role=tab]`)).toBe('走势图')
    // A click in column 3 marks the cell instead of the row, as the last check shows with a lone
    // rate.
    await click(weighted, 3, 3)
    await expect.poll(() => titleOf(right)).toMatch(/^境内银银间美元拆借加权2W 4\.\d{4}$/)
    expect(await text(`${right} [role=tab]`)).toBe('多期限图 Tick图 走势图')
    expect(await marks()).toMatch(/^4\.\d{4}$/)
    await terminal.picture('fx-lending', page)
  })
})

describe('implied rates', () => {
  const [table, trend] = [panel('10508', '外币隐含利率'), panel('10508', '走势图')]

  it('keeps the place of the highlight from curve to curve', async () => {
    await terminal.openView('10508')
    await expect
      .poll(() => pickedRow(table))
      .toMatch(/^ON 4\.\d{4} 1\.\d{4} 7\.\d{6} -\d\.\d\d 16:30 2026-12-22$/)
    // Row 4 is 2M. The title below must still say 2M, though the currency and the reference curve
    // have both changed in between.
    await click(table, 4, 2)
    await choose(table, 'USD', 'EUR')
    await choose(table, 'SHIBOR', 'FR007利率互换收盘曲线')
    await expect
      .poll(() => text(`${trend} .series-title`))
      .toMatch(/^EUR隐含利率2M.*利率:[23]\..*利率:1\./)
    expect([...subscriptions.asked]).toContain('EURIIRCPR7R2M.C.FXCFES')
    await page.locator(`${trend} .check:first-child`).click()
    await page.waitForSelector(`${trend} .check:last-child input:disabled`)
    await terminal.picture('fx-implied-rates', page)
  })
})

describe('swap curves', () => {
  const [curve, sides] = [panel('10510', '外汇掉期曲线'), panel('10510', '外汇掉期报买')]

  it('begins the matching market at its first pair, and leaves a tenor without deals empty', async () => {
    await terminal.openView('10510')
    await expect
      .poll(() => rowText(curve, 1))
      .toMatch(/^ON -\d\.\d\d \S+ 7\.\d{4} \S+ 2026-12-23 14:\d\d 2026/)
    await choose(curve, 'USDCNY', 'EURCNY')
    await choose(curve, '询价', '撮合')
    await expect
      .poll(() => rowText(curve, 1))
      .toMatch(/^ON -\d\.\d\d \S+ 7\.\d{4} \S+ 14:\d\d 2026/)
    // EURCNY was chosen before the switch to 撮合; that market starts again at USDCNY.
    expect(await text(`${curve} .low`)).toBe('撮合 USDCNY')
    // The key is given as an array because toHaveProperty would take the dots in a plain string
    // for steps into nested objects.
    expect(subscriptions.held()).toHaveProperty(['USDCNYCSWAP1M.C.FXCFES'])

    await choose(sides, 'USDCNY', 'JPYCNY')
    await expect.poll(() => rowText(sides, 1)).toMatch(/^ON( \d\.\d\d){2}( 4\.\d{4}){2} /)
    // The click gives the list the keyboard, and PageDown brings the last tenors into view.
    await click(sides, 12, 2)
    await page.keyboard.press('PageDown')
    await expect
      .poll(() => text(`${sides} .grid-cell`))
      .toMatch(/ 4Y \S+ -- \S+ -- \S+ \S+ 5Y( --){6}$/)
    await terminal.picture('fx-swap-curves', page)
  })
})

describe('cross rates', () => {
  const root = view('10502')
  const [matrix, pairs, swaps] = ['.cross-rates', '.further-pairs', '.swaps'].map(
    (part) => `${root} ${part}`,
  ) as [string, string, string]
  const bar = () => text(`${root} .action-bar :is(h2, .side)`)

  it('follows a price in matrix and bar, also after a return', async () => {
    await terminal.openView('10502')
    await expect.poll(bar).toMatch(/^EUR\/USD BID: 1\.\d{4} ASK: 1\.\d{4}$/)
    await expect
      .poll(() => rowText(swaps, 1))
      .toMatch(/^EURUSD ON( \S+\/\S+){5} 12-23 14:\d\d \S{4,}$/)
    await expect
      .poll(() => rowText(pairs, 1))
      .toMatch(/^EUR SGD( 1\.\d{4}){2} 12-23 14:\d\d \S{4,}$/)
    await terminal.picture('fx-cross-rates', page)

    await terminal.openView('10503')
    const ownCodes = /^(XA[UG]|EURSGD|EURUSDSWAP|SDDS|USDFDA|USDCIROR)|DEPO|\.C\.FXCFES/
    // The codes that fit the pattern have to be let go when the view is left; others may still be
    // held elsewhere in the terminal.
    await expect
      .poll(() => Object.keys(subscriptions.held()).filter((key) => ownCodes.test(key)))
      .toEqual([])
    // The price changes while another view is in front, and on return the new one must show, not
    // the last value seen.
    await terminal.control('price', { code: 'EURUSD.ZIVE.RDNQ', price: '1.25' })
    await terminal.openView('10502')
    await expect.poll(bar).toMatch(/BID: 1\.2[45]/)
    // The two blanks come from the empty cell of USD against itself. The next cell is USD against
    // EUR, 1 / 1.25 = 0.80.
    await expect.poll(() => rowText(matrix, 1)).toMatch(/^USD {2}0\.(79|80)/)
  })

  it('spares the diagonal, and tells a failure from a pair without swaps', async () => {
    // Row 1, column 2 is USD against itself, so the bar must stay at EUR/USD.
    await click(matrix, 1, 2)
    expect(await bar()).toMatch(/^EUR\/USD/)
    await click(matrix, 3, 2)
    await expect.poll(() => text(`${root} .chart-title h2`)).toBe('100JPY/USD')
    await page.waitForSelector(`${swaps} ::-p-text(当前选择的JPYUSD货币对，不存在掉期报价。)`)
    await expect.poll(() => rowText(pairs, 1)).toMatch(/^100JPY SGD 0\./)

    await terminal.control('trouble', { path: BLOCKS, kind: 'fail' })
    await click(matrix, 1, 4)
    await page.waitForSelector(`${swaps} [data-load-state=failed]`)
    await terminal.control('trouble')
    await retry(swaps)
    await expect.poll(() => rowText(swaps, 1)).toMatch(/^USDJPY ON -\d/)
    await click(matrix, 2, 4)
    // Column 4 is JPY, and so is row 3, just below EUR. The arrow has to skip that diagonal cell
    // and lands on GBP.
    await page.keyboard.press('ArrowDown')
    await expect.poll(bar).toMatch(/^GBP\/JPY/)
  })

  it('switches the price, hides the chart, and opens a swap', async () => {
    await page.locator(`${root} .types ::-p-text(卖价)`).click()
    await expect
      .poll(async () => (await bar()).endsWith(await text(`${matrix} .grid-cell.active`)))
      .toBe(true)
    await page.locator(`${root} .shrink`).click()
    expect(await isShown(`${root} .kline-trend-chart`)).toBe(false)
    await expect.poll(() => rowText(swaps, 4)).toMatch(/^GBPJPY 1W -/)
    await click(swaps, 4, 2, 2)
    await page.waitForSelector(`${view('10100')} ::-p-text(英镑对日元 1W掉期)`, { visible: true })
  })
})

describe('the FX market', () => {
  const world = panel('10307', '国际外汇市场')
  const chartTitle = () => text(`${view('10307')} .chart-title h2`)
  const header = (nth: number) => `${world} [role=columnheader]:nth-child(${nth})`

  it('charts the first yuan pair, then the one picked abroad, and wraps', async () => {
    await terminal.openView('10307')
    await expect.poll(chartTitle).toMatch(/^美元对人民币/)
    await expect
      .poll(() => rowText(world, 2))
      .toMatch(/^2 USDJPY 美元对日元( \S+){4} 14:\d\d( \S+){3} 20261223$/)
    await terminal.picture('fx-market', page)
    await click(world, 1, 3)
    // From the first row the arrow goes round to the last, number 64.
    await page.keyboard.press('ArrowUp')
    await expect.poll(() => pickedRow(world)).toMatch(/^64 NZDMXN \S+ 1\d\./)
    await expect.poll(chartTitle).toBe('新西兰元对墨西哥比索 买价')
  })

  it('sorts codes in all tabs but the first, and compares its own list', async () => {
    await showTab(world, '欧元')
    await page.locator(header(2)).click()
    await expect.poll(() => rowText(world, 1)).toMatch(/^1 EURAUD \S+ \d/)
    expect([await text(header(1)), await pickedRow(world)]).toEqual(['恢复', ''])
    // 主要货币 keeps its own order with EURUSD in front, while 英镑 takes on the sort by code and begins
    // with GBPAUD until 恢复 in column 1 is pressed.
    await showTab(world, '主要货币')
    await expect.poll(() => rowText(world, 1)).toMatch(/^1 EURUSD/)
    await showTab(world, '英镑')
    await expect.poll(() => rowText(world, 1)).toMatch(/^1 GBPAUD/)
    await page.locator(header(1)).click()
    await expect.poll(() => rowText(world, 1)).toMatch(/^1 GBPUSD/)

    await click(world, 1, 3)
    await page.keyboard.down('Control')
    await page.keyboard.press('m')
    await page.keyboard.up('Control')
    // GBPUSD is the picked row, so finding 英镑对日元 shows that the list of the tab was handed over,
    // not just the pair.
    await page.waitForSelector(`${view('10105')} ::-p-text(英镑对日元)`, { visible: true })
  })
})

it('remembers its choices after a restart', async () => {
  await restart()
  // The texts are the choice fields of a view in order, joined by blanks. 10510 has two panels: 撮合
  // USDCNY belongs to the curve and JPYCNY to the other one.
  const chosen = {
    10507: 'EUR',
    10508: 'EUR FR007利率互换收盘曲线 中间价',
    10510: '撮合 USDCNY JPYCNY',
  }
  for (const [code, choices] of Object.entries(chosen)) {
    await terminal.openView(code)
    await expect.poll(() => text(`${view(code)} .choice-field .low`)).toBe(choices)
  }
  // With one line unticked the other's box is disabled, so a disabled box shows that the tick
  // taken away in 10508 was kept.
  expect(await page.$(`${panel('10508', '走势图')} input:disabled`)).not.toBeNull()
  await terminal.openView('10502')
  await expect.poll(() => text(`${view('10502')} .types label:has(:checked)`)).toBe('卖价')
})
