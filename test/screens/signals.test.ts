/*
 * Tests the signal stream, the bond trades and the user's own indexes against a backend started
 * here with a clock that stands still. Time moves when a test calls for it, so the lists can be
 * compared row by row with what the page's own quote interface answers for the same markets and
 * types. One terminal and one page are shared by all tests, and they must run in order: the saved
 * grid, the index and the time reached are carried on from test to test. Stores, socket frames and
 * text drawn on canvases are read inside the page where its elements tell too little.
 */
import type { JSHandle, Page } from 'puppeteer-core'
import { afterAll, afterEach, beforeAll, describe, expect, it, onTestFinished } from 'vitest'
import type { useOptionalsStore } from '@/app_shell/store/optionals'
import type { useQuotesStore } from '@/app_shell/store/quotes'
import { startBackend } from '@/backend'
import type { AnomalySignalRecord } from '@/contract/signals'
import { drawn, inDialog, watchWriting } from '../support/hands'
import { startTerminal, type Terminal } from '../support/terminal'

let backend: Awaited<ReturnType<typeof startBackend>>
let terminal: Terminal
let page: Page

/**
 * The market's time, written as if it were UTC; month 11 is December. It has to agree with the
 * date and clock given to the backend, and letPass moves it on.
 */
let now = Date.UTC(2026, 11, 25, 10, 30)

beforeAll(async () => {
  backend = await startBackend({ date: 20261225, clock: '10:30', speed: 0, securities: 600 })
  terminal = await startTerminal({ backend })
  page = await terminal.signIn()
  await page.setViewport({ width: 1600, height: 900 })
})
// Lifts any trouble even when a test fails halfway, so that it does not spill into the next one.
afterEach(() => terminal.control('trouble'))
afterAll(async () => {
  // The terminal goes first, since it is the one connected to the backend.
  await terminal.stop()
  await backend.close()
})

const panel = (name: string) => `section[aria-label="${name}"]`
const textsOf = (selector: string) =>
  page.$$eval(selector, (all) => all.map((each) => each.textContent!.trim()))
/**
 * Gives the cell texts of each row. The second argument is attached to the row selector, as in
 * [aria-selected=true].
 */
const rowsOf = (list: string, which = '') =>
  page.$$eval(`${list} li${which}`, (rows) =>
    rows.map((row) => [...row.children].map((cell) => cell.textContent!)),
  )
/**
 * Undefined when no row is selected, which the grid test uses as a result.
 */
const selectedOf = async (list: string) => (await rowsOf(list, '[aria-selected=true]'))[0]

function letPass(seconds: number) {
  // From 10:30:00, 20 seconds give 2026-12-25T10:30:20.000Z; without the non-digits and cut to 14
  // places that is 20261225103020. Speed 0 keeps the clock there.
  const time = new Date((now += seconds * 1000)).toISOString().replace(/\D/g, '').slice(0, 14)
  return terminal.control('clock', { time, speed: '0' })
}

async function picture(name: string) {
  for (const target of ['blue', 'white'] as const) {
    await page.evaluate(
      (skin) => zuf.api.platform.publish('ChangeSkin', { target: skin, windowId: zuf.id }),
      target,
    )
    await page.waitForSelector(`#app.theme-${target}`)
    await terminal.picture(`${name}-${target}`, page)
  }
}

type Stores = {
  quotes: ReturnType<typeof useQuotesStore>
  optionals: ReturnType<typeof useOptionalsStore>
}
/**
 * Reaches into the running Vue app for a Pinia store by its id. The result is a handle to the live
 * store, so its methods can be called in the page. The type is merely asserted: Stores must match
 * the ids.
 */
const storeOf = <Name extends keyof Stores>(name: Name) =>
  page.evaluateHandle(
    `document.querySelector('#app').__vue_app__.config.globalProperties.$pinia._s.get('${name}')`,
  ) as Promise<JSHandle<Stores[Name]>>

