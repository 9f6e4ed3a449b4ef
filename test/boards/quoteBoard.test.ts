/*
 * Runs the quote board of the whole terminal in a browser and checks its lists, subscriptions,
 * keys and menus. All tests share one signed-in page and build on each other: tabs, opened
 * sectors, the sort order and the halted clock carry over, so they have to run in this order.
 * Prices and failures are set through terminal.control, and the outcome is read from the board by
 * rows and column, mostly within a poll. A second source is the set of codes that the terminal
 * holds subscriptions for, which is compared with the rows in sight.
 */
import type { Page } from 'puppeteer-core'
import { afterAll, beforeAll, expect, it } from 'vitest'
import { startBackend, type Backend } from '@/backend'
import { watchHeldCodes } from '../support/heldCodes'
import { startTerminal, type Terminal } from '../support/terminal'

let backend: Backend
let terminal: Terminal
let page: Page
let subscriptions: Awaited<ReturnType<typeof watchHeldCodes>>

// This file has a back end of its own: watch lists outlive a run of the usual one, and are shortened here.
beforeAll(async () => {
  backend = await startBackend()
  terminal = await startTerminal({ backend })
  // The watch is in place before the sign-in, when the page has yet to begin subscribing.
  subscriptions = await watchHeldCodes(await terminal.page('index'))
  page = await terminal.signIn()
  await page.setViewport({ width: 1440, height: 860 })
  await page.waitForSelector('[aria-label=自选股]', { visible: true })
})
afterAll(async () => {
  // The terminal goes first, since it still talks to the back end until it is stopped.
  await terminal.stop()
  await backend.close()
})

/**
 * Tabs that are not in front stay in the document with an inline display of none. Selectors start
 * with this one, or they would match the board of a hidden tab.
 */
const shown = '[role=tabpanel]:not([style*=none])'

/** The texts of the rows in sight, by the captions of their columns. */
async function rows() {
  // Captions and cells are read in one call, so that they belong to the same moment even while the
  // board is changing.
  const table = await page.$$eval(`${shown} .quote-board-table`, (boards) => {
    // The last board of the home tab is the watch list.
    const board = boards.at(-1)!
    const texts = (of: Element, cells: string) =>
      Array.from(of.querySelectorAll(cells), (cell) => cell.textContent!.trim())
    return {
      captions: texts(board, '[role=columnheader]'),
      rows: Array.from(board.querySelectorAll('.grid-row'), (row) => texts(row, '.grid-cell')),
    }
  })
  // A column without a caption goes by '#', which is the one with the row's number. Captions ['',
  // '代码'] and cells ['1', '600000'] give { '#': '1', 代码: '600000' }.
  return table.rows.map((cells) =>
    Object.fromEntries(cells.map((text, index) => [table.captions[index] || '#', text])),
  )
}
const column = async (caption: string) => (await rows()).map((row) => row[caption]!)
async function quoted() {
  const prices = await column('现价')
  // The check for length matters because every() is true for an empty list. A price not yet filled
  // in becomes 0 or NaN, and neither is above 0.
  return prices.length > 0 && prices.every((price) => Number(price) > 0)
}

async function open(...path: string[]) {
  // What is left in path after this are the parents, from the top down.
  const leaf = path.pop()!
  const node = (name: string) => `${shown} .sectors [title="${name}"]`
  for (const name of path) {
    const line = await page.waitForSelector(node(name))
    // A click on the arrow of an open node would fold it and hide the leaf, so only closed ones
    // are clicked. Earlier tests may have left a branch open.
    const isOpen = await line!.evaluate((element) => element.ariaExpanded === 'true')
    if (!isOpen) await page.locator(`${node(name)} .arrow`).click()
  }
  await page.locator(node(leaf)).click({ count: 2 })
  await page.waitForSelector(`${shown} [role=tab][title="${leaf}"][aria-selected=true]`)
  // The tab is selected before its list has arrived, so the caller gets the board only once it has
  // rows.
  await expect.poll(async () => (await rows()).length).toBeGreaterThan(0)
}
const openShares = () => open('沪深京股票', '市场类', '全部A股')
/**
 * Compares only the beginning of the title, since what follows '报价-' changes with the sector
 * shown.
 */
const selectTab = (title: string) => page.locator(`.tabbar-show-tab [title^="${title}"]`).click()
const sortBy = (field: string) => page.locator(`${shown} .board-header .${field}`).click()

