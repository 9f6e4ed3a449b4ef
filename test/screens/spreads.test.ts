/*
 * Tests the spread of two legs, the templates that store such pairs, and the search for similar
 * bars. The helpers look inside the view named by one shared variable, so a test must open a view,
 * or set the variable, before it reads or clicks. The tests run in order on one terminal whose
 * home folder is kept over its restarts; legs, templates and selections made earlier are expected
 * again later. Time stands at 10:30:30, so values change through the prices that the tests set.
 */
import { join } from 'node:path'
import { utils } from '@e965/xlsx'
import type { Page } from 'puppeteer-core'
import { afterAll, beforeAll, describe, expect, it } from 'vitest'
import { userRecordPath } from '@/backend/account/serverList'
import type { LoggedCall } from '@/backend/control/trouble'
import { startTerminal, type Terminal } from '../support/terminal'
import { writtenSheet } from '../support/writtenSheet'

let terminal: Terminal
let page: Page
let view = ''

const QUERY = '/quote/qsp/qsp_price_diff_query'

async function open(code: string) {
  await terminal.openView(code)
  view = `[role=tabpanel][data-code="${code}"]`
}

/**
 * Given the home of a stopped terminal, the new one finds the records saved there; without it the
 * terminal starts afresh.
 */
async function start(home?: string) {
  // So few shares are searched for similar bars in time by a slow machine, too.
  terminal = await startTerminal({ home, env: { DEVUZUD_BACKEND_OPTIONS: '--securities 600' } })
  await terminal.control('clock', { time: '20261225103030', speed: '0' })
  page = await terminal.signIn()
  // The watch lists are records too: trouble is not meant for them.
  await page.waitForSelector('.quote-board-table .grid-row')
}

const texts = (selector: string) =>
  page.$$eval(`${view} ${selector}`, (found) => found.map((each) => each.textContent!.trim()))
const click = (selector: string, text: string) =>
  page.locator(`${view} ${selector}::-p-text(${text})`).click()
/**
 * Searches the text of the whole page, not just the current view, so messages in dialogs are found
 * too.
 */
const says = (text: string) => expect.poll(() => terminal.text(page)).toContain(text)

/** The names of the legs, and the newest value. */
const head = () => texts('[aria-label=统计] header > *')
/**
 * The heading must consist of exactly these two texts. Unless a value is given, anything with a
 * digit will do, so the placeholder -- keeps the poll waiting.
 */
const shows = (names: string, value: unknown = expect.stringMatching(/\d/)) =>
  expect.poll(head).toEqual([names, value])

async function choose(field: string, code: string) {
  const input = `${view} ${field} [role=combobox]`
  await page.locator(input).click()
  await page.keyboard.type(code)
  await page.keyboard.press('Enter')
  // The typed code has no blank, so a blank in the field shows that the lookup has put its result
  // there.
  await page.waitForFunction(
    (selector) => document.querySelector<HTMLInputElement>(selector)!.value.includes(' '),
    {},
    input,
  )
}

async function answerDialog(name?: string) {
  if (name) await page.locator('[role=dialog] [placeholder=请输入模板名称]').fill(name)
  await page.locator('[role=dialog] button::-p-text(确定)').click()
  // Waits for the button to go, so that the next call cannot press that of a dialog already
  // answered.
  await page.waitForSelector('[role=dialog] button::-p-text(确定)', { hidden: true })
}

async function pictureInBothSkins(name: string) {
  for (const skin of ['blue', 'white']) {
    await page.evaluate(
      (target) => zuf.api.platform.publish('ChangeSkin', { target, windowId: zuf.id }),
      skin,
    )
    await page.waitForSelector(`#app.theme-${skin}`)
    await terminal.picture(`${name} ${skin}`, page)
  }
}

beforeAll(() => start())
afterAll(() => terminal.stop())

