/*
 * Walks through the bond views 10212, 10213, 10311 and 10314 in one shared page and checks their
 * texts, canvases, subscriptions and logged queries. The tests run in order on that page: a later
 * one starts from the cell, tab or curve that an earlier one picked, so alone it would meet a
 * different state. Faults, prices and the clock are set through terminal.control, and expect.poll
 * then waits until the page has caught up. Checks without a poll stand where the text must already
 * be right.
 */
import { afterEach, describe, expect, it } from 'vitest'
import { inDialog } from '../support/hands'
import { page, restart, startOnMarket, subscriptions, terminal } from '../support/watchedStart'

startOnMarket({ clock: '14:30' })
// Called with nothing but its name, this lifts the fault that a test has set. Without it a test
// that breaks off halfway would leave its fault to the tests after it, which use the same
// terminal.
afterEach(() => terminal.control('trouble'))

const QUERIES = '/report/query'

/**
 * Line breaks and runs of white space become one blank, so the patterns below can count on single
 * blanks. A selector without a match gives an empty array and throws nothing, which lets a poll
 * begin before the view is there.
 */
const texts = (selector: string) =>
  page.$$eval(selector, (found) =>
    found.map((each) => (each as HTMLElement).innerText.replace(/\s+/g, ' ').trim()),
  )
const textOf = async (selector: string) => (await texts(selector)).join(' ')
const rowOf = (table: string, nth = 1) => textOf(`${table} .grid-row:nth-child(${nth}) .grid-cell`)
const click = (selector: string) => page.locator(selector).click()
const showTab = (root: string, name: string) => click(`${root} [role=tab][title="${name}"]`)
const panelOf = (root: string) => (name: string) => `${root} section[aria-label="${name}"]`
const pictureOf = (selector: string) =>
  page.$eval(`${selector} canvas`, (canvas) => canvas.toDataURL())
const held = () => Object.keys(subscriptions.held()).join()
const queries = async () => JSON.stringify(await terminal.control('log', { path: QUERIES }))

describe('credit benchmarks', () => {
  const root = '[data-code="10212"]'
  const panel = panelOf(root)
  // Both numbers begin at 1, and nth-of-type counts the td elements alone. Rows go by rating and
  // columns by term: cell(1, 1) is AAA at 6M, cell(2, 3) is AA+ at 2Y and cell(3, 5) is AA at 5Y.
  const cell = (row: number, term: number) =>
    `${root} tbody tr:nth-child(${row}) td:nth-of-type(${term})`
  const history = () => textOf(`${panel('历史走势')} header`)
  const liveSample = () => expect.poll(() => rowOf(panel('样本券'))).toMatch(/万/)

  it('begins with AAA at six months', async () => {
    await terminal.openView('10212')
    await expect
      .poll(() => textOf(`${root} td[aria-selected=true]`))
      .toMatch(/^\d\.\d{4} -?\d+\.\d\d \/ -?\d+\.\d\d$/)
    await expect.poll(history).toMatch(/^历史走势 6M AAA 全部信用债 \d\.\d{4}$/)
    await liveSample()
    await terminal.picture('bond-benchmarks-credit', page)
  })

  it('follows a price in the cell, the sample row and the term structure', async () => {
    const number = (await rowOf(panel('样本券'))).split(' ')[1]
    const shown = async () => Number((await textOf(cell(1, 1))).split(' ')[0])
    const [before, curve] = [await shown(), await pictureOf(panel('期限结构'))]
    // The second part of the sample row is the bond's number, and the code to be priced is built
    // from it. A lower price means a higher yield, so 97 has to lift the cell by more than one
    // point.
    await terminal.control('price', { code: `CN${number}.T.BONDCFES`, price: '97' })
    await expect.poll(shown).toBeGreaterThan(before + 1)
    // The blank before and the dot after keep the match to a whole number: a yield of 3.4512 gives
    // " 3.", which a 13.45 in the row would not satisfy.
    const whole = ` ${Math.floor(await shown())}.`
    await expect.poll(() => rowOf(panel('样本券'))).toContain(whole)
    await expect.poll(async () => (await pictureOf(panel('期限结构'))) !== curve).toBe(true)
  })

  it('shows the last of three quick choices everywhere, though the others answer later', async () => {
    await terminal.control('trouble', { path: QUERIES, kind: 'held' })
    await click(cell(1, 2))
    await click(cell(2, 3))
    // Read at once, while both answers are held: the old sample and the old rate must be gone as
    // soon as the heading names the new choice.
    expect([await rowOf(panel('样本券')), await history()]).toEqual([
      '',
      '历史走势 2Y AA+ 全部信用债 --',
    ])
    // The 2Y query has to be in the log before the fault is lifted, or it could be answered
    // straight away and would no longer come late. [^}]* keeps the match from running past a
    // closing brace.
    await expect.poll(queries).toMatch(/HistoricalTrend[^}]*"2Y"/)
    await terminal.control('trouble')
    await click(cell(3, 5))
    await liveSample()
    // The answers held since the first two choices arrive now, when AA at 5Y is already on screen,
    // and must not overwrite it.
    await terminal.control('release')
    // This answer comes behind those that were held.
    await page.evaluate(() => zuf.api.fin.news.basicPanelInBody({ ApiName: 'None' }))
    expect(await rowOf(panel('样本券'))).toMatch(/^[45]\.\d\dY .* AA\/AA$/)
    await expect.poll(history).toMatch(/^历史走势 5Y AA 全部信用债 \d\.\d{4}$/)
    expect(await textOf(`${panel('期限结构')} header`)).toBe('期限结构 AA 全部信用债')
  })

  it('says that another class has failed, and then shows the same cell of it', async () => {
    await terminal.control('trouble', { path: QUERIES, kind: 'fail' })
    await showTab(root, '城投债')
    const failed = [panel('信用债基准'), panel('样本券')]
    for (const part of failed) await page.waitForSelector(`${part} ::-p-text(未能加载)`)
    expect([await textOf(cell(3, 5)), await history()]).toEqual(['--', '历史走势 5Y AA 城投债 --'])
    await terminal.control('trouble')
    for (const part of failed) await click(`${part} ::-p-text(重试)`)
    await expect.poll(history).toMatch(/^历史走势 5Y AA 城投债 \d\.\d{4}$/)
  })

  it('lets the samples go for the new issues', async () => {
    // The quote must be seen among the held ones first; otherwise the check for its absence below
    // could pass before it was asked for.
    await expect.poll(held).toContain('.Q.BONDCFES')
    await showTab(root, '新发债券')
    await expect
      .poll(() => rowOf(panel('新发债券')))
      .toMatch(/^20\S+ \S+ \d+ 5\.000 AA\/\S+ \d\.\d{4} \S+$/)
    await expect.poll(held).not.toContain('.Q.BONDCFES')
    await terminal.picture('bond-benchmarks-new', page)
  })
})

