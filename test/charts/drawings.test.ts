/*
 * Drives a running terminal through its own page and checks the drawings and the range statistics
 * of the quote charts with real mouse and key input. The tests share one page: each opens a
 * security by publishing to the platform, then acts at pixel positions counted from the chart's
 * corner. The canvas has no elements to query, so the mouse cursor's shape is the evidence that a
 * drawing is there. Uncaught page errors gather in one list over the whole run, restart included,
 * and are judged after the last stop.
 */
import type { Page } from 'puppeteer-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { drawingTools } from '@/chart_engine/drawings/tools'
import { TOOL_LIST } from '@/components/quotes/charts/drawings/palette'
import { changeChineseUnit } from '@/dictionaries/format/numbers'
import { startTerminal, type Terminal } from '../support/terminal'

let terminal: Terminal
let page: Page
const failures: string[] = []

const chart = '.quote-page .chart-wrap'
/**
 * These go out as currentType. The 6 of the days is also the candle_period asked of the server and
 * the tail of the storage key 600000.XSHG6.
 */
const [DAYS, WEEKS, MINUTES] = [6, 7, -1]
const SIZE = { width: 1648, height: 1200 }

/**
 * Replaces both shared variables, so a restart needs the error listener and the viewport set
 * again. Passing an earlier terminal's home lets the new run find what that one stored. The wait
 * for products matters because open looks securities up in that list and takes for granted that
 * they are found.
 */
async function start(home?: string) {
  terminal = await startTerminal({ home })
  page = await terminal.signIn()
  page.on('pageerror', (error) => failures.push(String(error)))
  await page.setViewport(SIZE)
  await page.waitForFunction(() => zuf.api.fin.cache.getProductList(['XSHG']).length)
}
beforeAll(() => start())
afterAll(async () => {
  await terminal.stop()
  expect(failures).toEqual([])
})

/**
 * Finds codes of XSHG alone. It returns once the title bears the security's name and some canvas
 * can be seen; a canvas with opacity 0 does not count yet.
 */
async function open(code: string, currentType: number) {
  const name = await page.evaluate(
    async (wanted, period) => {
      const list = zuf.api.fin.cache.getProductList(['XSHG'])
      const currentStock = list.find(({ prod_code }) => prod_code === wanted)!
      const params = { currentStock, currentType: period }
      await zuf.api.platform.publish('vyr/main/tab/create', { code: '10100', params })
      return currentStock.prod_name
    },
    code,
    currentType,
  )
  await page.waitForSelector(`.quote-page .stock-title ::-p-text(${name})`)
  await page.waitForFunction(
    (root) =>
      [...document.querySelectorAll(`${root} canvas`)].some((canvas) =>
        canvas.checkVisibility({ opacityProperty: true }),
      ),
    {},
    chart,
  )
}

/** CSS pixels from the chart's corner. */
type At = readonly [x: number, y: number]
/**
 * The corner is measured at each call, so a point stays right after the layout has shifted.
 */
async function moveTo([x, y]: At) {
  const corner = (await (await page.$(chart))!.boundingBox())!
  await page.mouse.move(corner.x + x, corner.y + y)
}
async function clickAt(at: At, button: 'left' | 'right' = 'left') {
  await moveTo(at)
  await page.mouse.down({ button })
  await page.mouse.up({ button })
}
async function drag(from: At, to: At) {
  await moveTo(from)
  await page.mouse.down()
  await moveTo(to)
  await page.mouse.up()
}
/**
 * The whole caption must match, so 统计 does not hit a button that reads 区间统计. The space after the
 * menu class asks for a further class behind it in the attribute.
 */
const press = (text: string) =>
  page
    .locator(
      `::-p-xpath(//*[self::button or contains(@class,"context-menu-item ")][normalize-space()="${text}"])`,
    )
    .click()

/**
 * Looks inside the question's dialog only, as other dialogs have buttons with the same captions.
 */
const answer = (text: string) =>
  page.locator(`[aria-label="提示"] ::-p-xpath(.//button[normalize-space()="${text}"])`).click()

const palette = '[aria-label="画线工具"]'
/**
 * Opens the palette only if it is absent, clicks the points in order, then waits until no tool is
 * pressed any more, which tells that the drawing is complete. Without points it just presses the
 * entry, as for 全部删除.
 */
async function draw(title: string, ...points: At[]) {
  if (!(await page.$(palette))) await press('画线')
  await page.locator(`${palette} [aria-label="${title}"]`).click()
  for (const point of points) await clickAt(point)
  await page.waitForSelector(`${palette} [aria-pressed=true]`, { hidden: true })
}

/** The shape of the pointer tells what lies under it: "pointer" a handle, "move" the rest of a drawing. */
async function shapeAt(at: At) {
  // Coming from one pixel below makes the second step a real movement even if the pointer already
  // rests at the point.
  await moveTo([at[0], at[1] + 1])
  await moveTo(at)
  return page.$$eval(
    `${chart} canvas`,
    (all) => all.find((canvas) => canvas.checkVisibility())!.style.cursor,
  )
}