/** Times and names of the server's newest signals, newest first. */
async function served(en_prod_code: string, anomaly_signal_type: string, data_count: number) {
  const { data } = await page.evaluate((asked) => zuf.api.fin.quote.getShortLineList(asked), {
    en_prod_code,
    anomaly_signal_type,
    data_count,
  })
  const brief = ({ time, prod_name }: AnomalySignalRecord) => `${time} ${prod_name}`
  return data.anomaly_signal_grp!.map(brief)
}
/**
 * Brings rows into the form that served gives. The time 09:30:05 becomes 93005, because the number
 * drops the leading zero. The name's column differs between lists.
 */
const briefOf = (rows: string[][], name = 1) =>
  rows.map((row) => `${Number(row[0]!.replaceAll(':', ''))} ${row[name]}`)

/** Goes back by pages while time passes, and forward to the newest row again. */
async function readBack(list: string, back: 'PageUp' | 'PageDown', seconds: number) {
  let rows = await rowsOf(list)
  await page.keyboard.press(back)
  await expect.poll(() => rowsOf(list)).not.toEqual(rows)
  // This is the page the reader has gone back to, and it must not move from here on.
  rows = await rowsOf(list)

  const session = await page.createCDPSession()
  await session.send('Network.enable')
  // An unchanged list proves something only if signals have come in meanwhile, so the frames that
  // carry them are counted. Listening starts before time moves, or the pushes could be missed.
  let pushes = 0
  session.on('Network.webSocketFrameReceived', ({ response }) => {
    if (response.payloadData.includes('anomaly_signal_grp')) pushes++
  })
  await letPass(seconds)
  await expect.poll(async () => pushes).toBeGreaterThan(0)
  await session.detach()
  // Gives the pushed signals the chance to be drawn before the rows are compared.
  await drawn(page)
  expect(await rowsOf(list)).toEqual(rows)
}

async function expectQuotePage(list: string, listName: string, nameColumn: number, key?: 'Enter') {
  const names = (await rowsOf(list)).map((row) => row[nameColumn])
  // The second row is opened by a double-click, or by one click and the key if a key is given.
  await page.locator(`${list} li:nth-child(2)`).click({ count: key ? 1 : 2 })
  if (key) await page.keyboard.press(key)
  await page.waitForSelector(`.quote-page ::-p-text(${names[1]})`, { visible: true })
  const handed = await (
    await storeOf('quotes')
  ).evaluate(({ marketData }) => ({
    name: marketData!.name,
    names: marketData!.items.map(({ prod_name }) => prod_name),
  }))
  // A security with several signals is handed over once, at its first place: the rows A, B, A give
  // A, B.
  expect(handed).toEqual({ name: listName, names: [...new Set(names)] })
}