describe('the spread of two legs', () => {
  it('follows their prices, and is exported as it is drawn', async () => {
    await open('10402')
    await shows('沪深主力 - 沪深300')
    await choose('[aria-label=多]', 'RB888')
    await choose('[aria-label=空]', 'A9888')
    await click('button', '查询')
    await shows('螺纹主力合约 - 豆一主力合约')
    await terminal.control('price', { code: 'RB888.XSGE', price: '4000' })
    await terminal.control('price', { code: 'A9888.XDCE', price: '3950' })
    await shows('螺纹主力合约 - 豆一主力合约', '50.00')
    await pictureInBothSkins('spread')

    const path = join(terminal.home, 'spread.xlsx')
    // The answer to the save dialog is laid ready before the click that brings the dialog up.
    terminal.answerDialogs(path)
    await click('button', '导出')
    await click('button', '导出数据')
    const rows = utils.sheet_to_json(await writtenSheet(path), { header: 1, raw: false })
    expect(rows[0]).toEqual(['(RB888 最新价*1+0)-(A9888 最新价*1+0)'])
    // The opening, the evening, the morning until its break, and the minute that is going on.
    expect(rows).toHaveLength(2 + 1 + 120 + 75 + 1)
    expect(rows.at(-1)).toEqual(['2026-12-25 10:31', '50', '4000', '3950'])
  })

  it('says when no answer comes, shows nothing old meanwhile, and can be asked again', async () => {
    // One request stays without an answer; the second query then gets through.
    await terminal.control('trouble', { path: QUERY, kind: 'silence', times: '1' })
    await choose('[aria-label=空]', 'M9888')
    await click('button', '查询')
    // The new names appear at once, with no value from the former pair beside them.
    await shows('螺纹主力合约 - 豆粕主力合约', '--')
    await says('价差未能加载')
    await click('button', '查询')
    await shows('螺纹主力合约 - 豆粕主力合约')
  })
})

describe('templates', () => {
  const tabs = () => texts('.template-strip [role=tab] .name')
  const current = () => texts('.template-strip [aria-selected=true] .name')
  async function onMenu(tab: string, entry: string) {
    await page.locator(`${view} [role=tab]::-p-text(${tab})`).click({ button: 'right' })
    await click('li button', entry)
  }

  it('are made, copied, renamed and deleted; a refusal changes nothing', async () => {
    await open('10403')
    await shows('沪深主力 - 沪深300')
    await click('[role=tab]', '价差矩阵')
    // The legs shown so far are an index and its future, which the matrix refuses; the pair chosen
    // next consists of futures.
    await says('价差矩阵仅适用于期货品种')
    await click('[role=tab]', '豆一豆粕套利')
    await expect.poll(async () => (await texts('td'))[0]).toMatch(/\d/)
    await pictureInBothSkins('arbitrage')

    await click('button', '新建')
    // Confirms the suggested name. The template is 模板1, deleted further down.
    await answerDialog()
    await says('请选择多头和空头品种')
    await click('[role=tab]', '豆一豆粕套利')
    await shows('豆一主力 - 豆粕主力')
    await click('button', '复制')
    await answerDialog('副本')
    await expect.poll(current).toEqual(['副本'])

    await onMenu('副本', '重命名')
    await answerDialog('反向')
    await page.locator(`${view} [aria-label=多空互换]`).click()
    await click('button', '查询')
    await shows('豆粕主力 - 豆一主力')

    await onMenu('模板1', '删除模板')
    await says('请选择多头和空头品种')
    await answerDialog()
    // The first two tabs are the built-in templates, so the slice leaves those of the user.
    await expect.poll(async () => (await tabs()).slice(2)).toEqual(['反向'])
    await click('[role=tab]', '反向')
    await shows('豆粕主力 - 豆一主力')

    await terminal.control('trouble', { path: userRecordPath, kind: 'fail' })
    await click('button', '复制')
    await page.locator('[placeholder=请输入模板名称]').fill('无')
    await page.keyboard.press('Enter')
    await says('模板复制失败')
    await terminal.control('trouble')
    // The trouble is over, yet this confirmation must not make the copy after all: two built-in
    // tabs and 反向 remain.
    await answerDialog()
    expect(await tabs()).toHaveLength(3)
  })

  it('stay when the question about a slow deletion is answered twice', async () => {
    for (const name of ['甲', '乙']) {
      await click('button', '新建')
      await answerDialog(name)
      await expect.poll(current).toEqual([name])
    }
    await terminal.control('trouble', { path: userRecordPath, kind: 'held', times: '1' })
    await onMenu('乙', '删除模板')
    await answerDialog()
    // The first deletion is still held, so the question is put a second time for the same
    // template.
    await onMenu('乙', '删除模板')
    // The request may not have reached the server yet, so the release is repeated until it has let
    // one go.
    await expect.poll(() => terminal.control('release')).toEqual({ released: 1 })
    await expect.poll(current).toEqual(['甲'])
    // The second question is answered when 乙 is gone and 甲 is current. 甲 must survive this, as the
    // deletion that follows needs it.
    await answerDialog()

    await onMenu('甲', '删除模板')
    await answerDialog()
    await expect.poll(current).toEqual(['反向'])
  })

  it('keep their period when a built-in one has been looked at', async () => {
    const period = () => texts('.bar [role=tab][aria-selected=true]')
    await click('.bar [role=tab]', '日线')
    // The chosen period belongs to the template after the query, which is why it is found again at
    // the end.
    await click('button', '查询')
    await click('[role=tab]', '沪深300期现套利')
    await shows('沪深主力 - 沪深300')
    expect(await period()).toEqual(['分时'])
    await click('[role=tab]', '反向')
    await shows('豆粕主力 - 豆一主力')
    expect(await period()).toEqual(['日线'])
  })

  /** How many records have been written since the log was cleared. */
  async function countWritten() {
    const calls = await terminal.control<LoggedCall[]>('log', { path: userRecordPath })
    // Calls without a value are reads and drop out. The ids go into a set, so a record written
    // twice counts once.
    return new Set(calls.flatMap(({ params }) => (params.value && params.id) ?? [])).size
  }

  it('outlive a restart, and a load that fails', async () => {
    await terminal.stop()
    await start(terminal.home)

    await terminal.control('trouble', { path: userRecordPath, kind: 'fail' })
    await open('10403')
    await says('模板未能加载')
    await open('10402')
    await says('设置未能加载')
    // While the settings cannot be loaded, the default pair is shown; the retry brings back the
    // pair queried before the restart.
    await shows('沪深主力 - 沪深300')
    await terminal.control('trouble')
    await click('button', '重试')
    await shows('螺纹主力合约 - 豆粕主力合约')

    await open('10403')
    await expect.poll(current).toEqual(['反向'])
    await shows('豆粕主力 - 豆一主力')
  })

  it('keep their selection when the terminal is closed over them', async () => {
    // Clears the log so that just the writes after this selection are counted.
    await terminal.control('log', { clear: '1' })
    await click('[role=tab]', '豆一豆粕套利')
    await shows('豆一主力 - 豆粕主力')
    // The terminal may be stopped only after the selection has been sent off, or there would be
    // nothing to find after the restart.
    await expect.poll(countWritten).toBeGreaterThan(0)
    await terminal.stop()
    await start(terminal.home)
    await open('10403')
    await expect.poll(current).toEqual(['豆一豆粕套利'])
  })

  it('swap a leg that is still being looked up', async () => {
    // The lookup of RB888 is held, so the short leg is still unresolved when the legs are swapped
    // and queried.
    await terminal.control('trouble', { path: '/webservice/keyghost', kind: 'held', times: '1' })
    await page.locator(`${view} [aria-label=空] [role=combobox]`).click()
    await page.keyboard.type('RB888')
    await page.keyboard.press('Enter')
    await page.locator(`${view} [aria-label=多空互换]`).click()
    await click('button', '查询')
    await expect.poll(() => terminal.control('release')).toEqual({ released: 1 })
    // The late result must follow its leg to the other side: 豆一 was long and is now short, and
    // RB888 arrives as the long leg.
    await shows('螺纹主力合约 - 豆一主力')
  })
})