it('shows the watch list at first, and edits it by keys', async () => {
  await expect.poll(quoted).toBe(true)
  const names = await column('名称')
  // Taking the last name off shortens names as well. From A, B, C it leaves A, B, so the move has
  // to show C, A, B and the deletion A, B again.
  const last = names.pop()!
  await page.locator(`${shown} [aria-label=自选股] .grid-row:last-child`).click()
  await page.keyboard.down('Shift')
  await page.keyboard.press('Home')
  await page.keyboard.up('Shift')
  await expect.poll(() => column('名称')).toEqual([last, ...names])
  await page.keyboard.press('Delete')
  // The list goes on below its pane.
  await expect.poll(async () => (await column('名称')).slice(0, names.length)).toEqual(names)
})

it('says how a sector comes there, and opens from the menu with all A shares', async () => {
  // Opened by its number, the view has no sector yet and shows a hint. Opened from the menu below,
  // it comes with a sector already chosen.
  await terminal.openView('10200')
  await page.waitForSelector(`${shown} .quote-board-table ::-p-text(双击一个板块)`)
  await page.locator('nav > button::-p-text(行情)').click()
  await page.locator('nav [title="行情列表"]').click()
  await page.waitForSelector(`${shown} [role=tab][title="全部A股"][aria-selected=true]`)
  await expect.poll(quoted).toBe(true)
})

/**
 * Subscriptions that the terminal holds besides the rows of the board, so they are left out when
 * the two are compared.
 */
const tickerKeys = ['000001.XSHG', '399001.XSHE', '399006.XSHE']

/** What has left the board is given back a second later. */
async function holdsRowsInSight() {
  // Held keys look like '600000.XSHG' and the board shows only the part before the dot. Both lists
  // are sorted, as the order of subscribing says nothing about the order of the rows.
  const held = Object.keys(subscriptions.held())
    .filter((key) => !tickerKeys.includes(key))
    .map((key) => key.split('.')[0])
  return held.sort().join() === (await column('代码')).sort().join()
}

it('subscribes only the securities of a sector that are in sight', async () => {
  await openShares()
  await expect.poll(quoted).toBe(true)
  expect((await rows()).length).toBeGreaterThan(20)
  // Has to be polled: codes that have just left the board are still held for a moment.
  await expect.poll(holdsRowsInSight).toBe(true)
  await terminal.picture('quoteBoard-shares', page)
})

/**
 * Waits for the first price to come near one, and tells how it is marked then: its text, and the colour behind it. The
 * page itself watches, which misses no mark however late the driver is.
 */
const watchMark = (price: number) =>
  page.evaluateHandle(
    (root, wanted) => ({
      seen: new Promise<string>((tell) => {
        const observer = new MutationObserver(() => {
          // Looked up anew at each change, as the board may have put another element in its place.
          const cell = document.querySelector(`${root} .grid-row .grid-cell:nth-child(6)`)!
          // Passes over prices more than 1% away from the wanted one. For a rise from 10.00 to
          // 10.40 the old text is almost 4% off and is skipped, while 10.35 would be taken.
          if (Math.abs(Number(cell.textContent) / wanted - 1) > 0.01) return
          const colours = getComputedStyle(cell).backgroundColor.match(/\d+/g)!.map(Number)
          // A cell without a background reads 'rgba(0, 0, 0, 0)', so red and green are equal and
          // it counts as unmarked.
          const [red = 0, green = 0] = colours
          tell(`${cell.textContent} ${red > green ? 'red' : red < green ? 'green' : 'unmarked'}`)
          observer.disconnect()
        })
        const board = document.querySelector(root)!
        observer.observe(board, { subtree: true, childList: true, characterData: true })
      }),
    }),
    shown,
    price,
  )

it.each([
  ['rises', 1.04, 'red'],
  ['falls', 0.96, 'green'],
])('marks a price that %s', async (_, factor, colour) => {
  const [first] = await rows()
  // Reckoned from the price on the board at this moment, so the second case starts from where the
  // first one left it.
  const price = Number(first!['现价']) * factor
  // The promise comes wrapped in an object. A bare one would be awaited here, before the price
  // that fulfils it has been sent.
  const mark = await watchMark(price)
  // The board shows no exchange, so this relies on the first row being a share of XSHG.
  await terminal.control('price', { code: `${first!['代码']}.XSHG`, price: price.toFixed(2) })
  const seen = await mark.evaluate((watched) => watched.seen)
  expect(seen).toMatch(new RegExp(`^\\d+\\.\\d\\d ${colour}$`))
})