describe('the signal stream', () => {
  const tile = panel('全部信号')
  // The types 0 to 36, joined with commas as the request wants them.
  const allTypes = Array.from({ length: 37 }, (_, type) => type).join()
  const press = (caption: string) =>
    page.locator(`.short-line header ::-p-text(${caption})`).click()
  const openSettings = () => page.locator('.short-line [aria-label=设置]').click()
  const chartTitles = () => textsOf('.short-line .kline-trend-chart')

  async function showsNewest(list: string, markets: string, types: string) {
    await expect
      .poll(async () => {
        // This list has its newest row at the bottom while the server answers newest first, hence
        // the reversal.
        const rows = briefOf(await rowsOf(list)).reverse()
        // An empty list would equal an empty answer, so at least one row is required. The server
        // is asked for exactly as many signals as there are rows.
        return rows.length > 0 && rows.join() === (await served(markets, types, rows.length)).join()
      })
      .toBe(true)
  }

  it('says that its catalogue is missing, and then fills by itself', async () => {
    await terminal.control('trouble', { path: '/quote/v2/support_signal_list', kind: 'fail' })
    await terminal.openView('10107')
    await page.waitForSelector('.short-line ::-p-text(信号类型未能加载)')
    await terminal.control('trouble')
    // No retry is clicked: the stream has to recover by itself once the trouble is lifted.
    await showsNewest(tile, 'XSHG,XSHE', allTypes)
  })

  it('charts the selected signal, grows, and keeps the place of a reader', async () => {
    await page.keyboard.press('ArrowUp')
    await page.keyboard.press('ArrowLeft')
    const [, name] = (await selectedOf(tile))!
    // Two charts are shown, both of the selected signal's security.
    await expect
      .poll(chartTitles)
      .toEqual([expect.stringContaining(name!), expect.stringContaining(name!)])
    await letPass(20)
    await showsNewest(tile, 'XSHG,XSHE', allTypes)
    await picture('signals-tiled')

    await readBack(tile, 'PageUp', 15)
    await page.hover(`${tile} li`)
    await page.mouse.wheel({ deltaY: 100 })
    // After the wheel and this key the list must be at its newest row again, including the signals
    // of the 15 seconds spent reading.
    await page.keyboard.press('PageDown')
    await showsNewest(tile, 'XSHG,XSHE', allTypes)
  })

  it('misses nothing over a lost connection', async () => {
    await terminal.control('drop', { socket: 'quotes' })
    // Signals of these ten seconds arise after the connection was ended, and must still be in the
    // list.
    await letPass(10)
    await showsNewest(tile, 'XSHG,XSHE', allTypes)
  })

  it('lists sectors, and hands the rows in sight to the quote page', async () => {
    await press('板块')
    await showsNewest(tile, 'XBHS', allTypes)
    await readBack(tile, 'PageUp', 120)
    await picture('signals-sectors')
    await expectQuotePage(tile, '短线精灵', 1)
    // The quote page has taken the front, so the stream is opened again for the next test.
    await terminal.openView('10107')
  })

  it('refuses an empty choice, and saves a grid', async () => {
    const dialog = inDialog(page, '短线精灵设置')
    await openSettings()
    await dialog.press('板块')
    await page.locator(`${dialog.dialog} [title=走势异动] input`).click()
    await dialog.seen('最少选择一条数据')
    // Confirming with nothing chosen must not store the empty choice; the grid below still fills
    // for sectors.
    await dialog.press('确定')
    await dialog.press('个股')
    await picture('signals-settings')
    await dialog.press('展示设置')
    await dialog.tick('宫格')
    await dialog.pressIcon('关闭')
    // Closing with changes asks a question first, and its last button is pressed to get the grid
    // saved.
    await page.locator('.question + footer button:last-child').click()
    await dialog.gone()

    // The empty choice was not stored.
    await showsNewest(panel('步入低谷'), 'XBHS', '2')
    await page.waitForSelector(`${panel('有大买盘')} ::-p-text(暂无信号)`)
  })

  it('turns the grid’s pages, and moves through one cell', async () => {
    const titles = () => textsOf('.short-line .cell header')
    await press('个股')
    const first = panel('有大买盘')
    await showsNewest(first, 'XSHG,XSHE', '0')
    await showsNewest(panel('封涨停板'), 'XSHG,XSHE', '5')
    await readBack(first, 'PageUp', 60)
    await page.locator(`${panel('封涨停板')} li:last-child`).click()
    // The search covers the whole stream, so the row found may be in any cell; the only one
    // clicked is in 封涨停板.
    const [, name] = (await selectedOf('.short-line'))!
    await expect.poll(async () => (await chartTitles())[0]).toContain(name)
    await picture('signals-grid')

    const firstTitles = await titles()
    // The pointer still rests on the row clicked above, so the wheel turns the grid there. The new
    // page starts without a selection.
    await page.mouse.wheel({ deltaY: 100 })
    await showsNewest(panel('火箭发射'), 'XSHG,XSHE', '9')
    expect(await selectedOf('.short-line')).toBeUndefined()
    await page.mouse.wheel({ deltaY: -100 })
    await expect.poll(titles).toEqual(firstTitles)
  })
})

