/*
 * Checks the panels beside the chart of a security, the news and fund views they lead to, and the
 * views with many charts. All tests share one terminal and one page, and a list of thirty shares
 * read from the market tables at the start. A test shows a security, chooses a tab and polls the
 * text of the panel by its label. Troubles set on the paths of the data make answers late or
 * failing, and they are cleared after each test.
 */
import type { Page } from 'puppeteer-core'
import { afterAll, afterEach, beforeAll, expect, it, onTestFinished } from 'vitest'
import type { StockCodeKey } from '@/contract/security'
import { guestOf } from '../support/hands'
import { watchHeldCodes } from '../support/heldCodes'
import { startTerminal, type Terminal } from '../support/terminal'
import { share } from '../tour/stop'

let terminal: Terminal
let page: Page
let shares: StockCodeKey[]

beforeAll(async () => {
  terminal = await startTerminal()
  page = await terminal.signIn()
  await page.setViewport({ width: 1440, height: 900 })
  // The length is 0 until the market table has come, and a zero keeps the wait going.
  await page.waitForFunction(() => zuf.api.fin.cache.getProductList(['XSHG.ESA.M']).length)
  shares = await page.evaluate(() => zuf.api.fin.cache.getProductList(['XSHG.ESA.M']).slice(5, 35))
})
// Also runs after a failed test, so a trouble left halfway cannot spoil the next one.
afterEach(() => terminal.control('trouble'))
afterAll(() => terminal.stop())

/**
 * A selector without a match gives an empty text instead of an error, so a poll may start before
 * the panel is there.
 */
const textOf = (selector: string) =>
  page.evaluate((css) => document.querySelector(css)?.textContent ?? '', selector)
const textsOf = (selector: string) =>
  page.$$eval(selector, (all) => all.map((one) => one.textContent!.trim()))
const click = (selector: string) => page.locator(selector).click()
const choose = (tab: string) => click(`.quote-page [role=tab][title="${tab}"]`)
const panel = (name: string) => `.quote-page section[aria-label="${name}"]`

const openView = (code: string, params: object) =>
  page.evaluate((wish) => zuf.api.platform.publish('vyr/main/tab/create', wish), { code, params })

/**
 * Waits only for the code in the side column, not for the panel. The test of the quick user relies
 * on that to move on while answers are still due.
 */
async function show(currentStock: StockCodeKey) {
  await openView('10100', { currentStock, currentType: 6 })
  await page.waitForSelector(`.quote-page aside ::-p-text(${currentStock.prod_code})`)
}

/**
 * Tab, path of its data, and a pattern of its filled text. Most patterns want a digit after the
 * caption, so a caption with an empty value does not pass.
 */
const panels = [
  ['资金', '/quote/v2/fundflow_day', /主力净流入-?\d/],
  ['基本面', '/report/query', /净利润-?\d/],
  ['筹码', '/quote/v2/qplus_stock_chip', /平均成本\s*\d/],
  ['新闻', '/queryservice/news/list/f9', /\d\d-\d\d/],
  ['关联基金', '/report/query', /ETF/],
] as const

it.each(panels)('%s follows a quick user, and says what has failed', async (tab, path, filled) => {
  await show(share)
  await choose(tab)
  await expect.poll(() => textOf(panel(tab))).toMatch(filled)
  // Begins after the first share is loaded, so it sees what the quick steps subscribe.
  const { held, stop } = await watchHeldCodes(page)

  // Answers come 1.5 seconds late, so those for earlier shares are still under way when later ones
  // are shown.
  await terminal.control('trouble', { path, kind: 'late', delay: '1500' })
  for (const each of shares) await show(each)
  await terminal.control('trouble')
  await terminal.control('trouble', { path, kind: 'fail' })
  const last = { ...share, prod_code: '600519', prod_name: '贵州茅台' }
  await show(last)
  await expect.poll(() => textOf(panel(tab))).toContain('未能加载')
  // Lets the late answers arrive first. A check made earlier could pass although the data of a
  // share before was still to fill the panel.
  await page.waitForNetworkIdle({ idleTime: 300 })
  // Today's flows are pushed, whatever becomes of their history.
  if (tab !== '资金') expect(await textOf(panel(tab))).not.toMatch(filled)

  await terminal.control('trouble')
  await click(`${panel(tab)} button::-p-text(重试)`)
  await expect.poll(() => textOf(panel(tab))).not.toContain('未能加载')
  await expect.poll(() => textOf(panel(tab))).toMatch(filled)
  // None of the thirty shares may still be held; a missing entry and a count of 0 both pass.
  await expect.poll(() => shares.filter(({ prod_code }) => held()[`${prod_code}.XSHG`])).toEqual([])
  await stop()
})