it('keeps the order of a column while the market moves', async () => {
  await sortBy('px_change_rate')
  const rates = async () => (await column('涨幅%')).map(Number)
  const isSorted = async () => {
    const now = await rates()
    // Equal neighbours are in order too. A rate that is not a number yet fails the comparison, so
    // the poll goes on until the cells are filled.
    return now.every((rate, index) => index === 0 || rate <= now[index - 1]!)
  }
  await expect.poll(isSorted).toBe(true)
  await page.keyboard.press('PageDown')
  await expect.poll(async () => (await column('#'))[0]).not.toBe('1')
  await expect.poll(quoted).toBe(true)
  // Taken from the second page, so that it has a way to climb. The XSHG added to its code below
  // fits codes beginning with 60.
  const climber = (await rows()).find((row) => row['代码']!.startsWith('60'))!
  await page.keyboard.press('PageUp')
  await expect.poll(async () => (await column('#'))[0]).toBe('1')

  // From here on only these tests move the ranks.
  await terminal.control('clock', { speed: '0' })
  const line = await page.$(`${shown} .grid-row:last-child .grid-cell:nth-child(3)`)
  // Keeps a point of the window and not an element, because another share will lie under it after
  // the ranks have changed.
  const { x, y } = await line!.clickablePoint()
  const pressed = await page.evaluateHandle(() => ({
    name: new Promise<string>((tell) => {
      // Reads the name in the row at the very moment of the press, in the capture phase and so
      // before the board's own handlers can change anything.
      const read = ({ target }: Event) =>
        tell(
          (target as Element)
            .closest('.grid-row')!
            .querySelector('.grid-cell:nth-child(4)')!
            .textContent!.trim(),
        )
      document.addEventListener('mousedown', read, { capture: true, once: true })
    }),
  }))
  await page.mouse.click(x, y)
  const name = await pressed.evaluate((watched) => watched.name)

  // Beyond every limit: shares that have reached theirs can fill the first page.
  const close = Number(climber['现价']) / (1 + Number(climber['涨幅%']) / 100)
  // The close is worked back from the price and its change: 10.50 at 5% gives 10.50 / 1.05 =
  // 10.00, and 10.00 * 1.4 = 14.00 is a rise of 40%. That puts the share on the first page and
  // pushes the last row out of its place.
  await terminal.control('price', {
    code: `${climber['代码']}.XSHG`,
    price: (close * 1.4).toFixed(2),
  })
  await expect.poll(() => column('代码')).toContain(climber['代码'])
  await expect.poll(isSorted).toBe(true)

  // A double-click between whose presses the ranks have changed.
  expect((await rows()).at(-1)!['名称']).not.toBe(name)
  // A click count of 2 makes this the second half of the double-click that began with the press at
  // this point above. The share that opens has to be the one under the first press, not the one
  // that lies there now.
  await page.mouse.click(x, y, { clickCount: 2 })
  await page.waitForSelector(`.tabbar-show-tab [title*="${name}"]`)
  await selectTab('报价-')
})

it('scrolls to the end of a whole market', async () => {
  const bar = (await (await page.$(`${shown} .quote-board-table .scroll-bar`))!.boundingBox())!
  await page.mouse.move(bar.x + 2, bar.y + 5)
  await page.mouse.down()
  // Far below the window, so the bar is pulled to its very end whatever its length.
  await page.mouse.move(bar.x + 2, 2_000, { steps: 8 })
  await page.mouse.up()
  const last = async () => Number((await column('#')).at(-1))
  await expect.poll(last).toBeGreaterThan(5_000)
  await expect.poll(holdsRowsInSight).toBe(true)
  // On the last page PageDown goes round to the first row.
  await page.keyboard.press('PageDown')
  await expect.poll(async () => (await column('#'))[0]).toBe('1')
})

it('holds no quotes while it is hidden, and is right at once when it is shown again', async () => {
  await expect.poll(quoted).toBe(true)
  const [first] = await rows()
  // The board gives only the code, so the full key with its exchange is looked up among those
  // held.
  const key = Object.keys(subscriptions.held()).find((held) => held.startsWith(first!['代码']!))!
  await selectTab('首页')
  // Holds only as long as this share is not on the watch list, which is what the home tab shows.
  await expect.poll(() => Object.keys(subscriptions.held())).not.toContain(key)
  await expect.poll(quoted).toBe(true)
  await terminal.picture('quoteBoard-watchList', page)

  const price = Number(first!['现价']) * 1.02
  // Changes the price while the board is hidden and holds no subscription. The old price is about
  // 2% off the new one and fails the 1% test below, so only a fresh one passes.
  await terminal.control('price', { code: key, price: price.toFixed(2) })
  await selectTab('报价-')
  const shownPrice = async () => {
    const row = (await rows()).find((each) => each['代码'] === first!['代码'])
    // A missing row gives NaN, which is below nothing, so the poll simply goes on.
    return Math.abs(Number(row?.['现价']) / price - 1) < 0.01
  }
  await expect.poll(shownPrice).toBe(true)
})

