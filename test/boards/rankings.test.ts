import type { Page } from 'puppeteer-core'
import { afterAll, beforeAll, describe, expect, it } from 'vitest'
import { startTerminal, type Terminal } from '../support/terminal'

let terminal: Terminal
let page: Page

const view = (code: string) => `[role=tabpanel][data-code="${code}"]`

const texts = (selector: string) =>
  page.$$eval(selector, (found) => found.map((each) => each.textContent!.trim()))
const rowsOf = (selector: string) =>
  page.$$eval(selector, (rows) =>
    rows.map((row) => Array.from(row.children, (cell) => cell.textContent!.trim())),
  )
const hasFigure = (cells: string[] = []) => cells.slice(3).some((text) => /\d/.test(text))
const shows = (code: string) => page.waitForSelector(view(code), { visible: true })

beforeAll(async () => {
  terminal = await startTerminal()
  await terminal.control('clock', { time: '20261225103500', speed: '1' })
  page = await terminal.signIn()
})
afterAll(() => terminal.stop())

describe('rankings', () => {
  const ranking = (title: string) => `${view('10201')} section[aria-label=${title}]`
  const gainers = ranking('今日涨幅排名')
  const highlighted = () => rowsOf(`${view('10201')} .grid-row.active`)
  const ask = (currPlate: string) =>
    page.evaluate(
      (params) => zuf.api.platform.publish('vyr/main/tab/create', { code: '10201', params }),
      { currPlate },
    )

  it('never shows the late answers of a former plate', async () => {
    await terminal.openView('10201')
    await expect.poll(async () => (await rowsOf(`${gainers} .grid-row`))[0]?.[4]).toMatch(/\d%$/)
    await terminal.picture('rankings', page)
    await terminal.control('trouble', { path: '/quote/v1/sort', kind: 'held' })
    await ask('创业板')
    await expect.poll(() => texts(`${view('10201')} .grid-row`)).toEqual([])
    await page.locator(`${view('10201')} .plate`).click()
    await page.locator('.floating ::-p-text(科创板)').click()
    expect(await texts(`${view('10201')} h1`)).toEqual(['综合排名-科创板'])
    await terminal.control('trouble')
    await terminal.control('release')
    const beginnings = async () =>
      new Set((await rowsOf(`${view('10201')} .grid-row`)).map(([, code]) => code!.slice(0, 2)))
    await expect.poll(beginnings).toEqual(new Set(['68']))
  })

  it('has one highlight, which goes round the whole ranking and leads to the quote page', async () => {
    await page.locator(`${ranking('今日振幅排名')} .grid-row`).click()
    await page.locator(`${gainers} .grid-row`).click()
    await expect.poll(highlighted).toHaveLength(1)
    await terminal.control('clock', { time: '20261225103600', speed: '0' })
    await page.locator(`${gainers} .grid-row`).click()
    await page.keyboard.press('ArrowUp')
    await expect.poll(async () => Number((await highlighted())[0]?.[0])).toBeGreaterThan(200)
    await page.keyboard.press('ArrowDown')
    await expect.poll(async () => (await highlighted())[0]?.[0]).toBe('1')

    const [[, , name] = []] = await highlighted()
    await page.keyboard.press('F5')
    await page.waitForSelector(`.stock-title ::-p-text("${name}")`)
    await terminal.control('clock', { time: '20261225103700', speed: '1' })
  })
})

describe('the commodity board', () => {
  const board = view('10202')
  const rows = () => rowsOf(`${board} .grid-row`)
  const selected = async () => (await rowsOf(`${board} .grid-row.active`))[0]
  const tabs = `${board} .strip:last-child > .tab`
  const subTabs = `${board} .strip:not(:last-child) > .tab`
  /** Chooses a tab, also one behind "更多". */
  const choose = (strip: string, name: string) =>
    page.$eval(`${strip}[title="${name}"]`, (tab) => (tab as HTMLElement).click())

  it('has live rows in every tab and every page, and their charts', async () => {
    await terminal.openView('10202')
    await expect.poll(() => texts(tabs)).toHaveLength(17)
    for (const tab of await texts(tabs)) {
      await choose(tabs, tab)
      await expect.poll(async () => hasFigure(await selected()), { message: tab }).toBe(true)
      const pages = tab.endsWith('商品指数') ? await texts(subTabs) : []
      for (const subTab of pages) {
        await choose(subTabs, subTab)
        await expect.poll(async () => hasFigure(await selected()), { message: subTab }).toBe(true)
      }
      const [, , name] = (await selected())!
      await expect.poll(() => texts(`${board} .chart-title > *`)).toContain(name)
    }
  })

  it("jumps to a variety's main contract, also from a sorted board", async () => {
    await choose(tabs, '大商所')
    await expect.poll(selected).toContain('豆粕主力合约')
    await page.locator(`${board} .px_change_rate`).click()
    await expect.poll(async () => (await rows())[0]).not.toContain('豆粕主力合约')
    await choose(subTabs, '铁矿')
    await expect.poll(async () => (await rows())[0]).toContain('铁矿主力合约')
    await expect.poll(() => texts(`${board} .chart-title > *`)).toContain('铁矿主力合约')
    await terminal.picture('commodity board', page)
    await page.keyboard.press('F2')
    await shows('10102')
  })

  it('empties after a failure, and loads on a second try', async () => {
    await terminal.openView('10202')
    await terminal.control('trouble', { path: '/quote/v1/sort', kind: 'fail' })
    await choose(tabs, '郑商所')
    await page.waitForSelector(`${board} [data-load-state=failed]`)
    expect(
      [await rows(), await texts(subTabs), await texts(`${board} .chart-title`)].flat(),
    ).toEqual([])
    await terminal.control('trouble', {})
    await page.locator(`${board} [data-load-state=failed] button`).click()
    await expect.poll(selected).toContain('PTA主力合约')
  })
})

it.each([
  ['10204', /^\d{5}/],
  ['10203', /^[29]00\d{3}/],
])('shows each share of %s beside its twin, in row and charts', async (code, twinCode) => {
  await terminal.openView(code)
  await page.locator(`${view(code)} .grid-row:nth-child(3) .grid-cell`).click()
  const row = async () => (await rowsOf(`${view(code)} .grid-row.active`))[0] ?? []
  await expect
    .poll(async () => {
      const [cells, charts] = await Promise.all([row(), rowsOf(`${view(code)} .chart-title`)])
      const [own, twin] = charts.map(([, , price = '']) => cells.indexOf(price))
      return charts[0]?.[1] === cells[1] && own! > 0 && twin! > own!
    })
    .toBe(true)
  expect(await row()).toContainEqual(expect.stringMatching(twinCode))
  await terminal.picture(`twins ${code}`, page)
})
