/*
 * Opens the bond views in a running terminal and checks their filters, lists, charts and the pages
 * they lead to, by the text on the screen and by the requests and codes that the backend and the
 * page report. All tests share one terminal, account and backend, whose clock stands still unless
 * a test moves it. Failures and prices are set through backend controls, always before the step
 * that should show them.
 */
import type { Page } from 'puppeteer-core'
import { afterAll, afterEach, beforeAll, expect, it } from 'vitest'
import { startBackend } from '@/backend'
import type { LoggedCall } from '@/backend/control/trouble'
import { inDialog } from '../support/hands'
import { watchHeldCodes } from '../support/heldCodes'
import { startTerminal, type Terminal } from '../support/terminal'

let terminal: Terminal
let page: Page
let backend: Awaited<ReturnType<typeof startBackend>>

const WITHOUT_VALUATIONS = '13800000006'
const [EXCHANGE, DEALS, MAKERS] = ['交易所债券', '全市场成交', '做市报价']

async function start(home?: string) {
  terminal = await startTerminal({ home, backend })
  page = await terminal.signIn({ loginName: WITHOUT_VALUATIONS })
  await page.setViewport({ width: 1440, height: 900 })
}

beforeAll(async () => {
  // With speed 0 the time stays at 14:30, which the times expected in the tests below rely on.
  backend = await startBackend({ date: 20261225, clock: '14:30', speed: 0 })
  await start()
})
// Ends any trouble that a test has set, also when it failed halfway, so that the next one starts
// with a working service.
afterEach(() => terminal.control('trouble'))
afterAll(async () => {
  await terminal.stop()
  await backend.close()
})

const section = (name: string) => `section[aria-label="${name}"]`
const click = (selector: string) => page.locator(selector).click()
const press = (caption: string) => click(`.bond-filter button ::-p-text(${caption})`)
const tab = (code: string, name: string) => `[data-code="${code}"] [role=tab][title="${name}"]`
/**
 * Rows count from 1 here, without the header: the row at index 18 of rowsOf is cell 19.
 */
const cell = (name: string, row: number) =>
  `${section(name)} .grid-row:nth-child(${row}) > :nth-child(2)`
const sortBy = (name: string, caption: string) =>
  click(`${section(name)} [role=columnheader] ::-p-text(${caption})`)

/** The rows in sight, by their captions. */
const rowsOf = (name: string) =>
  page.$$eval(`${section(name)} [role=row]`, ([header, ...rows]) =>
    rows.map((row): Record<string, string> =>
      Object.fromEntries(
        [...row.children].map((one, i) => [header!.children[i]!.textContent, one.textContent]),
      ),
    ),
  )
/**
 * Covers only the rows present on the page, not the whole list. A caption that is not there gives
 * undefined for each row.
 */
const columnOf = async (name: string, caption: string) =>
  (await rowsOf(name)).map((row) => row[caption]!)
/**
 * Keeps the order of first appearance, so the first entry is the class of the top row.
 */
const classesShown = async () => [...new Set(await columnOf(EXCHANGE, '债券类型'))]

async function toggle(selector: string, option: string) {
  const face = `[role=group][aria-label="${selector}"] .face`
  await click(face)
  // The panel slides open.
  await page.$eval('.choices.floating', (panel) => panel.getAnimations()[0]?.finish())
  await click(`.choices.floating ::-p-text(${option})`)
  // The panel stays open for further choices, so a second click on the face closes it.
  await click(face)
}

/** The hidden page takes its next security before its tab comes to the front: what is opened between goes behind it. */
const showsQuotesOf = (name: string) =>
  page.waitForSelector(`.quote-page strong[title="${name}"]`, { visible: true })

const closeTab = () =>
  page.evaluate(() => zuf.api.platform.publish('vyr/main/tab/closeActive', { windowId: zuf.id }))