it('streams bond trades that lie away from their valuations', async () => {
  const list = panel('债券成交')
  const isAtNewest = async () => {
    // Unlike the signal stream, this list has its newest row on top, so nothing is reversed, and
    // going back below is PageDown. The name is in column 2.
    const rows = briefOf(await rowsOf(list), 2)
    const newest = await served('BONDCFES,XSHG,XSHE', '39', rows.length)
    return rows.length > 0 && rows.join() === newest.join()
  }
  await terminal.openView('10109')
  await expect.poll(isAtNewest).toBe(true)
  await letPass(600)
  await expect.poll(isAtNewest).toBe(true)
  // The first eleven cells of a row have to be filled; later ones may lack a value.
  for (const row of await rowsOf(list)) expect(row.slice(0, 11)).not.toContain('--')
  await picture('signals-bonds')

  await readBack(list, 'PageDown', 600)
  await expectQuotePage(list, '债券成交', 2, 'Enter')
})

it('scrolls the bond trades sideways in a narrow window, and leaves their names room', async () => {
  // Registered before the window is narrowed, so the width is restored even if the test fails.
  onTestFinished(() => page.setViewport({ width: 1600, height: 900 }))
  await page.setViewport({ width: 800, height: 600 })
  await terminal.openView('10109')
  await page.waitForSelector(`${panel('债券成交')} [role=option]`)
  const { name, last, window } = await page.$eval(panel('债券成交'), (list) => {
    const captions = [...list.querySelectorAll('header > span')]
    // The last caption is scrolled into sight and must then end inside the window. Rounding down
    // forgives a fraction of a pixel.
    captions.at(-1)!.scrollIntoView()
    const { right } = captions.at(-1)!.getBoundingClientRect()
    return { name: captions[2]!.clientWidth, last: Math.floor(right), window: innerWidth }
  })
  expect(name).toBeGreaterThan(50)
  expect(last).toBeLessThanOrEqual(window)
})

