/*
 * Tests the views that list deals and bars, reached from the quote page with F1 and F2, and the
 * playback of a past day. All tests share one terminal and one page, and the market's clock stands
 * still unless a test moves it, so figures read one after another belong to the same moment. What
 * the screen shows is compared with the quote of the security and with the exported sheet. Several
 * tests hold or fail the answers of a path, to see what the page does with quotes that arrive
 * meanwhile. The order of the tests matters at the end, where the date moves on for good.
 */
import { join } from 'node:path'
import { utils } from '@e965/xlsx'
import type { Page } from 'puppeteer-core'
import { afterAll, beforeAll, expect, it } from 'vitest'
import { startTerminal, type Terminal } from '../support/terminal'
import { writtenSheet } from '../support/writtenSheet'

let terminal: Terminal
let page: Page

const FRIDAY = '20261225'
/**
 * The time is six digits put behind the date: '093040' gives 20261225093040. Speed 0 keeps the
 * market at that second.
 */
const stopAt = (time: string) => terminal.control('clock', { time: FRIDAY + time, speed: '0' })
/**
 * A missing cell turns the whole sum into NaN, so a wrong column fails the comparison instead of
 * counting as 0.
 */
const sum = (values: unknown[]) => values.reduce<number>((all, value) => all + Number(value), 0)

beforeAll(async () => {
  terminal = await startTerminal()
  await stopAt('100030')
  page = await terminal.signIn()
  await page.setViewport({ width: 1440, height: 820 })
})
afterAll(() => terminal.stop())

const viewOf = (code: string) => `[role=tabpanel][data-code="${code}"]`
const press = (code: string, label: string) =>
  page.locator(`${viewOf(code)} button[aria-label="${label}"]`).click()

/** The quote page of a security, or of the first one of a market or type. */
async function open(market: string, code = '', currentType = -1) {
  // The search yields undefined until the list has loaded and holds the code, and the wait goes on
  // as long. An empty code takes the first entry.
  const found = await page.waitForFunction(
    (list, wanted) =>
      zuf.api.fin.cache.getProductList([list]).find((each) => !wanted || each.prod_code === wanted),
    {},
    market,
    code,
  )
  const name = await page.evaluate(
    async (currentStock, period) => {
      const params = { currentStock, currentType: period }
      await zuf.api.platform.publish('vyr/main/tab/create', { code: '10100', params })
      return currentStock.prod_name
    },
    (await found.jsonValue())!,
    currentType,
  )
  // Publishing does not mean that the page has changed, so both the title of the tab and the main
  // part are awaited.
  await page.waitForSelector(`.tabbar-show-tab [title*="${name}"]`)
  await page.waitForSelector('.quote-page .main', { visible: true })
  // F1 goes by the kind of chart, which may be all that changes.
  if (currentType > 0)
    await page.waitForSelector('.quote-page .toolbar-range-btn', { visible: true })
}

async function hit(key: 'F1' | 'F2', code: string) {
  await page.focus('.quote-page')
  await page.keyboard.press(key)
  // Returns only when a cell is visible, so it stays pending while the ticks are held or after a
  // failed load.
  await page.waitForSelector(`${viewOf(code)} [role=cell]`, { visible: true })
}

/**
 * Rows without a data cell, such as the line of headings, are left out.
 */
const rowsOf = (code: string) =>
  page.$$eval(`${viewOf(code)} [role=row]:has([role=cell])`, (rows) =>
    rows.map((row) => [...row.children].map((cell) => cell.textContent!.trim())),
  )

const quoted = (key: string, field: string) =>
  page.evaluate(
    async (en_prod_code, fields) => {
      // One field serves both as the request and as the key into the answer, so a list of several
      // would not work here.
      const quotes = await zuf.api.fin.quote.getReal({ en_prod_code, fields })
      return Number(quotes[en_prod_code]![fields])
    },
    key,
    field,
  )

/**
 * Counts up so that each export has a path of its own and no earlier file can be read by mistake.
 */
let files = 0
async function exported(code: string, meanwhile?: () => Promise<unknown>) {
  const path = join(terminal.home, `deals${files++}.xlsx`)
  // The answer to the save dialog must be ready before the button opens it. What happens meanwhile
  // runs after the press and before the file is awaited.
  terminal.answerDialogs(path)
  await press(code, '导出')
  await meanwhile?.()
  const rows = utils.sheet_to_json<string[]>(await writtenSheet(path), { header: 1, raw: false })
  expect(rows[0]![0]).toBe('时间')
  return rows
}