async function closeAnswering(answer: string) {
  await closeTab()
  await page.waitForSelector('::-p-text(是否保存当前组合筛选条件？)')
  // Matches the button by its whole name. A search by text for 保存 would also find 不保存.
  await click(`[role=dialog] ::-p-aria(${answer}[role="button"])`)
  await page.waitForSelector('.bond-filter', { hidden: true })
}

it('keeps a combination through a restart, and asks about its edits before closing', async () => {
  await terminal.openView('10210')
  await expect.poll(classesShown).toEqual(['国债'])
  await press('新建')
  await inDialog(page, '新建').press('确定')
  await page.waitForSelector(`${tab('10210', '组合1')}[aria-selected=true]`)
  await toggle('债券类型', 'ABS')
  await toggle('所属地区', '四川')
  await press('查询')
  await expect.poll(classesShown).toEqual(['ABS'])
  await press('保存')
  // Remembers the codes found, which have to come back after the restart without pressing 查询,
  // since the combination was saved.
  const found = await columnOf(EXCHANGE, '代码')

  await terminal.stop()
  await start(terminal.home)
  await terminal.openView('10210')
  await expect.poll(() => columnOf(EXCHANGE, '代码')).toEqual(found)
  await page.waitForSelector('[aria-label=所属地区] .face[title=四川]')

  // Both rounds make the same edit without searching, which is enough to be asked. Discarded, it
  // leaves ABS as the class of the top row; saved, it brings 地方债 there.
  for (const [answer, first] of [
    ['不保存', 'ABS'],
    ['保存', '地方债'],
  ]) {
    await toggle('债券类型', '地方债')
    await closeAnswering(answer!)
    await terminal.openView('10210')
    await expect.poll(async () => (await classesShown())[0]).toBe(first)
  }

  // What is removed is not asked about, and so does not come back.
  await toggle('债券类型', '公司债')
  await page.locator(tab('10210', '组合1')).click({ button: 'right' })
  await click('::-p-text(删除组合)')
  await inDialog(page, '提示').press('确定')
  await expect.poll(classesShown).toEqual(['国债'])
  // Uses closeTab and not closeAnswering, because no question may come up although 公司债 was never
  // saved.
  await closeTab()
  await page.waitForSelector('.bond-filter', { hidden: true })
})

it('says that a search has failed, locks two columns, sorts by code and narrows by year', async () => {
  // Set before the view opens, so that the choices of the filter and the list of bonds both fail
  // in their first loading.
  await terminal.control('trouble', { path: '/report/query', kind: 'fail' })
  await terminal.openView('10210')
  await page.waitForSelector('[aria-label=所属行业] .face[title^=未能加载]')
  await page.waitForSelector(`${section(EXCHANGE)} ::-p-text(债券列表未能加载)`)
  await terminal.control('trouble')
  // Presses one retry button only. The list has to fill, and 所属行业 has to offer its choices further
  // down as well.
  await click('[data-load-state=failed] button')
  await expect
    .poll(async () => (await rowsOf(EXCHANGE))[0])
    .toMatchObject({
      名称: expect.stringContaining('国债'),
      票面利率: expect.stringMatching(/^\d\.\d{4}$/),
      中债估值: '--',
    })
  const headers = (css: string) =>
    page.$$eval(`${section(EXCHANGE)} [role=columnheader]${css}`, (all) =>
      all.map(({ textContent }) => textContent),
    )
  // The account lacks the right to these two columns: their headers carry a lock, and the
  // valuation is shown as '--' in the row above.
  expect(await headers('[title^=无权限]:has(.lock)')).toEqual(['中债估值', '中证隐含评级'])
  expect(await headers('.sortable')).toEqual(['代码'])
  await click('[aria-label=所属行业] .face')
  await page.waitForSelector('.choices.floating ::-p-text(建筑装饰)')

  await sortBy(EXCHANGE, '代码')
  await expect.poll(async () => (await columnOf(EXCHANGE, '代码'))[0]).toMatch(/^189/)

  await click('input[placeholder=结束年份]')
  await click('.el-popper[aria-hidden=false] .el-year-table ::-p-text(2021)')
  await press('查询')
  // A name begins with the year of its issue.
  const newest = async () =>
    Math.max(...(await columnOf(EXCHANGE, '名称')).map((name) => parseInt(name)))
  // parseInt stops at the first character that is no digit, so a name starting with 21 gives 21.
  // An empty list gives -Infinity, and the poll goes on.
  await expect.poll(newest).toBe(21)
  await terminal.picture('exchange bonds', page)
  await closeTab()
})