/** Shows some eight years, always at one zoom level. A step out is refused while older bars are on their way. */
async function showYears() {
  // More steps in than out bring each round to the same level, whatever the round before reached.
  // Years such as 2018 at 200 and 2024 at 1070 differ by 6 and end the polling.
  await showDataWindow()
  const yearAt = async (x: number) => Number((await dateAt(x)).slice(0, 4))
  await expect
    .poll(async () => {
      await page.mouse.move(0, 0)
      for (let i = 0; i < 17; i++) await page.keyboard.press('ArrowUp')
      for (let i = 0; i < 16; i++) await page.keyboard.press('ArrowDown')
      return (await yearAt(1070)) - (await yearAt(200))
    })
    .toBeGreaterThanOrEqual(6)
}
/**
 * Needs the data window open. The timeout inside the animation frame lets that frame finish before
 * the label is read; without a label the answer is an empty string.
 */
async function dateAt(x: number) {
  await shapeAt([x, 360])
  await page.evaluate(() => new Promise((drawn) => requestAnimationFrame(() => setTimeout(drawn))))
  return page.$eval(chart, (root) => root.querySelector('dl dt')?.textContent ?? '')
}
/**
 * The second press carries a click count of 2, which makes the browser report a double click.
 */
async function showDataWindow() {
  await moveTo([700, 60])
  await page.mouse.down()
  await page.mouse.up()
  await page.mouse.down({ clickCount: 2 })
  await page.mouse.up({ clickCount: 2 })
  await page.waitForSelector(`${chart} dl`)
}

/**
 * Matched by its end, because the label begins with the security's name, code and period.
 */
const statistics = '[aria-label$="区间统计"]'
const figures = () =>
  page.$$eval(`${statistics} dl div`, (rows) =>
    Object.fromEntries(rows.map((row) => [...row.children].map((cell) => cell.textContent))),
  ) as Promise<Record<string, string>>
const dates = () => page.$$eval(`${statistics} input`, (inputs) => inputs.map(({ value }) => value))

test('the statistics are the sums over the bars of the server, and their dates move the borders', async () => {
  await open('600519', DAYS)
  await drag([300, 150], [500, 200])
  await press('区间统计')
  await page.waitForSelector(statistics, { visible: true })
  const [start, end] = await dates()
  // Asks the server for just the range the dialog shows, with dates turned from 2024-03-05 into
  // 20240305.
  const rows = await page.evaluate(
    async (start_date, end_date) => {
      const { data } = await zuf.api.fin.quote.getKline({
        prod_code: '600519.XSHG',
        candle_period: 6,
        candle_mode: 1,
        get_type: 'range',
        fields: 'high_px,close_px,business_amount,business_balance',
        start_date,
        end_date,
      })
      return data.candle['600519.XSHG'] as number[][]
    },
    Number(start!.replaceAll('-', '')),
    Number(end!.replaceAll('-', '')),
  )
  // The requested fields stand at 1 to 4 in their order: high, close, amount, balance.
  const column = (n: number) => rows.map((row) => row[n]!)
  const sum = (n: number) => column(n).reduce((total, value) => total + value)
  expect(await figures()).toMatchObject({
    最高: Math.max(...column(1)).toFixed(2),
    终止: column(2).at(-1)!.toFixed(2),
    总手: `${changeChineseUnit(Math.round(sum(3) / 100))}手`,
    金额: changeChineseUnit(sum(4)),
  })
  await terminal.picture('statistics', page)

  async function typeStart(date: string) {
    await page.locator(`${statistics} input`).fill(date)
    await page.keyboard.press('Enter')
  }
  // This date is not taken: both borders stay where they were.
  await typeStart('2001-01-05')
  await expect.poll(dates).toEqual([start, end])
  // With the start moved onto the end one bar is left, so the highest price must be that of the
  // last row.
  await typeStart(end!)
  await expect.poll(async () => (await figures())['最高']).toBe(column(1).at(-1)!.toFixed(2))
  await page.locator(`${statistics} [aria-label="关闭"]`).click()
  await page.waitForSelector(`${chart} .select-rect`, { hidden: true })

  await open('600519', MINUTES)
  // Each try presses the button again, until the dialog is there and visible; a hidden one gives
  // false, which does not match.
  await expect
    .poll(async () => {
      await press('统计')
      return page.$eval(statistics, (dialog) => dialog.checkVisibility() && dialog.ariaLabel)
    })
    .toMatch(/^贵州茅台 600519 分时区间统计$/)
  await terminal.picture('statistics-minutes', page)
  await page.keyboard.press('Escape')
  await page.waitForSelector(statistics, { hidden: true })
  // The point (350, 240) is the middle of the rectangle's lower edge, away from its corners, hence
  // "move" and not "pointer".
  await draw('矩形', [100, 170], [600, 240])
  expect(await shapeAt([350, 240])).toBe('move')
  await press('统计')
  await page.waitForSelector(statistics, { visible: true })
  await open('600519', DAYS)
  await page.waitForSelector(statistics, { hidden: true })
})