it('shows an index family and a futures exchange with their own columns', async () => {
  await open('指数', '股票指数', '上证指数')
  await expect.poll(quoted).toBe(true)
  // The keys of a row are the captions, so this tells which columns the board has.
  expect(Object.keys((await rows())[0]!)).not.toContain('换手%')
  await terminal.picture('quoteBoard-indices', page)

  // Nothing here switches the skin back, so the tests after this one run in blue.
  await page.locator('[title="换肤"]').click()
  await page.locator('button::-p-text(蓝色)').click()
  await open('期货', '上海期货交易所')
  await expect.poll(quoted).toBe(true)
  expect(Object.keys((await rows())[0]!)).toEqual(expect.arrayContaining(['持仓量', '投机度']))
  await terminal.picture('quoteBoard-futures-blue', page)
})

const openTab = (name: string) => `${shown} [role=tab][title="${name}"][aria-selected=true]`
/**
 * Throws when the element is missing, so false means that it is there without the focus.
 */
const hasFocus = (selector: string) =>
  page.$eval(`${shown} ${selector}`, (element) => element === document.activeElement)

it('opens a sector and sorts it by keys alone', async () => {
  await page.focus(`${shown} .sectors [title="全部A股"]`)
  await page.keyboard.press('Enter')
  await page.waitForSelector(openTab('全部A股'))
  // The futures list shown before may still be on the board; this column is one that shares are
  // given. While there are no rows at all, the empty object stands in.
  await expect.poll(async () => Object.keys((await rows())[0] ?? {})).toContain('换手%')
  await page.focus(`${shown} .board-header .last_px`)
  await page.keyboard.press('Enter')
  await page.waitForSelector(`${shown} .board-header .last_px[aria-sort=descending]`)
  // Enter is for the rows again, as it is after a click on a header.
  await page.keyboard.press('ArrowDown')
  expect(await hasFocus('.quote-board-table')).toBe(true)
  await page.locator(`${shown} .board-header .last_px`).click()
  expect(await hasFocus('.quote-board-table')).toBe(true)
})

it('keeps a double-click on a menu or a list from what lies beneath', async () => {
  await page.locator(`${shown} .sectors input`).fill('创业板')
  // The results close at the first click, and the second must not act on whatever lies beneath
  // them.
  await page.locator(`${shown} .sectors .results [title=创业板]`).click({ count: 2 })
  await page.waitForSelector(openTab('创业板'))
  // The next keys are for the rows, not for another search.
  expect(await hasFocus('.quote-board-table')).toBe(true)

  await expect.poll(quoted).toBe(true)
  await page.locator(`${shown} .grid-row:nth-child(5)`).click({ button: 'right' })
  // A double-click that got through to the row would open its quote page. That the tab is still
  // selected at the end shows that it did not.
  await page.locator('[role=menuitem]::-p-text(自选股)').click({ count: 2 })
  await page.locator(`${shown} .grid-row:nth-child(5)`).click({ button: 'right' })
  // The menu now offers to delete, so the share was added just once by the two clicks.
  await page.waitForSelector('[role=menuitem]::-p-text(删除自选股)')
  await page.keyboard.press('Escape')
  await page.waitForSelector(openTab('创业板'))

  const reached = await page.evaluateHandle(() => {
    const targets: string[] = []
    // Listens on the document itself, so an empty list shows that no double-click came up that
    // far. The targets are turned into text because elements cannot be handed to the test.
    document.addEventListener('dblclick', ({ target }) => targets.push(String(target)))
    return targets
  })
  await page.locator('header nav > button::-p-text(行情)').click()
  await page.locator('header nav ::-p-text(行情列表)').click({ count: 2 })
  expect(await reached.jsonValue()).toEqual([])
})

it('keeps a row selected when the window gets lower', async () => {
  await page.locator(`${shown} .grid-row:last-child .grid-cell:nth-child(3)`).click()
  const before = (await rows()).length
  await page.setViewport({ width: 1440, height: 700 })
  await expect.poll(async () => (await rows()).length).toBeLessThan(before)
  // With fewer rows the selected one would fall below the edge, so the board has to scroll until
  // it is the last in sight.
  await page.waitForSelector(`${shown} .grid-row:last-child.active`)
  // The later tests count on rows for the full height.
  await page.setViewport({ width: 1440, height: 860 })
})

