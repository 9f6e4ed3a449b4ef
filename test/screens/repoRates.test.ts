/*
 * Checks the repo view 19901, where a live table, a matrix and a chart pane show the same rates
 * and must agree. Prices, time and failures are set through the terminal's control calls, and
 * results are read from cell texts, the chart title and the pixels of the canvas. The tests run in
 * order on one page and build on each other: the price of 2.6 set in one decides the sorting in
 * the next, and the stopped clock of the tick test is started again by the history test.
 */
import { expect, it } from 'vitest'
import { drawn } from '../support/hands'
import { page, restart, startOnMarket, subscriptions, terminal } from '../support/watchedStart'

/** The live table, the matrix and the series pane, on the view that has all three. */
const VIEW = '19901'
const root = `[data-code="${VIEW}"]`
const table = `${root} [aria-label="质押式回购"]`
const matrix = `${root} [aria-label="最新/加权利率"]`
const pane = `${root} .series-pane`
const KEY = 'R007.MMCFES'

startOnMarket({ clock: '10:30' })

const texts = (selector: string) =>
  page.$$eval(selector, (found) => found.map((each) => each.textContent!.trim()))
const column = (nth: number) => texts(`${table} .grid-cell:nth-child(${nth})`)
const title = async () => (await texts(`${pane} .series-title :is(.title, .check)`)).join(' ')
const showTab = (name: string) => page.locator(`${pane} [role=tab][title="${name}"]`).click()
const selectRow = (nth: number) => page.locator(`${table} .grid-row:nth-child(${nth})`).click()
/**
 * Lists which of the two heavy modules the page has fetched so far. Names that do not match give
 * an empty list, which flatMap drops.
 */
const heavyModules = () =>
  page.evaluate(() =>
    performance
      .getEntriesByType('resource')
      .flatMap(({ name }) => /(lineModules|exceljs)[^/]*\.js$/.exec(name)?.[1] ?? []),
  )

it('opens full, and only then loads what draws its curve', async () => {
  // Must run before the view is opened, since the list of fetched resources only grows.
  expect(await heavyModules()).toEqual([])
  await terminal.openView(VIEW)
  await expect.poll(() => column(2)).toEqual(['R001', 'R007', 'R014', 'R021', 'R1M'])
  await expect.poll(async () => (await texts(`${root} .grid-cell`)).join()).not.toContain('--')
  await expect.poll(() => texts(`${table} .common-date`)).toEqual(['交易日期:2026-12-23'])
  await expect.poll(title).toMatch(/1M 最新利率:\d\.\d{4} 加权利率:\d\.\d{4}/)
  await page.waitForSelector(`${pane} canvas`)
  // Compared as sets, because a name may occur in several files. The spreadsheet module must still
  // be unloaded.
  expect(new Set(await heavyModules())).toEqual(new Set(['lineModules']))
  await terminal.picture('repo-rates-curve', page)
})

it('moves the cells of table and matrix together with the curve, whose tenors the arrow keys walk', async () => {
  await page.focus(`${pane} .chart-area`)
  // The pane opens on 1M. Three steps left lead from R1M over R021 and R014 to R007, whose tenor
  // the title calls 7D.
  for (let step = 0; step < 3; step++) await page.keyboard.press('ArrowLeft')
  const before = (await column(4))[1]
  await terminal.control('price', { code: KEY, price: '2.6' })
  // Table, matrix and title are read one after another, so a price that arrives in between gives a
  // mixed set; that round counts as false and is tried again.
  await expect
    .poll(async () => {
      const rate = (await column(4))[1]!
      const [cell] = await texts(`${matrix} .grid-row:nth-child(2) .grid-cell:nth-child(2)`)
      const isOnCurve = (await title()).includes(`7D 最新利率:${rate}`)
      return Number(rate) > Number(before) + 0.3 && cell!.startsWith(rate) && isOnCurve
    })
    .toBe(true)
})

it("sorts on the server, with the highlight on its security, and returns to the server's order", async () => {
  await selectRow(2)
  await page.locator(`${table} [role=columnheader]:nth-child(4)`).click()
  // R007 comes first because the test before has raised its rate to 2.6. The highlight has to move
  // with it from row 2 to row 1.
  await expect.poll(async () => (await column(2))[0]).toBe('R007')
  expect(await texts(`${table} .grid-row.active .grid-cell:nth-child(2)`)).toEqual(['R007'])
  await page.locator(`${table} ::-p-text(恢复)`).click()
  await expect.poll(async () => (await column(2))[0]).toBe('R001')
})

