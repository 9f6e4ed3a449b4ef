/*
 * Drives three interest-rate views of a running terminal, 10313, 10321 and 10322, and checks them
 * by the text of the picked row, the chart titles and the log of requests. One page and one
 * simulated market, started at 14:30, serve the whole run. The tests therefore depend on their
 * order: a tab, a picked tenor or a dropdown choice left by one test is the starting point of a
 * later one. The last test restarts the terminal and looks for choices that the tests before it
 * have made. Expectations on the page are mostly polled, because data arrives after the click that
 * asked for it.
 */
import { describe, expect, it } from 'vitest'
import { page, restart, startOnMarket, subscriptions, terminal } from '../support/watchedStart'

startOnMarket({ clock: '14:30' })

const texts = (selector: string) =>
  page.$$eval(selector, (found) => found.map((each) => each.textContent!.trim()))
const column = (table: string, nth: number) => texts(`${table} .grid-cell:nth-child(${nth})`)
/**
 * Gives an empty string while no row is active, so a poll goes on until a row is picked and
 * filled.
 */
const pickedRow = async (table: string) =>
  (await texts(`${table} .grid-row.active .grid-cell`)).join(' ')
const pickRow = (table: string, nth: number) =>
  page.locator(`${table} .grid-row:nth-child(${nth})`).click()
const showTab = (part: string, name: string) =>
  page.locator(`${part} [role=tab][title="${name}"]`).click()
/**
 * White space is collapsed so that the patterns can count on single blanks between the parts of a
 * title.
 */
const titleOf = async (chart: string) =>
  (await texts(`${chart} .series-title > *`)).join(' ').replace(/\s+/g, ' ')
const isShown = (selector: string) => page.$eval(selector, (found) => found.checkVisibility())
const asked = async (path: string) => JSON.stringify(await terminal.control('log', { path }))

/** Ends the connection, and waits until the picked row shows a price that was set since. */
async function reconnect(table: string, code: string, price: string, shown: RegExp) {
  // The price is set after the drop, so it falls into the gap. The callers' patterns begin with
  // the tenor, so a pick that has jumped to another row fails here.
  await terminal.control('drop', { socket: 'quotes' })
  await terminal.control('price', { code, price })
  await expect.poll(() => pickedRow(table)).toMatch(shown)
}

describe('rate swaps', () => {
  const root = '[data-code="10313"]'
  const [board, curve, pane] = ['.board', '.swap-curve', '.series-pane'].map(
    (part) => `${root} ${part}`,
  ) as [string, string, string]

  it('says that its list has failed, and asks again', async () => {
    // Has to come before the view is opened, or the first load would succeed and there would be no
    // failure to show.
    await terminal.control('trouble', { path: '/quote/v1/block/sort', kind: 'fail' })
    await terminal.openView('10313')
    for (const part of [board, curve]) await page.waitForSelector(`${part} ::-p-text(未能加载)`)
    // Without a path the call lifts the trouble. It must do so before the retries are pressed,
    // since these would fail as well.
    await terminal.control('trouble')
    for (const part of [board, curve]) await page.locator(`${part} ::-p-text(重试)`).click()
    await expect.poll(() => titleOf(pane)).toMatch(/^FR007 1M 成交 最新利率:\d\.\d{4}/)
    await expect.poll(() => titleOf(curve)).toMatch(/^\d+Y 最新固定利率:\d/)
    await terminal.picture('rate-swaps-deals', page)
  })

  it('wraps from the first tenor to the last, and keeps a tenor through a lost connection', async () => {
    await pickRow(board, 1)
    // Up from the first row wraps to the last, which is 10Y.
    await page.keyboard.press('ArrowUp')
    await expect.poll(() => titleOf(pane)).toMatch(/^FR007 10Y/)
    await pickRow(board, 5)
    // The fifth row is 1Y, and 2.55 is set for its code; the pattern takes any price that begins
    // with 2.5. Row and chart title must both come to it.
    await reconnect(board, 'IRS7R1Y.T.MMCFES', '2.55', /^1Y 2\.5/)
    await expect.poll(() => titleOf(pane)).toMatch(/^FR007 1Y 成交 最新利率:2\.5/)
    await showTab(board, 'LPR_5Y')
    await expect.poll(() => titleOf(pane)).toMatch(/^LPR5Y 6M/)
  })

  // Each entry holds the tab, the picked row and the chart title. The dates follow from the clock:
  // at 14:30 on 23 December the fixing of 11:30 is today's, while the closing curve of 16:30 is
  // still that of the 22nd.
  it.each([
    ['利率互换最优报价', /^1M [\d.]+ \d+ \d\d:\d\d 2026-12-23 [\d.]+/, /^FR007 1M 报价 报买价:\d/],
    ['标准利率互换', /^SS011M_2701( [\d.:-]{4,}){13}$/, /^SS011M_2701\.S 结算利率:\S+ \S+% -?\d/],
    ['利率互换行情曲线', /^1M( [\d.]+){3} 14:\d\d 2026-12-23$/, /^FR007 1M 行情曲线 报买:\d/],
    ['利率互换定盘曲线', /^1M( [\d.]+){3} 11:30 2026-12-23$/, /^IRS7R1M\.FC 报买价:\d.*均值:\d/],
    ['利率互换收盘曲线', /^1M( [\d.]+){3} 16:30 2026-12-22$/, /^IRS7R1M\.C 报买价:\d/],
  ])('shows %s from its first curve', async (kind, row, title) => {
    await showTab(board, kind)
    await expect.poll(() => pickedRow(board)).toMatch(row)
    await expect.poll(() => titleOf(pane)).toMatch(title)
    // The swap curve is absent from the page for 标准利率互换, and present for the four other kinds.
    expect(!!(await page.$(curve))).toBe(kind !== '标准利率互换')
    await terminal.picture(`rate-swaps-${kind}`, page)
  })

  it("ends FR007's best quotes with its spreads", async () => {
    await showTab(board, '利率互换最优报价')
    await expect.poll(() => titleOf(pane)).toMatch(/^FR007 1M 报价/)
    await pickRow(board, 1)
    await page.keyboard.press('ArrowUp')
    // A spread may be negative, hence the optional minus. The wrap upwards from row 1 is used to
    // reach the end of the list.
    await expect.poll(() => pickedRow(board)).toMatch(/^2Y×5Y -?\d/)
  })
})