const holdTicks = () => terminal.control('trouble', { path: '/quote/v1/tick', kind: 'held' })

/** The market goes on while the ticks that were asked for are held. */
async function releaseAt(time: string) {
  // The order counts: the clock moves while the answers are still held, then the trouble is lifted
  // so that new requests pass, and only then are the held ones let go.
  await stopAt(time)
  await terminal.control('trouble')
  await terminal.control('release')
}

/** A share with so few lots that the screen writes them in full. */
async function thinShare() {
  await page.waitForFunction(() => zuf.api.fin.cache.getProductList(['XSHG.ESA.M']).length)
  const shares = await page.evaluate(() => zuf.api.fin.cache.getProductList(['XSHG.ESA.M']))
  for (const { prod_code } of shares) {
    const volume = await quoted(`${prod_code}.XSHG`, 'business_amount')
    // Between 1,000 and 6,000 lots of 100 shares. The volume grows with the day, so the clock must
    // stand at the wanted time before this is called.
    if (volume > 100_000 && volume < 600_000) return prod_code
  }
  throw new Error('no share is traded so little')
}

it('the volumes at all prices add up to the day’s, also with quotes during the load and after it', async () => {
  await stopAt('093040')
  const code = await thinShare()
  await open('XSHG', code)
  await holdTicks()
  // Not awaited, because it cannot finish while the ticks are held. The loading state below shows
  // that the view is open before the market goes on.
  const shown = hit('F2', '10102')
  await page.waitForSelector(`${viewOf('10102')} [data-load-state=loading]`)
  await releaseAt('093046')
  await shown
  // The first round covers quotes that came during the load, the second those after it. A deal
  // counted twice or dropped would break the sum: 250,000 shares must be 2,500 lots.
  for (const time of ['093046', '093055']) {
    await stopAt(time)
    const lots = async () => sum((await rowsOf('10102')).map((row) => row[2]))
    await expect.poll(lots).toBe((await quoted(`${code}.XSHG`, 'business_amount')) / 100)
  }
})

it('lists, pages, pauses, filters and exports the deals of a day', async () => {
  await stopAt('100030')
  await open('XSHE', '000001')
  await hit('F2', '10102')
  await terminal.picture('deals-distribution', page)
  await open('XSHE', '000001')
  await hit('F1', '10104')
  const newest = async () => (await rowsOf('10104')).at(-1)![0]!
  const screen = await rowsOf('10104')

  await holdTicks()
  // The market goes three seconds on while the ticks for the file are held, and the file must
  // still add up to the volume of the later moment.
  const [head, ...deals] = await exported('10104', () => releaseAt('100033'))
  expect(head).toEqual(['时间', '价格', '成交', '笔数'])
  expect(sum(deals.map((deal) => deal[2])) * 100).toBe(
    await quoted('000001.XSHE', 'business_amount'),
  )
  // The volume is left out, as the screen may shorten it. Joined to one text, the rows of the
  // screen must stand in the file as an unbroken run in the same order.
  const brief = (rows: string[][]) =>
    rows.map(([time, price, , trades]) => [time, price, trades].join()).join(' ')
  expect(brief(deals)).toContain(brief(screen))

  // Over the borders of several pages, the list is the file's.
  for (let turn = 0; turn < 3; turn++) {
    const [top] = await rowsOf('10104')
    await page.keyboard.press('PageUp')
    await expect.poll(async () => (await rowsOf('10104'))[0]).not.toEqual(top)
    // The row that was on top before must follow directly after the new page, so a row lost or
    // repeated at a border breaks the run.
    expect(brief(deals)).toContain(brief([...(await rowsOf('10104')), top!]))
  }
  // One turn more than went up, so the list ends at the newest deals and does not stop short of
  // them.
  for (let turn = 0; turn < 4; turn++) await page.keyboard.press('PageDown')

  await press('10104', '暂停')
  const paused = await newest()
  await stopAt('100500')
  const price = (await quoted('000001.XSHE', 'last_px')).toFixed(2)
  // The new price in the head proves that quotes of 10:05 have arrived. Without this wait the list
  // might look paused only because nothing had come yet.
  await page.waitForSelector(`${viewOf('10104')} .code-info b::-p-text(${price})`)
  expect(await newest()).toBe(paused)
  await press('10104', '播放')
  await expect
    .poll(async () => (await rowsOf('10104')).some(([time]) => time!.startsWith('10:03')))
    .toBe(true)

  await press('10104', '过滤')
  // The 21st largest volume of the first export. At least 21 deals reach it, and the filtered list
  // is expected to stay below 40 rows.
  const least = deals.map((deal) => Number(deal[2])).sort((a, b) => b - a)[20]!
  await page.type('input[name=tradeFloor]', String(least))
  await page.type('input[name=timeFloor]', '09:30:00')
  await page.click('form header')
  await terminal.picture('deals-ticks', page)
  // The dialog is still open, so what is typed must not apply yet: the file holds the whole day,
  // longer than before because the clock went on.
  expect((await exported('10104')).length).toBeGreaterThan(deals.length)
  await page.locator('form button::-p-text(确定)').click()
  // The dialog goes once its filter applies to the whole day.
  await page.waitForSelector('form header', { hidden: true })
  await expect.poll(async () => (await rowsOf('10104')).length).toBeLessThan(40)
  const [, ...large] = await exported('10104')
  expect(large[0]![0]).toMatch(/^09:3/)
  expect(brief(large)).toBe(brief(await rowsOf('10104')))

  // The filter is lifted with the security; its field stays.
  await open('XSHG', '600000')
  await hit('F1', '10104')
  await expect.poll(async () => (await rowsOf('10104')).length).toBe(screen.length)
  expect(await page.$eval('input[name=tradeFloor]', (input) => input.value)).toBe(String(least))
})