describe('rate benchmarks', () => {
  const root = '[data-code="10213"]'
  const panel = panelOf(root)

  it('has one selected row among its three tables', async () => {
    await terminal.openView('10213')
    await expect
      .poll(() => textOf(`${panel('历史走势')} header`))
      .toMatch(/^历史走势 3M 国债 \d\.\d{4}$/)
    await click(`${panel('国开债')} .grid-row:nth-child(12)`)
    await expect
      .poll(() => textOf(`${panel('日内走势')} header`))
      .toMatch(/^日内走势 10Y 国开债 \d\.\d{4}$/)
    // The selector spans the class tables together, and toEqual wants an array of one: the row
    // picked in 国开债 must have taken the mark from 国债.
    await expect
      .poll(() => texts(`${root} .classes .grid-row.active`))
      .toEqual([expect.stringMatching(/^10Y \d\.\d{4} -?\d+\.\d\d \d\d:\d\d$/)])
    await expect.poll(() => rowOf(panel('样本券'))).toMatch(/国开.*万$/)
    expect(await textOf(`${panel('期限结构')} header`)).toBe('期限结构 国开债')
    await terminal.picture('bond-benchmarks-rates', page)
  })

  it('asks for older months, page after page, as the history is zoomed out', async () => {
    await page.hover(`${panel('历史走势')} canvas`)
    await expect
      .poll(async () => {
        // Each round of the poll zooms out one step further, until the log shows the page from
        // 2026-08-23 to 2026-10-23 and, after it, one that begins on 2026-06-24.
        await page.mouse.wheel({ deltaY: 120 })
        return queries()
      })
      .toMatch(/"BeginDate":"2026-08-23","EndDate":"2026-10-23".*"BeginDate":"2026-06-24"/)
    await terminal.picture('bond-benchmarks-older', page)
  })
})

describe('bond indices', () => {
  const root = '[data-code="10311"]'

  it('lists prices by period over two charts, while the benchmarks rest', async () => {
    await terminal.openView('10311')
    await expect.poll(() => rowOf(root)).toMatch(/^国债净价指数( -?[\d.]+){8} 14:\d\d 2026-12-23$/)
    await expect.poll(held).not.toMatch(/\.[TQ]\.BONDCFES/)
    await terminal.picture('bond-indices-prices', page)
    await showTab(root, '周指数')
    await expect.poll(() => rowOf(root)).toMatch(/^国债净价周指数/)
    await showTab(root, '全价指数')
    await expect
      .poll(() => texts(`${root} .chart-title`))
      .toEqual([
        expect.stringMatching(/^国债全价指数 \d+\.\d{4}/),
        expect.stringMatching(/^日线 国债全价指数 \d+\.\d{4}/),
      ])
  })

  it('charts the other kinds as lines', async () => {
    const title = () => textOf(`${root} .series-title`)
    await showTab(root, 'CDS指数')
    await expect.poll(title).toMatch(/^高等级CDS指数1Y \d+\.\d{4} -?[\d.]+% -?\d+\.\d{4}$/)
    await terminal.picture('bond-indices-cds', page)
    await showTab(root, '利率债指数')
    await expect.poll(() => rowOf(root)).toMatch(/^国债指数( -?\d+\.\d{4}){11} 2026-12-23$/)
    await expect.poll(title).toMatch(/^国债指数 总收益:[\d.]+ 全价:[\d.]+ 净价:[\d.]+$/)
    await terminal.picture('bond-indices-other', page)
    // This unticks the line: its name stays in the title but loses its value. The restart test of
    // the yield curves looks for the same choice again.
    await click(`${root} label::-p-text(全价)`)
    await expect.poll(title).toMatch(/ 全价 净价:/)
  })

  it('opens an index of prices on its page', async () => {
    await showTab(root, '净价指数')
    await expect.poll(() => rowOf(root, 2)).toMatch(/^中期国债净价指数/)
    await page.locator(`${root} .grid-row:nth-child(2)`).click({ count: 2 })
    await page.waitForSelector('[data-code="10100"] ::-p-text(中期国债净价指数)', { visible: true })
  })
})