it('scrolls over the border of two pages, and opens a bond with its page as the list', async () => {
  // Watches from before the view opens, so that the codes it takes at first are known, too.
  const { held, stop } = await watchHeldCodes(page)
  await terminal.openView('10211')
  await expect.poll(async () => (await columnOf('X-bond报价', '时间'))[0]).toBe('14:15')
  await click(tab('10211', MAKERS))
  await expect.poll(async () => (await columnOf(MAKERS, '买方机构'))[0]).toMatch(/行$|证券$/)

  // Lists the page numbers asked for so far, in order. A call without a Page adds nothing, as
  // flatMap drops the empty list.
  const pagesAsked = async () =>
    (await terminal.control<LoggedCall[]>('log', { path: '/report/query' })).flatMap(
      ({ params }) => (params.Page as { PageNo: number } | undefined)?.PageNo ?? [],
    )
  await sortBy(DEALS, '收益率')
  // Waits for the sorted rows, so that the request for them is already in the count taken next.
  await expect.poll(async () => Number((await columnOf(DEALS, '收益率'))[0])).toBeGreaterThan(4)
  const before = (await pagesAsked()).length
  await click(cell(DEALS, 1))
  const numbers = () => columnOf(DEALS, '')
  // Goes quickly up to about row 180 and then in single steps, so that the border after row 200 is
  // not jumped over. It stops with 200 third from the end, which makes 201 and 202 of the second
  // page the last rows in sight.
  while (Number((await numbers()).at(-1)) < 180) await page.keyboard.press('PageDown')
  // The rows of the next page have no numbers before they have come.
  while ((await numbers()).at(-3) !== '200') await page.keyboard.press('ArrowDown')
  await expect.poll(numbers).toContain('202')
  await expect.poll(() => columnOf(DEALS, '收益率')).not.toContain('--')
  const rows = await rowsOf(DEALS)
  const yields = rows.map((row) => Number(row.收益率))
  // Compares with a sorted copy: yields have to fall throughout, also across the border.
  expect(yields).toEqual(yields.toSorted((a, b) => b - a))
  // The second page must have been asked for exactly once, however many steps the scrolling took.
  expect((await pagesAsked()).slice(before)).toEqual([2])
  // Codes are held for exactly the rows in sight, so those scrolled past have to be given up. Both
  // sides are sorted, as their order does not matter.
  await expect
    .poll(() =>
      Object.keys(held())
        .filter((key) => key.includes('.T.'))
        .sort(),
    )
    .toEqual(rows.map(({ 代码 }) => `CN${代码}.T.BONDCFES`).sort())
  await stop()

  // These are the last two rows, 201 and 202. Opening the first and pressing PageDown has to lead
  // to the second, which shows that the quote page goes on through the board's list.
  const [opened, next] = rows.slice(-2)
  await page.locator(cell(DEALS, rows.length - 1)).click({ count: 2 })
  await showsQuotesOf(opened!.名称!)
  // The yield may stand in the dd itself or in an element inside it, so both are searched.
  await page.waitForSelector(
    `.quote-page dd ::-p-text(${opened!.收益率}), .quote-page dd::-p-text(${opened!.收益率})`,
  )
  await page.keyboard.press('PageDown')
  await showsQuotesOf(next!.名称!)

  // Quotes lead to the bond's deals.
  await terminal.openView('10211')
  const [top, below] = await rowsOf(MAKERS)
  await click(cell(MAKERS, 1))
  // F1 opens the deals of the bond just clicked. After coming back, ArrowDown has to go on from
  // that row, so F2 opens the one below.
  await page.keyboard.press('F1')
  await page.waitForSelector(`[data-code="10104"] ::-p-text(${top!.名称})`)

  // The board has its keys again without a click.
  await terminal.openView('10211')
  await page.keyboard.press('ArrowDown')
  await page.keyboard.press('F2')
  await page.waitForSelector(`[data-code="10102"] ::-p-text(${below!.名称})`)
})