it('gives its codes back behind another tab, which a double-click opens', async () => {
  // The other rates are in the quote page's list, too.
  const heldRates = () => Object.keys(subscriptions.held()).filter((key) => key.startsWith('DR0'))
  expect(heldRates()).toHaveLength(3)
  await page.locator(`${table} .grid-row:nth-child(2)`).click({ count: 2 })
  await page.waitForSelector('[data-code="10100"] ::-p-text(7天质押式回购)', { visible: true })
  await expect.poll(heldRates).toEqual([])
  // The tests below expect this view in front again.
  await terminal.openView(VIEW)
})

/**
 * The canvas as a string, so that two drawings can be compared exactly. Gives an empty string
 * while there is no canvas.
 */
const drawing = () => page.$eval(`${pane} canvas`, (canvas) => canvas.toDataURL()).catch(() => '')

it('fills the hole that a lost connection leaves in the ticks, with none of them twice', async () => {
  await showTab('Tick图')
  await expect.poll(title).toMatch(/^7天质押式回购 最新利率:\d/)
  // The chart hears only of the last tick of this half hour.
  await terminal.control('clock', { time: '20261223110000', speed: '0' })
  await expect.poll(async () => (await column(9))[1]).toBe('10:59:59')
  // The expected text is built once, before polling starts. That works because the clock stands
  // still, so the table's values do not move on.
  await expect
    .poll(title)
    .toContain(`最新利率:${(await column(4))[1]} 加权利率:${(await column(5))[1]}`)
  const holed = await drawing()
  await terminal.control('drop', { socket: 'quotes' })
  // An empty canvas also differs from the old drawing, so this alone does not show that the ticks
  // are complete.
  await expect.poll(async () => (await drawing()) === holed).toBe(false)
  // The chart may stand empty before it is whole.
  await page.waitForNetworkIdle({ idleTime: 300 })
  await drawn(page)
  const mended = await drawing()
  await terminal.picture('repo-rates-ticks', page)

  await showTab('走势图')
  await showTab('Tick图')
  // Leaving the tab and coming back must give the same drawing to the pixel; a leftover hole or a
  // doubled tick in the mended one would be a difference.
  await expect.poll(async () => (await drawing()) === mended).toBe(true)
})

/** Grid and labels are grey. */
const coloredPixels = () =>
  page.$eval(`${pane} canvas`, (canvas) => {
    const { data } = canvas.getContext('2d')!.getImageData(0, 0, canvas.width, canvas.height)
    // The data runs red, green, blue, alpha, so every fourth value is a red and the one two places
    // on is its blue. A grey of 120, 120, 120 differs by 0 and is left out; 230, 60, 60 differs by
    // 170 and counts.
    return data.filter((red, i) => i % 4 === 0 && Math.abs(red - data[i + 2]!) > 100).length
  })

it('says that the history has failed, tries again, and keeps its last day at the price of the table', async () => {
  await terminal.control('trouble', { path: '/quote/v1/kline', kind: 'fail' })
  await showTab('走势图')
  await page.waitForSelector(`${pane} ::-p-text(数据加载失败)`)
  // No button is pressed after this: the chart has to load by itself.
  await terminal.control('trouble')
  await terminal.control('price', { code: KEY, price: '2.2' })
  // The tick test left the clock at speed 0; it has to run again for the new price to reach the
  // table.
  await terminal.control('clock', { speed: '5' })
  await expect
    .poll(async () => {
      const rate = (await column(4))[1]!
      // The bound of 2.4 lies between the old price of 2.6 and the new one of 2.2, so the old rate
      // cannot pass.
      return Number(rate) < 2.4 && (await title()).includes(`最新利率:${rate}`)
    })
    .toBe(true)
  await terminal.picture('repo-rates-history', page)
  expect(await coloredPixels()).toBeGreaterThan(1000)
})

it('asks for older days when the user goes back to the oldest one, and for weeks from its menu', async () => {
  const asked = async () =>
    JSON.stringify(await terminal.control('log', { path: '/quote/v1/kline' }))
  await page.focus(`${pane} canvas`)
  await expect
    .poll(async () => {
      // One more step back per round, until a request that carries a date is logged.
      await page.keyboard.press('ArrowDown')
      return asked()
    })
    .toContain('"date"')
  await page.click(`${pane} canvas`, { button: 'right' })
  await page.locator('.menu ::-p-text(周线)').click()
  // The period may be logged as a number or as a string.
  await expect.poll(asked).toMatch(/"candle_period":"?7/)
  await expect.poll(title).toMatch(/最新利率:\d/)
})

it('leaves an unticked line off after a restart, in its own view alone', async () => {
  await page.locator(`${pane} .check:first-child`).click()
  await page.waitForSelector(`${pane} .check:last-child input:disabled`)
  await restart()
  await terminal.openView(VIEW)
  // The pane opens on another tab than the one where the line was unticked, and there both lines
  // still have values.
  await expect.poll(title).toMatch(/最新利率:\S+ 加权利率:\d/)
  await showTab('走势图')
  await expect.poll(title).toMatch(/最新利率 加权利率:\d/)
})