describe('yield curves', () => {
  const root = '[data-code="10314"]'
  const half = `${root} .curve-half:has([aria-label="实时收益率曲线"])`
  const checked = () => texts(`${half} label:has(input:checked)`)
  const allOf = (name: string) => ['买价', '卖价', '均值'].map((side) => name + side)

  async function chooseCurve(name: string) {
    await click(`${half} .face`)
    await click(`${half} li button[title="${name}"]`)
  }

  it('takes two overlays, and refuses a third', async () => {
    await terminal.openView('10314')
    await expect.poll(() => rowOf(half)).toMatch(/^1M( \d\.\d{4}){3} 14:\d\d 2026-12-23$/)
    await click(`${half} button::-p-text(叠加)`)
    const picker = inDialog(page, '品种叠加')
    // The third press is the one to be refused: the count stays at 2/2, and nine entries carry the
    // hint that two is the limit.
    for (const name of ['地方政府债', '同业存单', '政府支持机构债']) await picker.press(name)
    await picker.seen('已叠加品种：2/2')
    expect(await page.$$(`${picker.dialog} [title="最多叠加2个品种"]`)).toHaveLength(9)
    await terminal.picture('bond-curves-picker', page)
    await page.keyboard.press('Escape')
    await picker.gone()
    expect(await checked()).toEqual(['国债', '地方政府债', '同业存单(AAA)'].flatMap(allOf))
    await expect.poll(held).toContain('MUN30Y.RC')
    await terminal.picture('bond-curves', page)
  })

  it('hands the ticks of its main curve on to the next one', async () => {
    for (const side of ['买价', '卖价']) await click(`${half} label::-p-text(国债${side})`)
    // 地方政府债 was an overlay until now. As the main curve it leaves the overlays and takes over the
    // ticks of 国债, of which the two clicks above left just the mean; that makes 1 + 3 ticked
    // lines.
    await chooseCurve('地方政府债')
    await expect.poll(checked).toEqual(['地方政府债均值', ...allOf('同业存单(AAA)')])
    expect(await texts(`${half} label:has(input:disabled)`)).toEqual(['地方政府债均值'])
    await showTab(half, '走势图')
    await click(`${half} label::-p-text(买入)`)
    await expect
      .poll(() => textOf(`${half} .series-title`))
      .toMatch(/^地方政府债 1Y 买入 卖出:[\d.]+ 均值:/)
    await terminal.picture('bond-curves-history', page)
  })

  it('finds the choices of curves and indices again after a restart', async () => {
    await restart()
    await terminal.openView('10314')
    await expect.poll(checked).toEqual(['地方政府债均值', ...allOf('同业存单(AAA)')])
    await showTab(half, '走势图')
    await expect.poll(() => textOf(`${half} .series-title`)).toMatch(/买入 卖出:/)
    await terminal.openView('10311')
    await showTab('[data-code="10311"]', '综合指数')
    await expect.poll(() => textOf('[data-code="10311"] .series-title')).toMatch(/ 全价 净价:\d/)
  })
})

it('goes on to the next day with samples and history', async () => {
  const panel = panelOf('[data-code="10213"]')
  // parseInt reads the number at the head of the row and stops at the first other character. An
  // empty row gives NaN, which isn't greater than 0, so the poll below goes on waiting.
  const daysLeft = async () => parseInt(await rowOf(panel('样本券')))
  const close = async () => (await textOf(`${panel('历史走势')} output`)).match(/[\d.]+/)?.[0]
  await terminal.openView('10213')
  await expect.poll(close).toBeDefined()
  await expect.poll(daysLeft).toBeGreaterThan(0)
  const [left, yesterday] = [await daysLeft(), await close()]
  await terminal.control('clock', { time: '20261224085500', speed: '0' })
  await terminal.control('reset', { markets: 'BONDCFES' })
  await expect.poll(daysLeft).toBe(left - 1)
  // Before the first deal a benchmark stands at its last close, where its history ends.
  await expect
    .poll(async () => (await rowOf(panel('国债'))) === `3M ${await close()} 0.00 --`)
    .toBe(true)
  expect(await close()).not.toBe(yesterday)
})