it('charts the selected forward, and nothing under a list that has failed', async () => {
  await terminal.openView('10310')
  await page.waitForSelector(`${section('国开10年2703')} canvas`)
  await click('[data-code="10310"] [role=tab]::-p-text(5年期农发债)')
  // The other tab has a list of its own, and its first contract is charted without a click.
  await expect
    .poll(() => columnOf('标准债券远期', '合约代码'))
    .toEqual(['ADBC5_2703', 'ADBC5_2706'])
  await page.waitForSelector(`${section('农发5年2703')} canvas`)
  await page.locator(cell('标准债券远期', 2)).click({ count: 2 })
  await showsQuotesOf('农发5年2706')

  await terminal.control('trouble', { path: '/quote/v1/sort', kind: 'fail' })
  await terminal.openView('10310')
  await click(tab('10310', '债券远期'))
  await page.waitForSelector(`${section('债券远期')} [data-load-state=failed]`)
  // Looks through the whole view, so no chart may remain from the list shown before the failure.
  expect(await page.$('[data-code="10310"] canvas')).toBeNull()
  await terminal.control('trouble')
  await click('[data-load-state=failed] button')
  // One price has to reach both the row and the chart, and both write 101.5 with four decimals.
  await terminal.control('price', { code: 'BF0007.BONDCFES', price: '101.5' })
  await expect.poll(async () => (await columnOf('债券远期', '最新净价'))[0]).toBe('101.5000')
  await page.waitForSelector('[data-code="10310"] .kline-trend-chart ::-p-text(101.5000)')
})

it('shows a lending fee in its row, on the curve and in its ticks, and opens its page', async () => {
  await terminal.openView('10312')
  await page.waitForSelector(`${section('费率走势')} ::-p-text(债券借贷隔夜)`)
  // Sets a fee for the last row only. L9M, just above it, shows how a row without one looks:
  // dashes, and the previous trading day as its date.
  await terminal.control('price', { code: 'L1Y.BONDCFES', price: '0.9' })
  await expect
    .poll(async () => (await rowsOf('债券借贷')).slice(-2))
    .toMatchObject([
      { 交易品种: 'L9M', 最新费率: '--', 时间: '--', 上交易日期: '2026-12-24' },
      { 交易品种: 'L1Y', 最新费率: '0.9000', 时间: '14:29' },
    ])
  // The charts come only now: each takes one tick a second, and the clock stands.
  await click(cell('债券借贷', 11))
  for (const chart of ['多期限图', '费率走势'])
    await page.waitForSelector(`${section(chart)} ::-p-text(0.9000)`)
  await page.locator(cell('债券借贷', 11)).click({ count: 2 })
  await showsQuotesOf('债券借贷1年')
})

it("has the terms of the exchanges' new day", async () => {
  await terminal.openView('10210')
  // Gives NaN while there are no rows, which is not greater than 0, so the poll below waits for
  // the list.
  const yearsLeft = async () => parseFloat((await columnOf(EXCHANGE, '剩余期限'))[0] ?? '')
  await expect.poll(yearsLeft).toBeGreaterThan(0)
  const before = await yearsLeft()
  // Moves the clock first, so that the reset of the two exchanges finds the new date. The open
  // view has to show the shorter term by itself. The clock stays there, so a test that relies on
  // 14:30 has to come before this one.
  await terminal.control('clock', { time: '20261228100000', speed: '0' })
  await terminal.control('reset', { markets: 'XSHG,XSHE' })
  await expect.poll(yearsLeft).toBeLessThan(before)
})
