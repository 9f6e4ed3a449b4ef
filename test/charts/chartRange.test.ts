/*
 * Drives one signed-in terminal through the date ranges of its charts and checks the range label,
 * the data window and the exported files against each other and against the server's bars. All
 * tests share one page and run in order: the security, range, skin and clock that one leaves are
 * what the next starts from. The helpers find buttons by role or text and read results back from
 * the page. Loading and drawing go on after a click, so most results are polled or waited for, not
 * read once.
 */
import { existsSync, readdirSync, readFileSync, rmSync, statSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { read, utils } from '@e965/xlsx'
import type { Page } from 'puppeteer-core'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import type { LoggedCall } from '@/backend/control/trouble'
import { FormatRangeDateText } from '@/dictionaries/time/ranges'
import { drawn, watchWriting } from '../support/hands'
import { startTerminal, type Terminal } from '../support/terminal'

let terminal: Terminal
let page: Page

const box = '.quote-page .chart-box'
const chart = `${box} .chart-wrap`
const [MINUTES, TICKS, ONE_MINUTE, DAY] = [-1, -3, 1, 6]
const KLINE = '/quote/v1/kline'

/**
 * Exists in the page, not in this process: only functions handed to the page may use it.
 */
declare const written: Set<string>

beforeAll(async () => {
  // The backend's day is fixed so that expected labels can be written out: one month back from
  // 20261224 is 20261124.
  const defaults = '--date 20261224 --clock 14:10'
  terminal = await startTerminal({ env: { DEVUZUD_BACKEND_DEFAULTS: defaults } })
  page = await terminal.signIn()
  await page.setViewport({ width: 1650, height: 820 })
  await page.waitForFunction(() => {
    // `open` looks its security up in these lists and takes the hit for granted, so all four
    // markets must have arrived before the first call.
    const { getProductList } = zuf.api.fin.cache
    return ['XSHG', 'XSHE', 'XSGE', 'RDNQ'].every((market) => getProductList([market]).length)
  })
  await page.evaluate(watchWriting)
  await open('000001.XSHE', DAY)
  // From now on the data window says what is at the cursor; away from the chart, at its right end.
  await page.locator(chart).click({ count: 2, offset: { x: 400, y: 150 } })
})
afterAll(() => terminal.stop())

/**
 * Ready means that a canvas exists and no status note is visible; a hidden note may stay in the
 * document. Messages about failures and empty ranges are status notes too, so this does not
 * resolve while one of them is visible.
 */
const loaded = () =>
  page.waitForFunction(
    (all) => {
      const notes = [...document.querySelectorAll(`${all} [role=status]`)]
      return (
        document.querySelector(`${all} canvas`) && !notes.some((note) => note.checkVisibility())
      )
    },
    {},
    chart,
  )

async function open(key: string, currentType: number) {
  // Only the last dot parts code and market: 'EURUSD.ZIVE.RDNQ' becomes 'EURUSD.ZIVE' and 'RDNQ'.
  const dot = key.lastIndexOf('.')
  const name = await page.evaluate(
    async (prod_code, market, period) => {
      const list = zuf.api.fin.cache.getProductList([market])
      const currentStock = list.find((each) => each.prod_code === prod_code)!
      const params = { currentStock, currentType: period }
      await zuf.api.platform.publish('vyr/main/tab/create', { code: '10100', params })
      return currentStock.prod_name
    },
    key.slice(0, dot),
    key.slice(dot + 1),
    currentType,
  )
  // The title has to change first, since `loaded` alone could be satisfied by the chart of the
  // previous security.
  await page.waitForSelector(`.quote-page .stock-title ::-p-text(${name})`)
  await loaded()
}

/** Presses a button of the chart that is shown; of several, the lowest. */
async function press(role: string) {
  const all = await page.$$(`${box} [data-role=${role}]`)
  // A button that is not rendered has no box and counts as -1. With tops of 40, 300 and -1 the
  // second is clicked; with no button at all the click throws.
  const tops = await Promise.all(all.map(async (each) => (await each.boundingBox())?.y ?? -1))
  await all[tops.indexOf(Math.max(...tops))]!.click()
}
async function pick(list: 'range' | 'export', text: string) {
  await press(`${list}-toggle`)
  await page.locator(`.toolbar-dropdown-menu ::-p-text(${text})`).click()
}
const period = (name: string) =>
  page.locator(`.quote-page nav ::-p-xpath(//button[normalize-space()="${name}"])`).click()
const label = () => page.$eval(`${box} [data-role=range-toggle]`, (button) => button.textContent)
const names = (dates: string) => expect.poll(label).toBe(dates)
const says = (text: string) => page.waitForSelector(`${chart} [role=status]::-p-text(${text})`)

async function enter(start: number, end: number) {
  await pick('range', '自定义')
  // The start first goes far back, since neither date may pass the other.
  for (const [index, date] of [
    [0, 20080101],
    [1, end],
    [0, start],
  ] as const) {
    await page.waitForSelector('[aria-label=请选择日期范围] input')
    // The inputs are looked up anew in each round. Three clicks select the old date, so that
    // typing replaces it. For 20260803 to 20261130 the entries are 20080101, 20261130 and
    // 20260803, which keeps start before end at each step.
    await (await page.$$('[aria-label=请选择日期范围] input'))[index]!.click({ count: 3 })
    await page.keyboard.type(FormatRangeDateText(date))
    await page.keyboard.press('Enter')
    await page.locator('[aria-label=请选择日期范围] .title').click()
  }
  await page.locator('[aria-label=请选择日期范围] footer ::-p-text(确认)').click()
}

/** What the data window says at an end of the chart; of a bar the first label is the date. */
async function point(end: 'left' | 'right' = 'right', margin = 1) {
  // The pointer first goes onto the chart, so that the second move is a real change: either to
  // `margin` pixels from the left edge, or up to the top of the page, away from the chart. `drawn`
  // then lets the data window catch up before its labels are read.
  const { x, y, width } = (await (await page.$(chart))!.boundingBox())!
  await page.mouse.move(x + width / 2, y + 350)
  await page.mouse.move(end === 'left' ? x + margin : x + width / 2, end === 'left' ? y + 350 : 0)
  await drawn(page)
  return page.evaluate((within) => {
    const labels = [...document.querySelectorAll(`${within} dt`)]
    return Object.fromEntries(
      labels.map((each) => [each.textContent, each.nextElementSibling!.textContent]),
    ) as Record<string, string>
  }, chart)
}
/**
 * The entries keep the order of the labels, so the first key is the date; stripping all but digits
 * makes it comparable with forms like 20261224. Without labels the result is undefined.
 */
const dateAt = async (end: 'left' | 'right') => Object.keys(await point(end))[0]?.replace(/\D/g, '')

async function saved(what: '导出数据' | '导出图形') {
  const folder = join(terminal.home, 'Downloads')
  // Emptied first, so that `find` cannot pick up the file of an earlier export. An empty file does
  // not count yet, since it may still be being written.
  rmSync(folder, { recursive: true, force: true })
  await pick('export', what)
  const find = () =>
    (existsSync(folder) ? readdirSync(folder) : []).find(
      (name) => /\.(xlsx|png)$/.test(name) && statSync(join(folder, name)).size,
    )
  await expect.poll(find).toBeDefined()
  return { name: find()!, path: join(folder, find()!) }
}

const isBlue = () =>
  page.evaluate(() =>
    getComputedStyle(document.body).getPropertyValue('--common-bg-color').startsWith('#0'),
  )

/**
 * Draws the picture shifted, so that its bottom right pixel lands on a canvas of one pixel: at 800
 * by 600 the offset is -799, -599. Alpha is dropped, which leaves text like '255,255,255'. The
 * bytes travel as a plain array because arguments to the page are serialised.
 */
const lastPixelOf = (path: string) =>
  page.evaluate(
    async (bytes) => {
      const picture = await createImageBitmap(new Blob([new Uint8Array(bytes)]))
      const pen = new OffscreenCanvas(1, 1).getContext('2d')!
      pen.drawImage(picture, 1 - picture.width, 1 - picture.height)
      return pen.getImageData(0, 0, 1, 1).data.slice(0, 3).join()
    },
    [...readFileSync(path)],
  )

type Cells = Record<string, string | number>
type Row = Cells & { 时间: string }

/** The newest row first, each by its headers: times as they are shown, figures as numbers. */
async function exported() {
  const { name, path } = await saved('导出数据')
  const sheet = read(readFileSync(path)).Sheets.Sheet1!
  // The sheet is read three times: as arrays for the header row, as formatted text for the times
  // and as raw values for the figures. Both object forms hold the same rows in the same order, so
  // index `i` joins them.
  const [headers] = utils.sheet_to_json<string[]>(sheet, { header: 1 })
  const shown = utils.sheet_to_json<Record<string, string>>(sheet, { raw: false })
  const rows = utils
    .sheet_to_json<Cells>(sheet)
    .map((row, i): Row => ({ ...row, 时间: shown[i]!['时间']! }))
  return { name, headers: headers!, rows }
}
const dayOf = (row: Row) => row.时间.slice(0, 10).replaceAll('/', '')

/** Since the last look. A page of older bars is not one. */
async function histories() {
  const calls = await terminal.control<LoggedCall[]>('log', { path: KLINE, clear: '1' })
  return calls.filter(({ params }) => !params.date)
}

test('a range leaves the indicators of its dates as they were', async () => {
  // At speed 0 the prices stand still between the two readings, so the figures can be compared
  // exactly. The last line lets the clock run again for the tests that follow.
  await terminal.control('clock', { time: '20261224141000', speed: '0' })
  const show = (indicator: string) =>
    page.locator(`.quote-page ::-p-xpath(//button[normalize-space()="${indicator}"])`).click()
  // ASI adds up all days: those before the first page are asked for, until only the first is left.
  const whole = () =>
    page.waitForResponse(
      async (answer) =>
        answer.url().includes(KLINE) &&
        answer.request().method() !== 'OPTIONS' &&
        (await answer.json()).data.candle['000001.XSHE'].length === 1,
    )
  // The wait is set up before the click; begun afterwards, it could miss the answer.
  await Promise.all([whole(), show('ASI')])
  /** What the titles say when the keys have moved the cursor to a date. */
  async function indicatorsAt(date: string) {
    await point()
    await page.focus(chart)
    const atCursor = () =>
      page.$eval(`${chart} dt`, ({ textContent }) => textContent.replace(/\D/g, '').slice(-8))
    // The first press only shows the cursor, at the newest bar; one that steps over the date comes back.
    for (let now = ''; now !== date; now = await atCursor()) {
      // Cleared before each press, so that the set ends up with the titles written for the last
      // cursor position only.
      await page.evaluate(() => written.clear())
      // An empty `now` goes left, as does any date after the wanted one: from 20261211 left to
      // 20261210, from 20261209 right to it.
      await page.keyboard.press(now && now < date ? 'ArrowRight' : 'ArrowLeft')
      // A press that leaves the date unchanged is no failure: after half a second the wait gives
      // up quietly and the loop presses again.
      await vi.waitUntil(async () => (await atCursor()) !== now, 500).catch(() => undefined)
    }
    // Keeps texts like 'MA120:11.25', capitals and a figure. They are sorted because the order of
    // drawing does not matter, and this also puts ASI before MA120, as the pattern below needs.
    const titles = () =>
      page.evaluate(() => [...written].filter((text) => /^[A-Z]+\d*:-?\d/.test(text)).sort())
    await expect.poll(async () => (await titles()).join()).toMatch(/ASI.*MA120/)
    return titles()
  }
  const before = await indicatorsAt('20261210')
  await Promise.all([whole(), pick('range', '近1月')])
  await names('20261124-20261224')
  await loaded()
  expect(await indicatorsAt('20261210')).toEqual(before)
  // Puts the usual indicator back: the test of a window's settings expects MACD in the lowest one.
  await show('MACD')
  await terminal.control('clock', { time: '20261224141000', speed: '1' })
})

test('twenty years are the bars of the server, all in view at any size, and live', async () => {
  await pick('range', '近20年')
  await names('20061224-20261224')
  await loaded()
  const server = await page.evaluate(async () => {
    const ask = async (start_date: number, end_date: number) => {
      const range = { get_type: 'range', start_date, end_date, fields: 'open_px' }
      const { data } = await zuf.api.fin.quote.getKline({
        prod_code: '000001.XSHE',
        candle_period: 6,
        candle_mode: 1,
        ...range,
      })
      return data.candle['000001.XSHE'] as number[][]
    }
    // The two parts adjoin without overlapping, so no bar comes twice. The server gives the oldest
    // bar first and the export the newest, hence the reversal below.
    return [...(await ask(20061224, 20161231)), ...(await ask(20170101, 20261224))]
  })
  const { name, headers, rows } = await exported()
  expect(rows.toReversed().map((row) => [Number(dayOf(row)), row['开盘']])).toEqual(server)
  expect(headers.join()).toBe('时间,开盘,最高,最低,收盘,成交量,成交额,涨幅%,涨跌,换手率%')
  // The file is named after its first bar, which can be later than the start of the range.
  expect(name).toBe(`${FormatRangeDateText(server[0]![0])}~2026-12-24 日K线 平安银行.xlsx`)

  for (const width of [1300, 1650]) {
    await page.setViewport({ width, height: 820 })
    // Several bars share the first pixel.
    await expect.poll(async () => Number(await dateAt('left'))).toBeLessThan(20070120)
    expect(await dateAt('right')).toBe('20261224')
  }
  // At a close of 10.00 the new price is 10.20. The old close would be off by almost 2 %, so a
  // deviation below 0.5 % shows that the tick has reached the last bar.
  const price = (Number((await point())['收盘']) * 1.02).toFixed(2)
  await terminal.control('price', { code: '000001.XSHE', price })
  await expect
    .poll(async () => Math.abs(Number((await point())['收盘']) / Number(price) - 1))
    .toBeLessThan(0.005)
})

test('zooming frees the view: the label follows, and nothing is loaded again', async () => {
  // Empties the log, so that the check at the end sees only what zooming asked for.
  await histories()
  await page.focus(chart)
  for (let step = 0; step < 5; step++) await page.keyboard.press('ArrowUp')
  await expect.poll(label).toMatch(/^202\d{5}-20261224$/)
  await expect.poll(async () => (await label()).slice(0, 8) === (await dateAt('left'))).toBe(true)
  expect(await histories()).toEqual([])
})

test('a lock holds its dates over securities and periods; minutes keep their own', async () => {
  await pick('range', '近1年')
  await loaded()
  await press('range-lock')
  await open('600519.XSHG', DAY)
  await names('20251224-20261224')
  await period('周线')
  // The week of 20251224, a Wednesday, has its bar on the Friday, so the label starts two days
  // later although the locked dates are the same.
  await names('20251226-20261224')
  await period('5分')
  await expect.poll(label).toMatch(/^202612\d\d-20261224$/)
  expect(await page.$(`${box} .toolbar-lock-btn.active`)).toBeNull()
  await period('日线')
  await names('20251224-20261224')
  // The second press releases the lock, so the next security no longer starts at 20251224.
  await press('range-lock')
  await open('600000.XSHG', DAY)
  await expect.poll(label).toMatch(/^2026\d{4}-20261224$/)
})

test('a range that is over grows no bar, stays in the list until its × and has its dates in the picture', async () => {
  await enter(20260803, 20261130)
  await names('20260803-20261130')
  await loaded()
  const before = await point()
  const price = await page.$eval(
    '.quote-page .stock-title b',
    (shown) => Number(shown.textContent) * 1.03,
  )
  await terminal.control('price', { code: '600000.XSHG', price: price.toFixed(2) })
  // Without this wait the comparison would hold merely because the tick had not arrived. At 10.00
  // the price sent is 10.30, and the title must exceed 10.197.
  await page.waitForFunction(
    (least) => Number(document.querySelector('.quote-page .stock-title b')!.textContent) > least,
    {},
    price * 0.99,
  )
  expect(await point()).toEqual(before)
  expect(await dateAt('right')).toBe('20261130')

  for (const [target, ground] of [
    ['blue', '1,26,54'],
    ['white', '255,255,255'],
  ] as const) {
    await page.evaluate(
      (skin) => zuf.api.platform.publish('ChangeSkin', { target: skin, windowId: zuf.id }),
      target,
    )
    await expect.poll(isBlue).toBe(target === 'blue')
    // The dates must be written again for this picture; those left from drawing the page do not
    // count.
    await page.evaluate(() => written.clear())
    const { name, path } = await saved('导出图形')
    expect(name).toBe('2026-08-03~2026-11-30 日K线 浦发银行.png')
    expect(await lastPixelOf(path)).toBe(ground)
    expect(await page.evaluate(() => written.has('20260803-20261130'))).toBe(true)
  }

  await press('range-toggle')
  await press('range-item-remove')
  await page.mouse.click(300, 500)
  await expect.poll(() => dateAt('right')).toBe('20261224')
})

test('a failure and a range without data say so, and a late answer changes nothing', async () => {
  await terminal.control('trouble', { path: KLINE })
  await pick('range', '近10年')
  await says('数据加载失败')
  // The range is not picked again: once requests succeed, the chart has to recover by itself.
  await terminal.control('trouble')
  await loaded()
  expect(await dateAt('left')).toMatch(/^201(612|701)/)

  // Only one answer is held back, that for three years. The month picked meanwhile is answered
  // first, and the late bars starting at 20231224 must not replace it.
  await terminal.control('trouble', { path: KLINE, kind: 'late', delay: '1500', times: '1' })
  const late = page.waitForResponse(
    async (answer) =>
      answer.url().includes(KLINE) && /20231224/.test(answer.url() + answer.request().postData()),
  )
  await pick('range', '近3年')
  await pick('range', '近1月')
  await late
  await loaded()
  expect([await label(), await dateAt('left')]).toEqual(['20261124-20261224', '20261124'])

  // A Saturday and a Sunday, so no daily bar falls into the range.
  await enter(20261205, 20261206)
  await says('所选时间段内没有数据')
  await pick('export', '导出数据')
  await page.locator('::-p-text(暂无数据可导出)').wait()
  await page.keyboard.press('Escape')
  await pick('range', '近3月')
  await loaded()
})

test('a file that cannot be written is told', async () => {
  const folder = join(terminal.home, 'Downloads')
  rmSync(folder, { recursive: true, force: true })
  // A plain file takes the folder's place, so nothing can be saved below it. `saved` removes it
  // before the next export.
  writeFileSync(folder, '')
  await pick('export', '导出图形')
  await page.locator('::-p-text(目标文件保存失败)').wait()
  await page.keyboard.press('Escape')
})

test('a window is set and closed from its title', async () => {
  const closers = () => page.$$eval(`${box} [data-role=index-close]`, (all) => all.length)
  await press('index-param')
  await page.locator('[aria-label="MACD指标用法和设置"] header .close').click()
  expect(await closers()).toBe(2)
  await press('index-close')
  await expect.poll(closers).toBe(1)
})

test('ten days of a currency have all their minutes; its ticks are exported from the row of its prices', async () => {
  await open('EURUSD.ZIVE.RDNQ', ONE_MINUTE)
  await pick('range', '近10天')
  await names('20261214-20261224')
  await loaded()
  const { rows } = await exported()
  // A full day has 24 × 60 = 1440 minutes. Both ends of the range, the weekend and Monday the 21st
  // are not in this list.
  for (const day of [15, 16, 17, 18, 22, 23])
    expect(rows.filter((row) => dayOf(row) === `202612${day}`)).toHaveLength(1440)
  expect(rows.some((row) => row['时间'] === '2026/12/23 00:00')).toBe(true)

  await open('EURUSD.ZIVE.RDNQ', TICKS)
  await page.waitForSelector(`${box} .chart-toolbar-host [data-role=export-toggle]`)
  // Read before the export, so newer ticks may follow it; the row is therefore looked for anywhere
  // in the file.
  const shown = await point()
  const ticks = await exported()
  expect(ticks.name).toMatch(/Tick图/)
  expect(ticks.rows).toContainEqual(
    expect.objectContaining({ 时间: shown['时间'], 买价: Number(shown['买价']) }),
  )
})

test("a future's evening is the end of its range, and the beginning of its day", async () => {
  const future = await page.evaluate(
    () =>
      zuf.api.fin.cache
        .getProductList(['XSGE'])
        .find(({ prod_code }) => /^au2706/i.test(prod_code))!.prod_code,
  )
  await open(`${future}.XSGE`, MINUTES)
  const { rows } = await exported()
  const shown = await point('left', 200)
  const same = rows.find((row) => row['时间'] === shown['时间'])
  expect(same).toMatchObject({ 价格: Number(shown['价格']), 成交量: Number(shown['成交量']) })
  // The last row is the oldest: the day begins at 21:00 on the evening before and has reached
  // 14:00 by now.
  expect(rows.at(-1)!['时间']).toMatch(/^21:0/)
  expect(rows[0]!['时间']).toMatch(/^14:/)

  await open(`${future}.XSGE`, DAY)
  await pick('range', '近1月')
  await loaded()
  // At 21:30 the evening session already belongs to the next trading day, so the newest daily bar
  // is dated 20261225.
  await terminal.control('clock', { time: '20261224213000' })
  await expect.poll(() => dateAt('right')).toBe('20261225')
})