it('loses no panel to one damaged record', async () => {
  // From here on the chosen answers are parsed with a null put into their lists: a list of the
  // records a, b, c becomes a, null, b, c. Lists with fewer than three entries, or without a plain
  // object in third place, stay as they are. The real fetch is kept on the window so that it can
  // be put back.
  await page.evaluate(`{
    const real = (window.realFetch = fetch)
    const damage = (_, value) => (Array.isArray(value) && value[2]?.constructor === Object ? value.toSpliced(1, 0, null) : value)
    window.fetch = async (address, options) => {
      const answer = await real(address, options)
      const isHit = /report.query|list.f9|chip|fundflow/.test(address)
      return isHit ? Response.json(JSON.parse(await answer.text(), damage)) : answer
    }
  }`)
  // Registered before the checks, so the real fetch returns even if one of them fails.
  onTestFinished(async () => void (await page.evaluate('void (window.fetch = realFetch)')))
  const errors: string[] = []
  page.on('console', (entry) => /TypeError/.test(entry.text()) && errors.push(entry.text()))
  // A share is opened only after fetch was replaced, so that its answers pass through the damage.
  await show({ ...share, prod_code: '600036', prod_name: '招商银行' })
  for (const [tab, , filled] of panels) {
    await choose(tab)
    await expect.poll(() => textOf(panel(tab))).toMatch(filled)
  }
  expect(errors).toEqual([])
})

it('draws the chips level with the prices, also after a zoom', async () => {
  await show(share)
  await choose('筹码')
  await expect.poll(() => textOf(panel('筹码'))).toMatch(/平均成本\s*\d/)

  /** Where the row of the average cost is drawn, on the page. */
  const costLevel = () =>
    page.$eval(`${panel('筹码')} canvas`, (canvas) => {
      // The colour is read as #rrggbb and cut into its parts: #336699 becomes 51, 102 and 153.
      const color = getComputedStyle(canvas).getPropertyValue('--chips-flat-bg-color')
      // A strip one pixel wide over the full height. Row y has its four bytes from 4 * y on, and
      // the view of 32-bit values below has one entry per row, so the index found is the row.
      const { data } = canvas.getContext('2d')!.getImageData(1, 0, 1, canvas.height)
      const wanted = [1, 3, 5].map((at) => parseInt(color.slice(at, at + 2), 16))
      // A row that lies between two pixels has its colour in both, thinned and rounded.
      const row = new Uint32Array(data.buffer).findIndex(
        (_, y) =>
          data[4 * y + 3]! > 50 &&
          wanted.every((value, part) => Math.abs(data[4 * y + part]! - value) < 8),
      )
      // NaN is never less than the limit, so the poll goes on until the row has been drawn.
      return row < 0 ? NaN : canvas.getBoundingClientRect().top + row
    })

  /** Where the chart's axis has that price: it writes its labels at their own levels. */
  const axisLevel = async (redraw: () => Promise<unknown>) => {
    const labels = await page.evaluateHandle(() => {
      const levels: [price: number, y: number][] = []
      const pen = CanvasRenderingContext2D.prototype
      const { fillText } = pen
      // Has to be a function with its own this, which is the context being drawn on.
      pen.fillText = function (text, x, y) {
        const { top, width } = this.canvas.getBoundingClientRect()
        // Keeps only numbers with two decimals at the right edge of the chart, where the axis
        // stands.
        if (this.canvas.closest('.chart-wrap') && /^\d+\.\d\d$/.test(text) && x > width - 70)
          levels.push([Number(text), top + y])
        fillText.call(this, text, x, y)
      }
      return { levels, end: () => (pen.fillText = fillText) }
    })
    await redraw()
    await page.waitForFunction(({ levels }) => levels.length > 2, {}, labels)
    const cost = Number(/平均成本\s*([\d.]+)/.exec(await textOf(panel('筹码')))![1])
    const near = await labels.evaluate(({ levels, end }, price) => {
      end()
      // Drops numbers far from the cost, such as those of another scale, and takes the newest two,
      // since a zoom may draw more than once. For a cost of 1400, labels between 700 and 2100
      // stay.
      return levels.filter(([each]) => Math.abs(each / price - 1) < 0.5).slice(-2)
    }, cost)
    const [[a, atA], [b, atB]] = near as [[number, number], [number, number]]
    // A straight line through both labels: with 1400 at 300 and 1300 at 400, a cost of 1350 lies
    // at 350.
    return atA + ((cost - a) * (atB - atA)) / (b - a)
  }

  await page.focus('.quote-page .chart-wrap')
  for (let zoom = 0; zoom < 2; zoom++) {
    const level = await axisLevel(() => page.keyboard.press('ArrowDown'))
    // The axis level is fixed by now, while the panel is read again until it has caught up.
    await expect.poll(async () => Math.abs((await costLevel()) - level)).toBeLessThan(6)
  }
})

