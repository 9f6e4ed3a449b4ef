/*
 * Drives the terminal through a browser page and checks what its market views show after clicks,
 * failed or late answers and a restart. The tests share one terminal and one page, which start()
 * sets up before the first test and again inside the last one. Selectors are built from a view's
 * code, so a table of the same name in another view does not match, and small readers turn the
 * matches into trimmed texts. Waiting goes through expect.poll, which repeats a reading until it
 * fits. A plain expect follows such a wait and states what must hold by then.
 */
import type { Page } from 'puppeteer-core'
import { afterAll, beforeAll, describe, expect, it } from 'vitest'
import { guestOf } from '../support/hands'
import { startTerminal, type Terminal } from '../support/terminal'

let terminal: Terminal
let page: Page

const view = (code: string) => `[role=tabpanel][data-code="${code}"]`
const panel = (code: string, name: string) => `${view(code)} section[aria-label="${name}"]`
const board = (code: string, name: string) => `${view(code)} .titled-panel[aria-label="${name}"]`

const texts = (selector: string) =>
  page.$$eval(selector, (found) => found.map((each) => each.textContent!.trim()))
const column = (table: string, nth: number) =>
  texts(`${table} .grid-row .grid-cell:nth-child(${nth})`)
/**
 * Columns count from 1 because the number goes into :nth-child, so the code is the second cell of
 * a row and the name the third.
 */
const codes = (table: string) => column(table, 2)
const names = (table: string) => column(table, 3)
const charted = (code: string) => texts(`${view(code)} .chart-title h2`)

const showTab = (code: string, name: string) =>
  page.locator(`${view(code)} [role=tab][title="${name}"]`).click()
const pick = (table: string, name: string) =>
  page.locator(`${table} .grid-cell::-p-text(${name})`).click()

/** Whether a board has rows, and all of them are members of a block. */
async function listsOnly(table: string, prod_code: string) {
  // The page's own API supplies the members, and their keys are cut to six characters to compare
  // with the codes on the screen. The function given to evaluate runs in the browser, so the query
  // has to be passed as an argument.
  const members = await page.evaluate(
    async (query) => Object.keys(await zuf.api.fin.block.sort(query)).map((key) => key.slice(0, 6)),
    { prod_code, fields: 'prod_code' },
  )
  const shown = await codes(table)
  // An empty table would satisfy every(), so at least four rows are required. The check goes one
  // way: members that have no row on the screen do not matter.
  return shown.length > 3 && shown.every((code) => members.includes(code))
}

/**
 * Without a home the terminal starts with none given; the last test passes the home of the
 * terminal it has stopped, to find its saved choice again.
 */
async function start(home?: string) {
  terminal = await startTerminal({ home })
  // All rows keep their places.
  await terminal.control('clock', { time: '20261225103000', speed: '0' })
  page = await terminal.page('index')
  await page.setViewport({ width: 1366, height: 728 })
  await terminal.signIn()
}

beforeAll(() => start())
// The variable is read when the hook runs, so this stops the terminal of the restart and not the
// one that beforeAll started.
afterAll(() => terminal.stop())

describe('home', () => {
  const ownNews = async () => (await texts(`${panel('10000', '新闻')} a`)).join()

  it('charts any choice, while the news of a security follow the watch list alone', async () => {
    await expect.poll(() => charted('10000')).toEqual(['贵州茅台'])
    await expect.poll(ownNews).toContain('贵州茅台')
    await pick(board('10000', '沪深京市场'), '北证50')
    await expect.poll(() => charted('10000')).toEqual(['北证50'])
    // The chart has already moved to the index at this point, so news that followed the chart
    // would have begun to change. The stock's name must still be there.
    expect(await ownNews()).toContain('贵州茅台')

    await pick(board('10000', '自选股'), '招商银行')
    await expect.poll(() => charted('10000')).toEqual(['招商银行'])
    await expect.poll(ownNews).toContain('招商银行')
    expect(await texts(`${board('10000', '沪深京市场')} .grid-row.active`)).toEqual([])
  })

  it('shows the change rates of indices and sectors in a small window', async () => {
    for (const table of [board('10000', '沪深京市场'), board('10000', '板块指数')]) {
      await expect.poll(async () => (await column(table, 5))[0]).toMatch(/^-?\d+\.\d\d$/)
      // Runs in the browser. The distance from the cell's right edge to that of its section is
      // positive only if the rate ends inside the section, so a cut-off column gives zero or less.
      const roomLeft = (rate: Element) =>
        rate.closest('section')!.getBoundingClientRect().right - rate.getBoundingClientRect().right
      expect(await page.$eval(`${table} .grid-cell:nth-child(5)`, roomLeft)).toBeGreaterThan(0)
    }
  })

  it('opens a headline in the detached window', async () => {
    const news = board('10000', '沪深快讯')
    await expect.poll(async () => (await column(news, 1))[0]).toMatch(/^10:\d\d$/)
    const [title = ''] = await column(news, 2)
    const detached = await terminal.page('newWindow')
    await pick(news, title)
    const article = await guestOf(detached, 'id=news-')
    await article.waitForSelector(`h1::-p-text(${title})`)
    // The article opened in another window, and the tests that follow click in this page again.
    await page.bringToFront()
  })
})