it('takes the keys after a failed load was tried again', async () => {
  await open('XSHG', '600519', 6)
  await terminal.control('trouble', { path: '/quote/v1/kline' })
  // The keys are pressed by hand here, since hit would wait for cells that a failed load does not
  // bring.
  await page.focus('.quote-page')
  await page.keyboard.press('F1')
  await page.waitForSelector(`${viewOf('10103')} [data-load-state=failed]`)
  await terminal.control('trouble')
  await page.locator(`${viewOf('10103')} button::-p-text(重试)`).click()
  await page.waitForSelector(`${viewOf('10103')} [role=cell]`)
  const [top] = await rowsOf('10103')
  // Nothing in the list is clicked after the retry, so the keys must reach it although the pressed
  // button has gone.
  for (let turn = 0; turn < 2; turn++) await page.keyboard.press('PageUp')
  await expect.poll(async () => (await rowsOf('10103'))[0]![0]).not.toBe(top![0])
})

it('plays a day again: chart, title, order book and tape stand at one price', async () => {
  await stopAt('143000')
  await open('XSHG', '510050')
  await page.locator('.quote-page button::-p-text(复盘)').click()
  const bar = '.playback-bar'
  await page.waitForSelector(`${bar} [aria-label=暂停]`)
  await page.click(`${bar} .el-select`)
  await page.locator('.el-select-dropdown__item::-p-text(60倍)').click()

  // Reads everything in one go inside the page. While the playback runs, separate questions would
  // mix values of different moments.
  const moment = () =>
    page.$eval('.playback', (root) => {
      const all = (selector: string) =>
        [...root.querySelectorAll(selector)].map((each) => each.textContent!.trim())
      const [time, price] = all('.tape li:last-child > *')
      const best = [all('.side:not(.bids) > :last-child .price')[0], all('.bids .price')[0]]
      return {
        clock: all('.playback-bar time')[0],
        time,
        price,
        title: all('.stock-title b')[0],
        best,
      }
    })
  // Waits until the clock equals the time of the last deal, and its price equals the title and one
  // of the best two quotes. It then reads again, so the playback must be paused or the second
  // reading may have moved on.
  async function agreed() {
    await expect
      .poll(async () => {
        const { clock, time, price, title, best } = await moment()
        return clock === time && price === title && best.includes(price)
      })
      .toBe(true)
    return moment()
  }

  let before = ''
  for (const percent of [0, 50, 90]) {
    await page.$eval(
      `${bar} input[type=range]`,
      (slider, value) => {
        // Setting the value fires no event by itself, so the input event has to be sent for the
        // page to notice the jump.
        slider.valueAsNumber = value
        slider.dispatchEvent(new Event('input'))
      },
      percent,
    )
    const { clock } = await moment()
    await expect.poll(async () => (await moment()).clock).not.toBe(clock)
    await page.click(`${bar} [aria-label=暂停]`)
    const { time = '', price } = await agreed()
    // Times of equal width compare correctly as text, and the empty start lets the first round
    // pass.
    expect([time > before, price]).toEqual([true, expect.stringMatching(/\.\d{3}$/)])
    before = time
    // After the last jump the playback stays paused, so the time kept in before remains the newest
    // point for the cursor checks below.
    if (percent < 90) await page.click(`${bar} [aria-label=播放]`)
  }

  // The panels follow the chart's cursor, and come back to its newest point.
  const { x, y, width, height } = (await (await page.$('.playback .chart'))!.boundingBox())!
  await page.mouse.move(x + width / 3, y + height / 3, { steps: 3 })
  await expect
    .poll(async () => {
      const { time, title, price } = await moment()
      return time! < before && title === price
    })
    .toBe(true)
  await page.mouse.move(x + width / 2, y - 60, { steps: 3 })
  expect((await agreed()).time).toBe(before)
  await terminal.picture('deals-playback', page)

  async function choose(date: string) {
    // Three clicks select the old date, so that typing replaces it.
    await page.locator(`${bar} .date-picker input`).click({ count: 3 })
    await page.keyboard.type(date)
    await page.keyboard.press('Enter')
  }
  await terminal.control('trouble', { path: '/quote_mbq', times: '9' })
  await choose('2026-12-24')
  await page.waitForSelector('.playback [data-load-state=failed]')
  await terminal.control('trouble')
  await page.locator('.playback button::-p-text(重试)').click()
  await expect.poll(async () => (await moment()).clock).toMatch(/^09:3/)

  await choose('2026-12-20')
  await page.waitForSelector('::-p-text(当前日期无数据，请选择其他日期。)')
  // A day without data must clear the clock and the best quotes, with nothing of the day shown
  // before.
  expect(await moment()).toMatchObject({ clock: '', best: ['--', '--'] })
  await page.keyboard.press('Escape')
  await page.$eval(`${bar} > button`, (button) => button.click())
  await page.waitForSelector('.quote-page .main')
})