it('opens news in the detached window, and an off-exchange fund with its profile', async () => {
  await show(share)
  await choose('关联基金')
  await click(`${panel('关联基金')} label::-p-text(场外基金)`)
  // Waits for the other kind of funds to be listed, or the double click could hit a row of the old
  // list.
  await expect.poll(() => textOf(`${panel('关联基金')} .grid-row`)).toMatch(/混合|联接/)
  await page.locator(`${panel('关联基金')} .grid-row .grid-cell:nth-child(3)`).click({ count: 2 })
  await expect.poll(() => textOf(panel('基金业绩'))).toMatch(/最新净值\d/)
  // The text has no gaps between captions and values, so the name is whatever stands between the
  // two captions.
  const manager = /基金经理(.+)基金公司/.exec(await textOf(panel('基金业绩')))![1]
  await choose('基金经理')
  await expect.poll(() => textOf(panel('基金经理'))).toContain(`姓名${manager}`)

  const detached = await terminal.page('newWindow')
  await show(share)
  await choose('公告')
  await click(`${panel('公告')} a`)
  const [title] = await textsOf(`${panel('公告')} a`)
  await (await guestOf(detached, '/bulletin/')).waitForSelector(`h1::-p-text(${title})`)
  // The detached window was in front, and the next test sends its keys to this page.
  await page.bringToFront()
})

it('pages through a list of charts, and remembers the periods of a grid', async () => {
  const view = '[data-code="10105"]'
  await terminal.openView('10101')
  await page.waitForSelector('.monitor .news-list a')
  await page.keyboard.down('Control')
  await page.keyboard.press('m')
  await page.keyboard.up('Control')
  const names = () => textsOf(`${view} .chart-title h2`)
  await expect.poll(names).toHaveLength(9)
  const first = await names()
  // A change rate in the title shows that quotes have come, not just names.
  await expect.poll(() => textOf(`${view} .chart-title`)).toMatch(/\d%/)
  await page.keyboard.press('PageDown')
  await expect.poll(async () => (await names()).filter((name) => first.includes(name))).toEqual([])
  await page.keyboard.press('PageUp')
  await expect.poll(names).toEqual(first)
  await click(`${view} button[title="图例"]`)
  await click(`${view} [aria-label="显示2行*2列"]`)
  // A smaller grid keeps the start of the same page: the first four of the nine.
  await expect.poll(names).toEqual(first.slice(0, 4))
  await page.keyboard.press('F8')
  await page.waitForSelector(`${view} .face[title="周线"]`)
  await page.keyboard.press('F5')
  await page.waitForSelector(`${view} .face[title="分时"]`)

  const grid = '[data-code="10106"]'
  const periods = async () =>
    (await textsOf(`${grid} .chart-cell > * > header`)).map((title) => /\((.+)\)/.exec(title)![1])
  async function shape(caption: string) {
    await click(`${grid} button[title="图例"]`)
    await click(`${grid} [aria-label="${caption}"]`)
  }
  await terminal.openView('10106')
  await shape('显示2行*2列')
  await click(`${grid} header button::-p-text(日线)`)
  await click(`${grid} li button[title="年线"]`)
  await shape('显示2行*3列')
  // The year chosen in the grid of four does not touch this shape, which has periods of its own.
  // Going back below must bring the year back.
  await expect.poll(periods).toEqual(['5分', '15分', '日线', '周线', '月线'])
  await shape('显示2行*2列')
  await expect.poll(periods).toEqual(['5分', '年线', '周线'])

  await page.locator(`${grid} .chart-cell:last-child .chart-wrap`).click({ button: 'right' })
  await page.locator('::-p-xpath(//button[normalize-space()="分析周期"])').hover()
  await click('::-p-xpath(//button[normalize-space()="120分"])')
  await expect.poll(periods).toEqual(['5分', '年线', '120分'])
})