describe('own indexes', () => {
  const [menu, detail] = [panel('自定义指数'), panel('指数行情')]
  const names = () => textsOf(`${menu} .indexes > button`)
  const price = async () => Number((await textsOf(`${detail} strong`))[0])
  const press = (caption: string) => page.locator(`${menu} > header ::-p-text(${caption})`).click()
  const quoteOf = async (key: string) =>
    (
      await page.evaluate(
        (en_prod_code) =>
          zuf.api.fin.quote.getReal({ en_prod_code, fields: 'last_px,preclose_px' }),
        key,
      )
    )[key]!

  // Leaves the dialog open with the name and group filled in, so the caller can correct them
  // before confirming.
  async function begin(name: string, group: string) {
    const dialog = inDialog(page, '新建自定义指数')
    await press('新建')
    await dialog.fill('指数名称', name)
    await dialog.press(group)
    return dialog
  }

  it('builds one of two shares, which rises by the share of one', async () => {
    // Has to be in place before the chart draws: its labels are read from the collected texts
    // further down.
    await page.evaluate(watchWriting)
    // The base date is the computer's yesterday, which has to be the market's.
    await page.evaluate(() => {
      window.Date = new Proxy(Date, {
        // Only a Date constructed without arguments gets the fixed day; one built from a given
        // time, and Date.now, stay as they were.
        construct: (real, given) => Reflect.construct(real, given.length ? given : [2026, 11, 25]),
      })
    })
    await (
      await storeOf('optionals')
    ).evaluate(async (lists) => {
      // The lists are loaded first, since the two shares are picked out of the default one.
      await lists.getData()
      const items = lists.data.default!.items.filter(({ prod_code }) =>
        /^600(000|036)$/.test(prod_code),
      )
      await lists.addGroup({ groupName: '两家银行', items })
    })
    await terminal.openView('10703')
    // The blanks inside and around the name are dropped: the index is listed as 银行指数.
    const dialog = await begin(' 银行 指数 ', '宏观观察')
    await dialog.press('确定')
    // The first group is refused for its number of members. The dialog stays open, so another
    // group can be chosen.
    await dialog.seen('不在2-500只范围内')
    await dialog.press('两家银行')
    await dialog.press('确定')
    await expect.poll(names).toEqual(['银行指数'])
    await expect.poll(price).toBeGreaterThan(0)

    // At a whole minute the index is exactly the sum of its members.
    await letPass(60 - ((now / 1000) % 60))
    const [risen, other] = await Promise.all(['600036.XSHG', '600000.XSHG'].map(quoteOf))
    const wanted = (risen!.last_px! * 1.1).toFixed(2)
    await terminal.control('price', { code: '600036.XSHG', price: wanted })
    // The index starts at 1000, half of it for each share. With both unchanged it is 500 * (1 + 1)
    // = 1000; one share 10% above its previous close lifts it to 1050.
    const expected =
      500 * (Number(wanted) / risen!.preclose_px! + other!.last_px! / other!.preclose_px!)
    await expect.poll(async () => Math.abs((await price()) - expected)).toBeLessThan(3)
    // Crosses the next whole minute by a few seconds, so the risen index gets into the chart.
    await letPass(63)
    const highest = () =>
      page.evaluate(() => {
        const { written } = window as unknown as { written: Set<string> }
        // With no matching text yet the maximum is minus infinity, so the poll simply goes on.
        return Math.max(...[...written].filter((text) => /^1\d{3}\.\d\d$/.test(text)).map(Number))
      })
    await expect.poll(highest).toBeGreaterThan(expected - 3)
    await picture('own-index')
    await page.locator('.custom-index ::-p-text(日线)').click()
    await page.waitForFunction(() =>
      [...(window as unknown as { written: Set<string> }).written].some((text) =>
        text.startsWith('VOL:'),
      ),
    )
    await picture('own-index-days')
  })

  it('raises a cap that is too low, refuses a name twice, and tells a failed deletion', async () => {
    // The blank sits elsewhere, but without it the name equals the existing one and is refused.
    const dialog = await begin('银 行指数', '两家银行')
    await page.locator(`${dialog.dialog} .choice-field ::-p-text(等权重)`).click()
    await dialog.press('总市值加权')
    await dialog.fill('成分权重上限', '20')
    await dialog.press('确定')
    await dialog.seen('当前指数名称已经存在')
    const cap = `${dialog.dialog} .cap input`
    // Two members capped at 20% could make up only 40%, so the cap is raised to 100 / 2 = 50.
    expect(await page.$eval(cap, (input) => (input as HTMLInputElement).value)).toBe('50.00')
    await picture('own-index-dialog')
    await dialog.fill('指数名称', '市值')
    await dialog.press('确定')
    await expect.poll(() => textsOf(`${detail} h2`)).toEqual(['市值'])

    const agree = () => page.locator('[aria-modal=true] .el-button--primary').click()
    // Every request fails, not only one: a record that is still being saved would use that up.
    await terminal.control('trouble', { path: '/userrecords', kind: 'fail' })
    await press('删除')
    await agree()
    await page.waitForSelector('::-p-text(未能删除)')
    await terminal.control('trouble')
    expect(await names()).toHaveLength(2)
    await page.keyboard.press('Escape')
    // The failure message must be gone before the deletion is tried again, or its button could be
    // taken for that of the new question.
    await page.waitForSelector('::-p-text(未能删除)', { hidden: true })
    await press('删除')
    await agree()
    // With the shown index deleted, the detail moves to the one that is left.
    await expect.poll(() => textsOf(`${detail} h2`)).toEqual(['银行指数'])
    expect(await names()).toEqual(['银行指数'])
  })
})