it('holds its tab editor below the tab strip, and has the keyboard again after it', async () => {
  await page.locator(`${shown} [title="新建页签"]`).click()
  const head = await page.waitForSelector(`${shown} .editor > header`, { visible: true })
  await head!.hover()
  await page.mouse.down()
  // Aims at the very top of the window, above the tab strip, so that the editor has to be stopped
  // on its way.
  await page.mouse.move(700, 0, { steps: 3 })
  await page.mouse.up()
  const strip = (await (await page.$('.tabbar-show-tab'))!.boundingBox())!
  expect((await head!.boundingBox())!.y).toBeGreaterThan(strip.y + strip.height)
  await page.keyboard.press('Escape')
  await expect.poll(() => hasFocus('.quote-board-table')).toBe(true)
})

it('says that a list failed, shows no rows of the one before, and tries again', async () => {
  await terminal.control('trouble', { path: '/report/query', kind: 'fail' })
  // Does not use open, which would wait for rows that cannot come here. The sector is within reach
  // because the futures branch was opened earlier.
  await page.locator(`${shown} .sectors [title="郑州商品交易所"]`).click({ count: 2 })
  await page.waitForSelector(`${shown} .quote-board-table ::-p-text(列表未能加载)`)
  expect(await rows()).toEqual([])
  // Without arguments the call ends the failure, so the retry can succeed.
  await terminal.control('trouble')
  await page.locator(`${shown} .quote-board-table button::-p-text(重试)`).click()
  await expect.poll(async () => (await rows()).length).toBeGreaterThan(20)
})

it('says that it could not be sorted, and stays in its order', async () => {
  const before = await column('代码')
  await terminal.control('trouble', { path: '/quote/v1/sort', kind: 'fail' })
  await sortBy('last_px')
  await page.waitForSelector('::-p-text(未能排序，请稍后重试。)')
  // Read only after the notice has come, when the failed sorting has been dealt with and could
  // have disturbed the rows.
  expect(await column('代码')).toEqual(before)
  await terminal.control('trouble')
})

it('opens the quote page, which steps through the list', async () => {
  const [, second] = await rows()
  const cell = (row: number) => `${shown} .grid-row:nth-child(${row}) .grid-cell:nth-child(3)`
  // The first press closes the menu of another row.
  await page.locator(cell(4)).click({ button: 'right' })
  await page.waitForSelector('.rightMenuBox [role=menu]', { visible: true })
  // The menu of the fourth row is still open. The first press closes it and has to count as half
  // of the double-click all the same.
  await page.locator(cell(2)).click({ count: 2 })
  await expect
    .poll(() => page.evaluate(() => zuf.api.platform.getActiveTab()))
    .toMatchObject({
      code: '10100',
    })
  await page.waitForSelector(`${shown} ::-p-text(${second!['名称']})`)
})

it('gives keys the row that the arrows have just come to, also after tabs and menus were used', async () => {
  await selectTab('报价-')
  await page.locator(`${shown} .grid-row:first-child .grid-cell:nth-child(3)`).click()
  // Read before the keys are pressed: the three ArrowDown presses lead from the first row to the
  // fourth, and F5 has to open that one.
  const fourth = (await rows())[3]!
  await page.keyboard.press('ArrowDown')
  // Selects the tab that is already in front, which takes the keyboard to the tab strip; the next
  // arrow still has to reach the rows.
  await selectTab('报价-')
  await page.keyboard.press('ArrowDown')
  await page.locator('nav button::-p-text(分析)').click()
  await page.locator('.drawer ::-p-text(期权定价计算器)').click()
  await page.waitForSelector('.calculator', { visible: true })
  // Closes the calculator. The wait after it matters, since a key pressed too early would still go
  // to the calculator.
  await page.keyboard.press('Escape')
  await page.waitForSelector('.calculator', { hidden: true })
  await page.keyboard.press('ArrowDown')
  await page.keyboard.press('F5')
  const title = `行情-${fourth['名称']}`
  await page.waitForSelector(`.tabbar-show-tab [title="${title}"][aria-selected=true]`)

  await page.keyboard.press('F6')
  await expect.poll(() => hasFocus('.quote-board-table')).toBe(true)
  await page.locator(`${shown} [role=tab][title=宏观观察]`).click()
  await expect.poll(() => column('代码')).toContain('T9888')
  // No row of this list was clicked. It starts on its first row, so a single step comes to the
  // second.
  await page.keyboard.press('ArrowDown')
  await page.waitForSelector(`${shown} .grid-row:nth-child(2).active`)
})