test('every tool draws; a drawing is edited and deleted, and all are after a question', async () => {
  await open('600036', DAYS)
  const tools = TOOL_LIST.flat().slice(0, -1)
  for (const [n, { name, title }] of tools.entries()) {
    // Eight drawings a row: number 10 starts at x = 40 + 2 * 130 = 300 and y = 165 + 70 = 235.
    const [x, y] = [40 + (n % 8) * 130, 165 + Math.floor(n / 8) * 70]
    const points: At[] = [
      [x, y + 50],
      [x + (name === 'M头W底' ? 20 : 45), y + (name === '圆' ? 50 : 0)],
      [x + 70, y + 40],
    ]
    // A tool takes as many of the three points as it declares, and one if it is not in the list.
    const count = drawingTools.find((tool) => tool.name === name)?.points ?? 1
    await draw(title, ...points.slice(0, count))
    if (name !== '文本') continue
    await page.waitForSelector('textarea[aria-label="字体文本"]:focus')
    await page.keyboard.type('前期高点')
    await terminal.picture('drawing-editor', page)
    await press('确定')
  }
  // Both points belong to the grid above. The first entry's line runs from (40, 215) to (85, 165)
  // and passes x = 64 at about y = 188. The arrow's point lies 12 pixels above (820, 355), the
  // first point of entry 22. A change in the palette's order or the grid moves them.
  const segment: At = [64, 190]
  const arrow: At = [820, 343]
  for (const skin of ['blue', 'white'] as const) {
    await page.evaluate(
      (target) => zuf.api.platform.publish('ChangeSkin', { target, windowId: zuf.id }),
      skin,
    )
    await page.waitForSelector(`.theme-${skin}`)
    // The height goes 1201, 1200, 1201, 1200, so each round brings a new size, and the last leaves
    // the ratio at 1 for the steps below.
    for (const deviceScaleFactor of [2, 1]) {
      // The page learns of an emulated ratio only with a new size.
      await page.setViewport({
        ...SIZE,
        height: SIZE.height + deviceScaleFactor - 1,
        deviceScaleFactor,
      })
      await expect.poll(() => shapeAt(arrow)).toBe('move')
      await terminal.picture(`drawings-${skin}-${deviceScaleFactor}`, page)
    }
  }

  await clickAt(arrow, 'right')
  await press('编辑')
  await page.waitForSelector('[aria-label="画线属性"] textarea:disabled', { visible: true })
  await press('取消')
  // The arrow is still selected after the cancelled dialog, so the key deletes it.
  await page.keyboard.press('Delete')
  await expect.poll(() => shapeAt(arrow)).not.toBe('move')

  await draw('全部删除')
  await answer('取消')
  expect(await shapeAt(segment)).toBe('move')
  await draw('全部删除')
  await answer('确定')
  await expect.poll(() => shapeAt(segment)).toBe('default')
  await press('画线')
})

test('drawings on bars of years ago outlast another security and a restart, on their chart alone', async () => {
  const old: At[] = [
    [200, 200],
    [260, 260],
    [320, 300],
  ]
  // The recent drawing's level lies clear of the old ones.
  const recent: At = [700, 60]
  await open('600000', DAYS)
  await showYears()
  await draw('线段', old[0]!, old[1]!)
  await draw('上涨箭头', old[2]!)
  // Read at the zoom level used for drawing, so these are the dates of the bars under the three
  // points.
  const oldDates = [await dateAt(200), await dateAt(260), await dateAt(320)]

  await open('600036', DAYS)
  expect(await shapeAt(old[2]!)).toBe('default')
  await open('600000', DAYS)
  await draw('水平线', recent)
  // The drawings are written already: a crash would take none.
  const stored = await page.evaluate(async () =>
    JSON.parse((await zuf.api.storage.get('allStorage'))!),
  )
  // The same home goes into the new run, which replaces terminal and page.
  await terminal.stop()
  await start(terminal.home)

  expect(Object.keys(stored).filter((key) => key.startsWith('600000'))).toEqual(['600000.XSHG6'])
  const records: { Value: { DateTime: { Date: number } }[] }[] = stored['600000.XSHG6']
  expect(records).toHaveLength(3)
  // The segment gives two dates and the arrow one, in the order drawn; the cut drops what the
  // horizontal line adds.
  expect(
    records.flatMap(({ Value }) => Value.map(({ DateTime }) => `${DateTime.Date}`)).slice(0, 3),
  ).toEqual(oldDates.map((date) => date.replaceAll('-', '')))

  await open('600000', WEEKS)
  expect(await shapeAt(recent)).toBe('default')
  await open('600000', DAYS)
  await expect.poll(() => shapeAt(recent)).toBe('pointer')
  // The old points only fit again at the zoom level they were drawn at.
  await showYears()
  for (const handle of old) await expect.poll(() => shapeAt(handle)).toBe('pointer')
})
