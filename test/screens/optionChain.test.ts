/*
 * Checks the screens for options, London's quotes and linked contracts in one terminal whose clock
 * runs at first, with attention to which codes the page holds while tables scroll. The watcher is
 * attached to the page before sign-in, and held() is called afresh at each reading. Selectors
 * start from the tab panel that is not hidden, so they follow whichever view was opened last.
 * Several tests build on the state that the one before leaves behind, such as the tab, the
 * underlying or the selection, so their order matters.
 */
import { join } from 'node:path'
import { utils } from '@e965/xlsx'
import type { Page } from 'puppeteer-core'
import { afterAll, beforeAll, describe, expect, it } from 'vitest'
import { watchHeldCodes } from '../support/heldCodes'
import { startTerminal, type Terminal } from '../support/terminal'
import { writtenSheet } from '../support/writtenSheet'

let terminal: Terminal
let page: Page
let held: () => Record<string, number>

beforeAll(async () => {
  terminal = await startTerminal()
  await terminal.control('clock', { time: '20261225103500', speed: '1' })
  ;({ held } = await watchHeldCodes(await terminal.page('index')))
  page = await terminal.signIn()
  await page.setViewport({ width: 1366, height: 728 })
})
afterAll(() => terminal.stop())

const click = (selector: string) => page.locator(selector).click()
const texts = (selector: string) =>
  page.$$eval(selector, (all) => all.map((each) => each.textContent!.trim()))

/**
 * Matches the panel whose inline style does not contain the word none, so a view kept in the
 * background is left out.
 */
const shown = '[role=tabpanel]:not([style*=none])'
const chartTitles = () => texts(`${shown} .chart-title > :first-child`)

/**
 * Finds a column by its caption, so the tests do not depend on its position. The index counts from
 * 0 and :nth-child from 1, hence the added 1. An unknown caption gives -1 and thus :nth-child(0),
 * which matches nothing, so the result is an empty list. The last parameter narrows the rows, as
 * '.active' does.
 */
async function column(table: string, caption: string, rows = '') {
  const index = (await texts(`${table} [role=columnheader]`)).indexOf(caption)
  return texts(`${table} .grid-row${rows} > :nth-child(${index + 1})`)
}

/**
 * Opens the list of a box, clicks the labels and closes it again. A click toggles: a label that is
 * ticked already loses its tick.
 */
async function tick(box: string, ...labels: string[]) {
  await click(`${box} .face`)
  for (const label of labels) await click(`${box} .el-checkbox ::-p-text(${label})`)
  await click(`${box} .face`)
}

/** A first turn of the wheel may only take the selection to the last row in sight. */
async function scrollDown(table: string, caption: string) {
  const [top] = await column(table, caption)
  await page.hover(`${table} .grid-cell`)
  await expect
    .poll(async () => {
      const names = await column(table, caption)
      // The wheel turns only while the first row is still the old one, so the table stops soon
      // after it has moved. The name returned was read before the turn, and a change shows in the
      // next round.
      if (names[0] === top) await page.mouse.wheel({ deltaY: 100 })
      return names[0]
    })
    .not.toBe(top)
  // Rows that have just come into sight may still be loading; the callers compare codes and charts
  // right afterwards.
  await page.waitForNetworkIdle({ idleTime: 300 })
}