// The last one: its new days are announced some seconds late, and have every view load anew.
it('shows the history of a share across a page border and over two openings, and exports it', async () => {
  await open('XSHG', '600000', 6)
  await hit('F1', '10103')
  await terminal.picture('deals-history', page)
  const last = async () => (await rowsOf('10103')).at(-1)!
  for (const [time, date] of [
    ['20261228100000', '2026-12-28,一'],
    ['20261229100000', '2026-12-29,二'],
  ] as const) {
    // Set directly, as stopAt is tied to the Friday.
    await terminal.control('clock', { time, speed: '0' })
    await expect.poll(async () => (await last())[0]).toBe(date)
  }
  await terminal.control('clock', { time: '20261229110000', speed: '0' })
  await expect
    .poll(async () => Number((await last())[4]))
    .toBe(await quoted('600000.XSHG', 'last_px'))

  const [head, ...bars] = await exported('10103')
  expect(head).toHaveLength(11)
  expect(bars.length).toBeGreaterThan(2_000)
  // As many different dates as bars means that no day is repeated where two pages of answers meet.
  expect(new Set(bars.map(([date]) => date)).size).toBe(bars.length)
  const prices = (rows: string[][]) => rows.map((row) => row.slice(0, 8))
  // The day before is read again once it is over.
  const shown = (await rowsOf('10103')).length
  await expect.poll(async () => prices(await rowsOf('10103'))).toEqual(prices(bars.slice(-shown)))
  // The close less the close before must be the stated change: 10.20 - 10.05 - 0.15 = 0. The first
  // bar has none before it and is skipped; the margin absorbs rounding. A gap between pages would
  // show here.
  const wrong = bars.filter(
    (bar, i) => i && Math.abs(Number(bar[4]) - Number(bars[i - 1]![4]) - Number(bar[5])) > 0.001,
  )
  expect(wrong).toEqual([])
})