describe('rate curves', () => {
  const root = '[data-code="10321"]'
  const side = (title: string) => `${root} .curve-side:has([aria-label="利率互换${title}曲线"])`
  const [fixing, closing, spot] = [
    side('标准期限即期定盘'),
    side('标准期限即期收盘'),
    side('全期限即期收盘'),
  ]

  async function pickDay(day: string) {
    // The triple click selects the old date, so that typing replaces it instead of adding to it.
    await page.locator(`${spot} .date-picker input`).click({ count: 3 })
    await page.keyboard.type(day)
    await page.keyboard.press('Enter')
  }

  it('asks only for its first page, whose tenors are live', async () => {
    await terminal.openView('10321')
    await expect.poll(() => pickedRow(fixing)).toMatch(/^1M 1\.\d\d 11:30 2026-12-23$/)
    await expect.poll(() => pickedRow(closing)).toMatch(/^1M 1\.\d\d 16:30 2026-12-22$/)
    expect(await asked('/quote/v1/sort')).not.toContain('CASCD')
    // Row 5 is 1Y. It stays picked while the next test visits other pages, and the last test of
    // this group relies on it.
    await pickRow(closing, 5)
    await showTab(closing, '走势图')
    await expect
      .poll(() => texts(`${closing} .kline-trend-chart`))
      .toEqual([expect.stringMatching(/FR007 1Y.*0\.01\d\d/)])
    await terminal.picture('rate-curves-standard', page)
  })

  it("shows Friday's curve for a Sunday, whatever comes late for another day", async () => {
    await showTab(root, '利率互换全期限即期定盘（收盘）曲线')
    await expect.poll(() => pickedRow(spot)).toMatch(/^2026-12-22 2027-\S+ 1\.\d{4} 0\.99\d{4}$/)
    // Codes of the standard page contain SPOT, such as IRS7RSPOT1Y.C.MMCFES, so this waits until
    // they have been given back.
    await expect.poll(() => Object.keys(subscriptions.held()).join()).not.toContain('SPOT')
    // Holds back one answer for this path until the release further down.
    const late = { path: '/quote/v1/tick_range', kind: 'held', times: '1' }
    await terminal.control('trouble', late)
    await pickDay('2026-12-01')
    // The request must have reached the server before the next day is picked; otherwise the later
    // request could be the one that is held.
    await expect.poll(() => asked(late.path)).toContain('202612010000')
    // While the answer is out, the rows of the previous day and its computed value must be gone.
    expect([await column(spot, 1), await texts(`${spot} output`)]).toEqual([[], ['']])
    // 20 December 2026 is a Sunday, so the curve shown is that of Friday the 18th.
    await pickDay('2026-12-20')
    await expect.poll(() => pickedRow(spot)).toMatch(/^2026-12-18/)
    await expect.poll(async () => (await texts(`${spot} output`))[0]).toMatch(/^\d\.\d{4}$/)
    await terminal.picture('rate-curves-spot', page)
    await showTab(root, '利率互换基准指标远期定盘（收盘）曲线')
    await expect
      .poll(() => pickedRow(side('基准指标远期定盘')))
      .toMatch(/^2026-12-23 \S+ 1\.\d{4}$/)
    await terminal.control('release')
    // The answer for this tab comes behind the one that was held.
    await showTab(side('基准指标远期定盘'), 'LPR1Y')
    await expect
      .poll(() => pickedRow(side('基准指标远期定盘')))
      .toMatch(/^2026-12-23 \S+ [23]\.\d{4}$/)
    // By now the answer for 1 December has been let go and a later one has come in, yet the table
    // still has to stand at the 18th.
    expect(await pickedRow(spot)).toMatch(/^2026-12-18/)
  })

  it('keeps its tenor behind another page and through a lost connection', async () => {
    await showTab(root, '利率互换标准期限即期定盘（收盘）曲线')
    await reconnect(closing, 'IRS7RSPOT1Y.C.MMCFES', '0.025', /^1Y \d/)
  })
})