describe('Shanghai and Shenzhen', () => {
  const chosenTabs = () => texts(`${view('10300')} [role=tab][aria-selected=true]`)

  it('lists the members of a sector under its name, however it was picked', async () => {
    await terminal.openView('10300')
    await expect.poll(() => charted('10300')).toEqual(['上证指数'])

    for (const [tab, index] of [
      ['申万三级行业', 1],
      ['概念', 2],
    ] as const) {
      await showTab('10300', tab)
      const sectors = board('10300', tab)
      // The index counts from 0, so 1 means the second row. Waiting for a code that begins with
      // 801 or 885 keeps the test from reading rows before the sectors have come.
      await expect.poll(async () => (await codes(sectors))[index]).toMatch(/^8(01|85)/)
      const [code, name] = [(await codes(sectors))[index]!, (await names(sectors))[index]!]
      await pick(sectors, code)
      await expect.poll(() => listsOnly(board('10300', name), `${code}.VEPUHS`)).toBe(true)
      await expect.poll(() => charted('10300')).toEqual([name])
      expect(await chosenTabs()).toContain(name)
      // The chart shows the sector itself, so no row among its members may be marked.
      expect(await texts(`${board('10300', name)} .grid-row.active`)).toEqual([])
    }

    await page.locator(`${view('10300')} .tab:has([title=地域]) .catalog button`).click()
    await page.locator('.catalog .content ::-p-text(上海)').click()
    await expect.poll(() => listsOnly(board('10300', '上海'), '882002.VEPUHS')).toBe(true)
  })

  it('stays with the second of two tabs when the answer for the first is late', async () => {
    const late = { path: '/report/query', kind: 'late', delay: '3000' }
    await terminal.control('trouble', late)
    // The wait is set up before the clicks, so the answer cannot pass unnoticed. It is recognised
    // by the body of its request.
    const answered = page.waitForResponse(
      (response) => !!response.request().postData()?.includes('1101100'),
    )
    await showTab('10300', '北交所')
    await showTab('10300', '科创板')
    // The list is judged after the late answer has come in; before that, a first tab that
    // overwrites the second would go unseen.
    await answered
    await terminal.control('trouble')
    await expect.poll(() => listsOnly(board('10300', '科创板'), 'X00032.XI.VEPUHS')).toBe(true)
  })

  it('says that the distribution failed, and counts the market when it is tried again', async () => {
    const distribution = panel('10315', '美股涨跌分布')
    // Set before the view opens, so that its first load is the one that fails.
    await terminal.control('trouble', { path: '/quote/v2/market_chg_diagram', kind: 'fail' })
    await terminal.openView('10315')
    await page.waitForSelector(`${distribution} ::-p-text(未能加载)`)
    await terminal.control('trouble')
    await page.locator(`${distribution} button`).click()
    await expect
      .poll(async () => (await texts(`${distribution} p span`)).join())
      .toMatch(/^上涨 \d{2,3},下跌 \d{2,3}$/)
  })
})

describe('other indices', () => {
  // Opens the view by publishing a message inside the page, not by a click, because the parameter
  // is what the test varies.
  const open = (functionParam: string) =>
    page.evaluate(
      (params) => zuf.api.platform.publish('vyr/main/tab/create', { code: '10702', params }),
      { functionParam },
    )
  const titles = () => texts('.tabbar-show-tab [role=tab] span')
  const constituents = board('10702', '指数成分')
  const highlighted = (table: string) => texts(`${table} .grid-row.active .grid-cell:nth-child(3)`)

  it.each([
    ['HK', '恒生指数', /^HSI$/, /^0\d{4}$/],
    ['SZ', '深证指数', /^399\d{3}$/, /^[03]\d{5}$/],
    ['CNI', 'Brisa指数', /^989001$/, /^\d{6}$/],
  ])('follows the parameter %s with title, lists and charts', async (code, name, index, share) => {
    await open(code)
    const indices = board('10702', name)
    await expect.poll(titles).toContain(name)
    await expect.poll(() => codes(indices)).toContainEqual(expect.stringMatching(index))
    await expect.poll(async () => (await codes(constituents))[0]).toMatch(share)
    await expect
      .poll(async () => {
        // One marked row from each table, in the order of the charts. The length has to be checked
        // too: with nothing marked and nothing charted, both joins would give an empty string and
        // the comparison would hold.
        const chosen = [...(await highlighted(indices)), ...(await highlighted(constituents))]
        return chosen.length === 2 && chosen.join() === (await charted('10702')).join()
      })
      .toBe(true)
  })

  it('keeps the sub-list from one family to the next, where that has it', async () => {
    await showTab('10702', '上证指数')
    await showTab('10702', '行业指数')
    await showTab('10702', '中证指数')
    await expect.poll(async () => (await charted('10702'))[0]).toBe('中证能源')
    await expect.poll(() => listsOnly(constituents, '930704.CSI')).toBe(true)

    // The same family is entered a second time from another sub-list. Its first chart is now 中证200
    // and not 中证能源, so its own earlier state does not decide what it shows.
    await showTab('10702', '深证指数')
    await showTab('10702', '综合指数')
    await showTab('10702', '中证指数')
    await expect.poll(async () => (await charted('10702'))[0]).toBe('中证200')
  })
})

it('shows the chosen index with the counts of its members, also after a restart', async () => {
  const header = `${view('10300')} .index-chart header`
  await terminal.openView('10300')
  await page.locator(`${header} button`).click()
  await page.locator(`${header} [title=深证成指]`).click()
  // The panel bears the name of the chosen index, so its appearance shows that the choice has
  // taken effect before the terminal is stopped.
  await page.waitForSelector(panel('10300', '深证成指'))

  await terminal.stop()
  await start(terminal.home)
  await terminal.openView('10300')
  await expect.poll(() => texts(`${header} button`)).toEqual(['深证成指'])
  // Adds up the counts in the header: texts such as 300, 20 and 180 would give 500. While there
  // are none the sum is 0, and the poll goes on.
  await expect
    .poll(async () => (await texts(`${header} dd`)).reduce((sum, count) => sum + Number(count), 0))
    .toBe(500)
})