it('finds similar bars from the quote page, and walks them by key', async () => {
  await open('10100')
  // A view takes the keyboard a moment after it has come.
  await page.waitForSelector(`${view} canvas`, { visible: true })
  await page.waitForSelector(`${view}:focus-within`)
  await page.keyboard.type('600036')
  await page.keyboard.press('Enter')
  await page.waitForSelector(`${view} .stock-title ::-p-text(招商银行)`)
  await click('*', '日线')
  await click('button', '相似K线')
  // The button opened this view itself, so the variable is set by hand and not through open.
  view = '[role=tabpanel][data-code="10605"]'
  const names = () => texts('section > header > span')
  const listed = () => texts('[role=option] > :first-child')
  await expect.poll(listed).toHaveLength(100)
  await page.waitForSelector(`${view}:focus-within`)
  await page.keyboard.press('ArrowDown')
  // The first match is selected at the start, so one step down leads to index 1.
  await expect.poll(names).toEqual(['招商银行', (await listed())[1]])
  await expect.poll(() => texts('.shaded')).toEqual(['', '趋势对比', ''])
  await page.keyboard.press('ArrowLeft')
  await pictureInBothSkins('similar bars')

  await terminal.control('trouble', { path: '/quote/v2/qplus/similar_kline', kind: 'fail' })
  await click('label', '90日')
  await says('匹配列表未能加载')
  // When the new list fails, the match from the old one must go, which leaves the share alone in
  // the heading.
  expect(await names()).toEqual(['招商银行'])
})