describe('the option screen', () => {
  const chain = `${shown} .option-chain`
  const [calls, puts] = [`${chain} .side:first-child`, `${chain} .t-quote > .side:last-child`]
  const tab = (name: string) => click(`${shown} [role=tab][title=${name}]`)
  // Keeps the part before a market suffix that ends in -O, so a key 'A.B-O' gives 'A'. Keys of
  // another form give an empty list, which flatMap drops; the underlying's code is thus not
  // counted.
  const heldOptions = () =>
    Object.keys(held()).flatMap((key) => /^(.+)\.\w+-O$/.exec(key)?.[1] ?? [])
  const inSight = async () => [...(await column(calls, '代码')), ...(await column(puts, '代码'))]

  beforeAll(() => terminal.openView('10306'))

  it('holds the options in sight and those of its charts, wherever the user scrolls', async () => {
    await expect
      .poll(chartTitles)
      .toEqual([
        '沪深300',
        expect.stringContaining('沪深300购1月'),
        expect.stringContaining('沪深300沽1月'),
      ])
    const top = await inSight()
    await expect.poll(() => texts(`${chain} .side .grid-row.active`)).toHaveLength(2)
    // Nothing is added for the charts, because the call and the put they show are themselves among
    // the rows in sight. The copy is sorted, since the original order of top is needed below.
    await expect.poll(() => heldOptions().sort()).toEqual([...top].sort())

    await scrollDown(puts, '代码')
    // The put's chart has followed the wheel.
    const scrolled = [...(await inSight()), top[0]!]
    await expect.poll(() => heldOptions().sort()).toEqual(scrolled.sort())
    await expect.poll(() => column(calls, '历史波动率%')).not.toContain('--')
  })

  it('exports figures for rows that were never in sight', async () => {
    const path = join(terminal.home, 'puts.xlsx')
    // The answer is prepared before the menu is used, so that it is ready when the export asks for
    // a path.
    terminal.answerDialogs(path)
    await page.locator(`${puts} .grid-cell`).click({ button: 'right' })
    await page.locator('.rightMenuBox ::-p-text(数据导出)').hover()
    await click('.rightMenuBox ::-p-text(导出所有数据)')
    // With raw set to false the cells come as formatted text, which the patterns for code and
    // DELTA need.
    const rows = utils.sheet_to_json<Record<string, string>>(await writtenSheet(path), {
      raw: false,
    })
    // More rows than the table shows prove that the file goes beyond the screen. The last row is
    // then examined, as it is the farthest from those in sight.
    expect(rows.length).toBeGreaterThan((await column(puts, '代码')).length)
    expect(Object.values(rows.at(-1)!)).not.toContain('--')
    expect(rows.at(-1)).toMatchObject({
      代码: expect.stringMatching(/^IO2706-P-/),
      DELTA: expect.stringMatching(/^-0\.\d{4}$/),
    })
  })

  it('begins every tab with its first underlying, and says when a market fails', async () => {
    await click(`${shown} .quote-board-table ::-p-text(中证1000)`)
    await expect.poll(inSight).toContainEqual(expect.stringMatching(/^MO2701-C-/))
    await terminal.control('trouble', { path: '/quote/v1/underlying_query', kind: 'fail' })
    await tab('郑商所期权标的')
    await page.waitForSelector(`${shown} ::-p-text(列表未能加载)`)
    await terminal.control('trouble')
    await click(`${shown} ::-p-text(重试)`)
    await expect.poll(async () => (await chartTitles())[0]).toBe('白糖主力合约')
  })

  it("fills a series option's call side, and opens it under its type", async () => {
    await expect.poll(inSight).toContainEqual(expect.stringMatching(/^SR703C/))
    // All types are ticked at first, so this click clears them and the chain becomes empty. The
    // next tick brings back one type alone.
    await tick(`${chain} header`, '全选')
    await expect.poll(inSight).toEqual([])
    await tick(`${chain} header`, '系列期权')
    await expect.poll(inSight).toContainEqual(expect.stringMatching(/^SR703C/))
    await page.hover(`${calls} .grid-cell`)
    // Turns the wheel on every call and returns the last code, so polling it scrolls down until
    // the series option appears. The pointer must be over the table, hence the hover before it.
    const lastBelow = async () => {
      await page.mouse.wheel({ deltaY: 100 })
      return (await column(calls, '代码')).at(-1)
    }
    await expect.poll(lastBelow).toMatch(/^SR705MSC/)
    await expect.poll(() => column(calls, '现价')).not.toContain('--')

    await page.locator(`${calls} .grid-row:last-child > :last-child`).click({ count: 2 })
    for (const text of ['系列', '持仓'])
      await page.waitForSelector(`[role=tabpanel][data-code="10100"] ::-p-text(${text})`)
    // The double click has opened another view, while the next test expects the chain in the
    // visible panel.
    await terminal.openView('10306')
  })

  it('gives the chain the whole row on demand', async () => {
    const width = () => page.$eval(chain, (each) => each.clientWidth / innerWidth)
    for (const share of [1, 0.71]) {
      await click(`${chain} .widen`)
      // One digit of precision allows a difference below 0.05, so 0.71 accepts a share between
      // 0.66 and 0.76. The second click on the same button takes the first one back.
      await expect.poll(width).toBeCloseTo(share, 1)
    }
  })
})