describe('benchmark rates', () => {
  const root = '[data-code="10322"]'
  const banks = `${root} [aria-label="央行基准利率"]`
  const lending = `${root} [aria-label="银行间拆借利率"]`

  async function choose(table: string, name: string) {
    await page.locator(`${table} .choice-field .low`).click()
    await page.locator(`${table} .choice-field li [title="${name}"]`).click()
  }

  it('shows a rate of 0, and hides the chart of an empty family', async () => {
    await terminal.openView('10322')
    await expect.poll(() => pickedRow(banks)).toMatch(/^中国7天逆回购利率 1\.\d000 /)
    await expect.poll(() => titleOf(`${root} .tenor-chart`)).toMatch(/^拆借利率 12M \d\.\d{4}/)
    await terminal.picture('benchmark-rates', page)
    await choose(banks, '欧洲')
    // Waits for the new region's third row, because a click made earlier would pick from the old
    // list.
    await expect.poll(async () => (await column(banks, 1))[2]).toBe('瑞士政策利率')
    await pickRow(banks, 3)
    // A rate of zero is a value and is written as 0.0000, not as a gap.
    await expect.poll(() => pickedRow(banks)).toBe('瑞士政策利率 0.0000 0.0000 2026-12-23')
    await choose(lending, '美元LIBOR')
    await page.waitForSelector(`${lending} ::-p-text(暂无数据)`)
    // The chart stays in the document and is merely hidden; were it removed, the lookup would
    // throw instead of giving false.
    expect(await isShown(`${root} .tenor-chart > *`)).toBe(false)
    await terminal.picture('benchmark-rates-zero', page)
  })

  it('keeps its tenor through a lost connection, and fills again after a reset', async () => {
    await choose(lending, '欧元EURIBOR')
    await expect.poll(() => column(lending, 1)).toEqual(['1W', '1M', '3M', '6M', '12M'])
    await pickRow(lending, 3)
    // The market is reset before the connection is dropped, so the table has to recover from both,
    // with 3M still picked.
    await terminal.control('reset', { markets: 'GLMM' })
    await reconnect(lending, 'EURIBOR3M.GLMM', '3.5', /^3M \d/)
  })
})

it('remembers lines and dropdowns after a restart, and locks a refused side alone', async () => {
  const swaps = '[data-code="10313"]'
  await terminal.openView('10313')
  await showTab(swaps, '利率互换成交行情')
  await expect.poll(() => titleOf(`${swaps} .series-pane`)).toMatch(/^FR007 1M 成交/)
  for (const chart of ['.swap-curve', '.series-pane']) {
    await page.locator(`${swaps} ${chart} .check:first-child`).click()
    // Once the first line is unticked, the box of the last one is disabled, so one line remains
    // drawn. Waiting for that also shows that the click has taken effect before the restart.
    await page.waitForSelector(`${swaps} ${chart} .check:last-child input:disabled`)
  }
  await restart()

  await terminal.openView('10313')
  // An unticked line keeps its name but loses its value: the first name stands without a colon,
  // the second has one.
  await expect
    .poll(() => titleOf(`${swaps} .swap-curve`))
    .toMatch(/最新固定利率 ?加权平均固定利率:/)
  await expect.poll(() => titleOf(`${swaps} .series-pane`)).toMatch(/最新利率 ?加权平均利率:\d/)
  await terminal.openView('10322')
  await expect
    .poll(() => texts('[data-code="10322"] .choice-field'))
    .toEqual(['欧洲', '欧元EURIBOR'])

  const curves = '[data-code="10321"]'
  // The right is withdrawn before the view opens, so that the closing side is refused at its first
  // load.
  await terminal.control('rights', { market: 'XBMM.SIRS.C' })
  await terminal.openView('10321')
  await page.waitForSelector(`${curves} [aria-label$="收盘曲线"] .no-auth`)
  await expect.poll(() => pickedRow(curves)).toMatch(/^1M 1\.\d\d 11:30/)
  const charts = await page.$$eval(`${curves} .side-chart`, (all) =>
    all.map((chart) => chart.checkVisibility()),
  )
  // The chart of the fixing side is visible, that of the refused closing side is not.
  expect(charts).toEqual([true, false])
  await terminal.picture('rate-curves-refused', page)
})