describe("London's quotes", () => {
  const table = `${shown} section[aria-label=伦敦交易所]`
  const official = `${shown} section[aria-label=官方报价]`
  const box = (name: string) => `${table} [aria-label=${name}]`
  const names = () => column(table, '名称')
  const header = (caption: string) => `${table} [role=columnheader] ::-p-text(${caption})`

  beforeAll(() => terminal.openView('10214'))

  it('holds only the rows in sight, and keeps its selection while they scroll', async () => {
    await expect.poll(chartTitles).toEqual(['铜3个月综合'])
    // Returns a function, not a value, so that the poll asks again each time; called at once, as
    // for HUD, it gives the present state.
    const holds = (code: string) => () => `${code}.XLME` in held()
    await expect.poll(holds('AHD.2701.IQ')).toBe(true)
    expect(holds('HUD.3M.IQ')()).toBe(false)
    await scrollDown(table, '名称')
    await expect.poll(holds('AHD.2701.IQ')).toBe(false)
    expect(await chartTitles()).toEqual(['铜3个月综合'])
  })

  it('marks several rows with Ctrl, until a plain click', async () => {
    const row = (nth: number) => `${table} .grid-row:nth-child(${nth}) > :nth-child(4)`
    const marked = () => texts(`${table} .grid-row.active`)
    await click(row(2))
    await page.keyboard.down('Control')
    for (const nth of [4, 6]) await click(row(nth))
    await page.keyboard.up('Control')
    // The chart follows the row clicked last. That is row 6, which is index 5 in the list of
    // names; rows 2, 4 and 6 are marked.
    await expect.poll(chartTitles).toEqual([(await names())[5]])
    expect(await marked()).toHaveLength(3)
    await click(row(4))
    await expect.poll(marked).toHaveLength(1)
  })

  it('keeps a choice and an order through a change and a return, until it is restored', async () => {
    await tick(box('选择品种'), '铜', '镍')
    // This takes the tick from 2701, so the three-month contracts remain, as the faces of the
    // boxes show further down.
    await tick(box('选择合约'), '2701')
    await expect.poll(names).toEqual(['铜3个月综合', '镍3个月综合'])
    expect(await column(official, '名称')).toEqual(['铜3个月官方报价', '镍3个月官方报价'])

    await click(header('现价'))
    await expect.poll(names).toEqual(['镍3个月综合', '铜3个月综合'])
    // The new metal goes to the top, so the order by price applies to the enlarged choice and tin
    // is not merely appended.
    await tick(box('选择品种'), '锡')
    const sorted = ['锡3个月综合', '镍3个月综合', '铜3个月综合']
    await expect.poll(names).toEqual(sorted)

    await terminal.openView('10306')
    await terminal.openView('10214')
    await page.waitForNetworkIdle({ idleTime: 300 })
    expect(await names()).toEqual(sorted)
    expect(await texts(`${table} .face`)).toEqual(['铜,镍,锡', '3个月', '综合'])

    await terminal.control('trouble', { path: '/quote/v1/sort', kind: 'fail' })
    await click(header('成交量'))
    // The failed request has to be over first; before that, the old order would prove nothing.
    await page.waitForNetworkIdle({ idleTime: 300 })
    await expect.poll(() => texts(`${table} [aria-sort=descending]`)).toEqual(['现价'])
    expect(await names()).toEqual(sorted)
    await terminal.control('trouble')

    await click(header('恢复'))
    // Restoring undoes the order and not the choice: the same three metals return as copper,
    // nickel, tin.
    await expect.poll(names).toEqual([...sorted].reverse())
  })
})

it('leads from a main contract to the shares of its goods, each with its chart', async () => {
  // The clock is stopped, so the rows keep their places between reading a name and comparing it
  // with the charts.
  await terminal.control('clock', { speed: '0' })
  await terminal.openView('10218')
  const [contracts, shares] = ['国内期股联动', '相关A股'].map(
    (title) => `${shown} section[aria-label$=${title}]`,
  ) as [string, string]
  await click(`${contracts} .grid-row:nth-child(3) > :nth-child(3)`)
  const contract = (await column(contracts, '名称'))[2]!
  // The heading is derived from the contract: 白糖主力合约 would become 白糖相关A股. Waiting for it ensures
  // that the marked share read next belongs to the chosen contract.
  await expect.poll(() => texts(`${shares} h2`)).toEqual([contract.replace('主力合约', '相关A股')])
  await expect.poll(() => column(shares, '名称', '.active')).toHaveLength(1)
  await expect
    .poll(() => texts(`${shown} .chart-title > :nth-child(2)`))
    .toEqual([contract, ...(await column(shares, '名称', '.active'))])
})
