/*
 * Drives the built gallery page in a real browser and checks how its widgets answer to mouse,
 * keys, resizing and a change of skin. One preview server, one browser and one page serve the
 * whole run; the page is loaded anew before each test, which then picks its sample from the
 * navigation. Small helpers turn a selector into texts or a rectangle, and the tests compare these
 * with plain values. Reads through $eval and $$eval take the page as it is at that moment, so
 * where the page needs time a test waits for a selector or polls. Errors thrown in the page gather
 * in one shared list that is judged after the last test.
 */
import { existsSync, mkdirSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import { read, utils } from '@e965/xlsx'
import { launch, type Browser, type Page } from 'puppeteer-core'
import { preview, type PreviewServer } from 'vite'
import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { findEngine } from '@/shell/engine/find'
import { PATIENCE } from '../support/terminal'

/**
 * The URL '../..' resolves to a folder and keeps its closing slash, which is why the paths below
 * join onto root without a separator.
 */
const root = fileURLToPath(new URL('../..', import.meta.url))
const pictures = `${root}test/pictures/`
const wide = { width: 1100, height: 680 }

let server: PreviewServer
let browser: Browser
let page: Page
/**
 * Errors of the page do not fail the test that caused them: they wait here until afterAll, which
 * fails the run and shows their texts.
 */
const failures: string[] = []

beforeAll(async () => {
  // The preview serves finished files and builds nothing, so without this check a missing build
  // would only show up as a timeout in each test.
  if (!existsSync(`${root}app/dist/gallery.html`)) throw new Error('Build the pages first.')
  // Port 0 lets the system pick a free port, so runs can go side by side. The real address is
  // known only afterwards, from resolvedUrls.
  server = await preview({ configFile: `${root}vite.config.ts`, preview: { port: 0 } })
  // Chromium refuses to start as root with its sandbox on, as in many containers. On Windows
  // getuid does not exist, hence the optional call.
  const args = process.getuid?.() === 0 ? ['--no-sandbox'] : []
  browser = await launch({ executablePath: findEngine(), args })
  page = await browser.newPage()
  page.setDefaultTimeout(PATIENCE)
  page.on('pageerror', (error) => failures.push(String(error)))
})

afterAll(async () => {
  // Either may still be undefined when beforeAll failed halfway. The list of errors is judged
  // last, so that a failure there leaves no browser or server running.
  await browser?.close()
  await server?.close()
  expect(failures).toEqual([])
})

beforeEach(async () => {
  // Some tests narrow the window, and the page object is shared, so the size is set back before
  // each load.
  await page.setViewport(wide)
  await page.goto(`${server.resolvedUrls!.local[0]}gallery.html`)
  await page.waitForSelector('nav button')
})

/**
 * Returns after the click, not after the sample has been drawn. A test that reads with texts
 * straight away has to wait for one of the sample's elements first.
 */
const open = (sample: string) => page.locator(`nav ::-p-text(${sample})`).click()
/**
 * Does not wait: with no match it gives an empty list at once.
 */
const texts = (selector: string) =>
  page.$$eval(selector, (elements) => elements.map((element) => element.textContent!.trim()))
/**
 * No match gives '' and several matches are joined by commas, so comparing with a single value
 * also shows that just one element matched.
 */
const text = async (selector: string) => (await texts(selector)).join()

/** The rectangle of the first element that fits, rounded to whole px. */
async function box(selector: string) {
  const { x, y, width, height } = (await (await page.waitForSelector(selector))!.boundingBox())!
  // The edges are rounded, not the width and height, so that two boxes that touch get the same
  // number. With x 10.4 and width 20.4 the right edge is 30.8 and becomes 31; rounding the parts
  // first would give 10 + 20 = 30.
  const [left, top, right, bottom] = [x, y, x + width, y + height].map(Math.round)
  return { left: left!, top: top!, right: right!, bottom: bottom! }
}

async function drag(from: [number, number], to: [number, number]) {
  await page.mouse.move(...from)
  await page.mouse.down()
  // Moves in four steps, so the page sees a drag under way and not just a jump. The target may lie
  // outside the window, which tests use to pull something past its limit.
  await page.mouse.move(...to, { steps: 4 })
  await page.mouse.up()
}

/** The wheel takes one step of each burst, so a test pauses as a hand does. */
async function turnWheel(deltaY: number) {
  await page.mouse.wheel({ deltaY })
  await new Promise((resolve) => setTimeout(resolve, 120))
}

/** Whether a text is drawn in red rather than in green. */
const isRed = (selector: string) =>
  page.$eval(selector, (element) => {
    // The computed colour reads like 'rgb(200, 30, 40)', and the first two numbers are red and
    // green: 200 > 30 counts as red. Equal parts, as in grey or white, count as not red.
    const [red = 0, green = 0] = getComputedStyle(element).color.match(/\d+/g)!.map(Number)
    return red > green
  })

const firstRow = () => text('.grid-row:first-child .grid-cell:first-child')

test('a table of 100,000 rows is walked by wheel, keys and scrollbar', async () => {
  await open('表格')
  await page.waitForSelector('.grid-row')
  // Counts the rows that are drawn, not those of the table: fewer than 30 of the 100,000 are in
  // the document. The steps below reckon with this number, since it depends on the window's
  // height.
  const rows = (await texts('.grid-row')).length
  expect(rows).toBeLessThan(30)

  // A wheel event goes to whatever lies under the pointer, so the pointer has to be over the table
  // first.
  await page.mouse.move(500, 300)
  await turnWheel(100)
  await vi.waitFor(async () => expect(await text('.selected')).toBe('3'))

  // The selection is counted from 0 and the first cell of a row from 1: the fifth row is selected
  // as 4.
  await page.locator('.grid-row:nth-child(5) .grid-cell:nth-child(2)').click()
  expect(await text('.selected')).toBe('4')
  await page.keyboard.press('PageDown')
  // With 25 rows drawn, PageDown comes to index 24, the last row in sight, and the first row is
  // still 1. The next ArrowDown selects 25 and has to scroll, so the first row becomes 2.
  expect([await text('.selected'), await firstRow()]).toEqual([String(rows - 1), '1'])
  await page.keyboard.press('ArrowDown')
  expect([await text('.selected'), await firstRow()]).toEqual([String(rows), '2'])

  const bar = await box('.scroll-bar')
  // Pulled far below the window, the bar stops at the end. With 25 rows drawn the first one is
  // then 100,000 - 25 + 1 = 99,976, and the selection is at index 99,999.
  await drag([bar.left + 2, bar.top + 5], [bar.left + 2, 2000])
  expect(await firstRow()).toBe(String(100_000 - rows + 1))
  expect(await text('.selected')).toBe('99999')
  expect((await texts('.grid-row')).length).toBe(rows)
  // On the last row the key has nowhere to go, and the table reports this to its host.
  await page.keyboard.press('ArrowDown')
  expect(await text('.heard')).toBe('到头 arrow down')
})

test('a table keeps its frozen columns in place and reports how to sort', async () => {
  // The narrow window leaves the columns too little room, so that there is something to scroll
  // sideways.
  await page.setViewport({ ...wide, width: 600 })
  await open('表格')
  const name = '.grid-row:first-child .grid-cell:nth-child(2)'
  const price = '.grid-row:first-child .grid-cell:nth-child(3)'
  const before = { name: await box(name), price: await box(price) }
  // After a scroll of 120 px the name has to stand where it stood, while the price has moved left
  // by just those 120 px.
  await page.$eval('.grid-row', (row) => (row.closest('.content')!.scrollLeft = 120))
  expect(await box(name)).toEqual(before.name)
  expect((await box(price)).left).toBe(before.price.left - 120)

  const header = page.locator('.table-header .column:nth-child(2)')
  await header.click()
  expect(await text('.heard')).toBe('排序 name down')
  await header.click()
  expect(await text('.heard')).toBe('排序 name up')
})

test('a table that was hidden for a while goes on where it was', async () => {
  await open('表格')
  await page.waitForSelector('.grid-row')
  const rows = (await texts('.grid-row')).length
  const display = (value: string) =>
    page.$eval('main', (main, shown) => void (main.style.display = shown), value)
  await display('none')
  // A frame's callbacks run before its layout and its resize observers. The timeout set from
  // within one runs after them, when the table has had its chance to react to a size of zero.
  await page.evaluate(() => new Promise((done) => requestAnimationFrame(() => setTimeout(done))))
  expect((await texts('.grid-row')).length).toBe(rows)
  await display('')
  // Read without waiting: the rows have to be there still, not drawn again after a while.
  expect((await texts('.grid-row')).length).toBe(rows)
})

test('rows are selected with Shift and Ctrl', async () => {
  await open('表格')
  const click = async (row: number, key?: 'Shift' | 'Control') => {
    // The key is held for this one click only, or the next plain click would extend or toggle as
    // well.
    if (key) await page.keyboard.down(key)
    await page.locator(`.grid-row:nth-child(${row}) .grid-cell:nth-child(3)`).click()
    if (key) await page.keyboard.up(key)
  }
  const marked = () => texts('.grid-row.active .grid-cell:first-child')
  await click(3)
  await click(6, 'Shift')
  // Shift takes the range from the row clicked before, 3 to 6, and Control then takes 5 out and
  // leaves the others. Row numbers equal child positions here because the table is still at its
  // top.
  expect(await marked()).toEqual(['3', '4', '5', '6'])
  await click(5, 'Control')
  expect(await marked()).toEqual(['3', '4', '6'])
})

test('tabs fold into a list while the window narrows', async () => {
  await open('页签')
  const shown = () => page.$$eval('.groups > .tab:not(.away)', (tabs) => tabs.length)
  // The list button shows that the tabs have been folded for the wide window, so the count taken
  // next is a settled one.
  await page.waitForSelector('.groups .more')
  const atFirst = await shown()
  await page.setViewport({ ...wide, width: 600 })
  await vi.waitFor(async () => expect(await shown()).toBeLessThan(atFirst))

  // The last entry of the list is a tab that had no room. Once chosen it has to become the active
  // one and also be brought within the 600 px.
  await page.locator('.groups .more').click()
  await page.locator('.groups .more li:last-child button').click()
  await vi.waitFor(async () => expect(await text('.groups .active')).toBe('自选组合16'))
  expect((await box('.groups .active')).right).toBeLessThan(600)
})

test('a catalogue is as large as the group that it shows', async () => {
  await open('页签')
  const icon = page.locator('.artificial-tab .tab:nth-child(3) [aria-label="更多"]')
  await icon.click()
  await page.locator('.catalog nav ::-p-text(概念)').click()
  // The catalogue is opened twice with a press elsewhere between, so its second showing, with
  // another group, has to be measured afresh and not keep a height that cuts the list.
  await page.mouse.click(900, 600)
  await icon.click()
  await page.locator('.catalog nav ::-p-text(地区)').click()
  const isCut = () =>
    page.$eval('.catalog .content', (list) => list.scrollHeight > list.clientHeight)
  await vi.waitFor(async () => expect(await isCut()).toBe(false))
})

test('a submenu near the corner opens inside the page, and a choice closes the menu', async () => {
  await open('菜单')
  // This is 40 px from the right edge of the 1100 px window, so a submenu has no room on the
  // right.
  await page.mouse.click(1060, 240, { button: 'right' })
  await page.locator('.menu ::-p-text(周期)').hover()
  const submenu = await box('.menu .menu.placed')
  expect(submenu.left).toBeGreaterThanOrEqual(0)
  // The submenu has to lie to the left of its menu; 2 px of overlap are allowed. The first match
  // of '.menu' is the outer menu, as the submenu is nested in it.
  expect(submenu.right).toBeLessThanOrEqual((await box('.menu')).left + 2)
  expect(submenu.bottom).toBeLessThanOrEqual(wide.height)

  await page.locator('.menu ::-p-text(周线)').click()
  expect(await text('.chosen')).toBe('周线')
  expect(await page.$('.menu')).toBeNull()
})

test('a context menu is used with the keyboard, and a press elsewhere only closes it', async () => {
  await open('菜单')
  await page.mouse.click(300, 200, { button: 'right' })
  for (const key of ['ArrowDown', 'ArrowDown', 'Enter'] as const) await page.keyboard.press(key)
  const checked = () => page.$$eval('.menu [aria-checked="true"]', (entries) => entries.length)
  expect(await checked()).toBe(0)
  // The same button opens the floating window when no menu is open, as a later test shows. Here
  // the press is used up by closing the menu, and the window stays in the document unseen.
  await page.locator('::-p-text(浮动窗口)').click()
  expect(await page.$('.menu')).toBeNull()
  expect(await page.$eval('.modal', (modal) => modal.checkVisibility())).toBe(false)
})

test('a press inside an embedded page closes an open list', async () => {
  await open('菜单')
  await page.evaluate(() => {
    // Presses inside a frame go to the frame's own document, and the page around it hears no mouse
    // event. An open list has to notice them in some other way.
    const frame = Object.assign(document.createElement('iframe'), { srcdoc: '<p>page</p>' })
    frame.style.cssText = 'position: fixed; left: 400px; top: 450px'
    document.body.append(frame)
  })
  await page.locator('.dropdown button').click()
  expect((await texts('.dropdown li')).slice(0, 2)).toEqual(['1日', '2日'])
  // A frame is 300 by 150 px unless told otherwise, so this point lies inside the one placed at
  // 400, 450.
  await page.mouse.click(500, 500)
  await vi.waitFor(async () => expect(await texts('.dropdown li')).toEqual([]))
})

test('a floating window is dragged and stays inside the page', async () => {
  await open('菜单')
  await page.locator('::-p-text(浮动窗口)').click()
  const modal = '.modal[aria-label="指标参数"]'
  const { left, top, right, bottom } = await box(modal)
  expect([left, top]).toEqual([280, 90])
  // The window is pulled beyond the lower left corner and has to stop with its left edge at 0 and
  // its bottom at 680.
  await drag([left + 20, top + 10], [-200, 2000])
  expect(await box(modal)).toMatchObject({ left: 0, bottom: wide.height })
  // Grips the same spot of the window at its new place: if it is 300 px high, its top is now at
  // 380 and the press lands at 20, 390. Upwards it stops at 26, not at 0.
  await drag([20, wide.height - (bottom - top) + 10], [3000, -50])
  expect(await box(modal)).toMatchObject({ right: wide.width, top: 26 })

  // The next showing starts from the requested position again.
  await page.locator(`${modal} [aria-label="关闭"]`).click()
  await page.locator('::-p-text(浮动窗口)').click()
  expect(await box(modal)).toEqual({ left, top, right, bottom })
})

test('keys typed into a dialog do not reach the page', async () => {
  await page.evaluate(() => {
    // Each keydown that gets as far as the document adds to the title, so an empty title at the
    // end shows that the dialog kept them all. The Chinese characters are inserted without key
    // events; the digits and Enter do the checking.
    document.addEventListener('keydown', ({ key }) => (document.title += key))
    document.title = ''
  })
  await page.locator('.row ::-p-text(名称)').click()
  await page.waitForSelector('form input')
  await page.keyboard.type('组合1')
  await page.keyboard.press('Enter')
  expect(await text('form p')).toBe('该名字已存在，请输入其他名称')
  // The first name is taken, so the form stays open with its notice. One more digit makes a name
  // that is accepted.
  await page.keyboard.type('9')
  await page.keyboard.press('Enter')
  expect(await page.$('form')).toBeNull()
  expect(await page.title()).toBe('')
})

test('a message breaks its lines, counts down and leaves the page', async () => {
  // Watched from within the page, which misses no second however late the driver is.
  const seen = await page.evaluateHandle(() => {
    // The set stays in the page and the test holds a handle to it. Mutations that change neither
    // the line breaks nor the button's text add nothing to it.
    const states = new Set<string>()
    new MutationObserver(() => {
      const button = document.querySelector<HTMLElement>('[role="dialog"] .el-button')
      if (!button || states.size > 1) return
      states.add(
        `${document.querySelectorAll('[role="dialog"] p br').length} ${button.textContent}`,
      )
      // Two states prove the countdown, so the message is confirmed from here and need not run
      // down to zero.
      if (states.size > 1) button.click()
    }).observe(document.body, { subtree: true, childList: true, characterData: true })
    return states
  })
  await page.locator('.row ::-p-text(消息)').click()
  // A Set does not survive the way from the page to the test, so it is spread into an array first.
  await expect
    .poll(() => seen.evaluate((states) => [...states]))
    .toEqual(['1 确定 (5s)', '1 确定 (4s)'])
  expect(await page.$('.content p br')).toBeNull()
})

test('a tree loads what is opened, and finds a sector that was never in sight', async () => {
  await open('树')
  const tree = '.tree:first-child .line'
  await page.waitForSelector(`${tree} .arrow svg`)
  expect(await texts(tree)).toHaveLength(6)
  await page.locator(`${tree} .arrow`).click()
  // Opening one node brings ten more lines, 6 + 10 = 16.
  expect(await texts(tree)).toHaveLength(16)

  await page.locator('.search input').fill('材料65')
  await page.waitForSelector('.results li')
  // One step down in the results comes to 材料650. Its branch was not opened before, so the tree has
  // to open the way to it, and then scroll until it is in sight.
  await page.keyboard.press('ArrowDown')
  await page.keyboard.press('Enter')
  await vi.waitFor(async () => expect(await text('.tree .selected')).toBe('材料650'))
  expect((await box('.tree .selected')).bottom).toBeLessThanOrEqual((await box('.tree')).bottom)
})

test('checking a node checks what lies below it', async () => {
  await open('树')
  await page.locator('.tree:nth-child(2) .line:nth-child(3) .check').click()
  // One click on a node gives three codes: the check went down more than one level, from 12 to
  // 121.
  expect(await text('.checked')).toBe('11 12 121')
})

test('a search lists below its field, or above it where there is no room', async () => {
  await open('输入')
  await page.locator('.instrument input').fill('300')
  await page.waitForSelector('[role=option]')
  // The edges have to meet exactly, which works because box rounds edges and not sizes.
  expect((await box('.results')).top).toBe((await box('.instrument')).bottom)
  await page.locator('[role=option] ::-p-text(沪深300ETF)').click()
  const shown = () => page.$eval('.instrument input', (input) => input.value)
  await expect.poll(shown).toBe('510300 沪深300ETF')
  await page.locator('.low input').fill('0')
  // The scroll bar shows that the list is filled, so its height is final when it is measured.
  await page.waitForSelector('.results .scroll-bar')
  expect((await box('.results')).bottom).toBe((await box('.low')).top)
})

/** The data address that the page hands over to be saved. */
async function exported(choice: string) {
  await open('输入')
  // Saving ends in a scripted click on a link. Replacing that click starts no download and keeps
  // the address on the body, where the test can wait for it. It has to be a function and not an
  // arrow, since 'this' is the link. The next load of the page undoes it.
  await page.evaluate(() => {
    HTMLAnchorElement.prototype.click = function () {
      document.body.dataset.saved = this.href
    }
  })
  await page.locator('.export').click()
  await page.locator(`.export ::-p-text(${choice})`).click()
  await page.waitForSelector('body[data-saved]')
  return page.evaluate(() => document.body.dataset.saved!)
}

test('an exported workbook holds its rows', async () => {
  // A data address has its base64 content after the comma, so the second part is the workbook
  // itself.
  const { Sheets } = read((await exported('导出数据')).split(',')[1], { type: 'base64' })
  expect(utils.sheet_to_csv(Sheets.Sheet1!)).toBe('成交量\n100\n40\n65\n30\n80\n55')
})

test("an exported picture holds its canvas, on the page's colour", async () => {
  const colours = await page.evaluate(
    async (src) => {
      const image = Object.assign(new Image(), { src })
      await image.decode()
      // A new canvas is transparent black. Had the picture no background of its own, the second
      // point would read as 0, 0, 0 and not as white.
      const context = new OffscreenCanvas(image.width, image.height).getContext('2d')!
      context.drawImage(image, 0, 0)
      const at = (x: number, y: number) => [...context.getImageData(x, y, 1, 1).data].slice(0, 3)
      // Each part is only judged as above or below the middle, so that small differences in shade
      // do not matter.
      return [at(20, 50), at(70, 20)].map((colour) => colour.map((part) => part > 128))
    },
    await exported('导出图片'),
  )
  // A red bar, and white above the next one.
  expect(colours).toEqual([
    [true, false, false],
    [true, true, true],
  ])
})

test('the sides of an option chain scroll as mirror images, with their rows level', async () => {
  await open('期权')
  // Both numbers tell how far a side is scrolled away from the middle. With a scroll width of 900,
  // a client width of 500 and scrollLeft 340 the calls are 900 - 500 - 340 = 60 px away, and the
  // puts match at scrollLeft 60.
  const fromMiddle = () =>
    page.$$eval('.side .content', ([calls, puts]) => [
      calls!.scrollWidth - calls!.clientWidth - calls!.scrollLeft,
      puts!.scrollLeft,
    ])
  await page.waitForSelector('.side .grid-row')
  await expect.poll(fromMiddle).toEqual([0, 0])
  await page.$eval('.side:last-child .content', (puts) => (puts.scrollLeft = 60))
  await expect.poll(fromMiddle).toEqual([60, 60])
  // More than can be scrolled, so the browser stops at the end, which is the middle for the calls.
  // This time the calls lead and the puts follow.
  await page.$eval('.side .content', (calls) => (calls.scrollLeft = calls.scrollWidth))
  await expect.poll(fromMiddle).toEqual([0, 0])
  const lastRows = ['.side', '.middle'].map((part) => box(`${part} .grid-row:last-child`))
  const [side, middle] = await Promise.all(lastRows)
  expect(middle!.bottom).toBe(side!.bottom)
})

test('the notice of missing rights names whom to ask, and comes again after it was closed', async () => {
  await open('综合屏')
  // The second round fails if closing the notice also kept it from being shown again.
  for (let times = 0; times < 2; times++) {
    await page.locator('::-p-text(查看提示)').click()
    await page.waitForSelector('[role=dialog]', { visible: true })
    expect(await text('[role=dialog] p')).toMatch(/400-000-0000.*service@devuzud\.example/)
    await page.locator('[role=dialog] header button').click()
    await page.waitForSelector('[role=dialog]', { hidden: true })
  }
})

test('a curve is drawn anew in the colours of another skin, and in the size of its room', async () => {
  await open('曲线')
  await page.waitForSelector('main canvas')
  const drawing = () => page.$eval('main canvas', (canvas) => canvas.toDataURL())
  const white = await drawing()
  // This entry switches the skin and leaves the curve where it is. A canvas keeps its pixels when
  // styles change, so a different picture shows that it was drawn again.
  await open('换肤')
  await expect.poll(async () => (await drawing()) === white).toBe(false)
  await page.setViewport({ ...wide, width: 600 })
  await expect.poll(async () => (await box('main canvas')).right).toBeLessThanOrEqual(600)
})

test('both skins show every widget, with the colours that the user chose for rises', async () => {
  mkdirSync(pictures, { recursive: true })
  for (const skin of ['white', 'blue']) {
    // The selector leaves out the buttons after '.space', so the loop does not press the two
    // switches used below.
    for (const sample of await texts('nav button:not(.space ~ *)')) {
      await open(sample)
      await page.screenshot({ path: `${pictures}gallery-${skin}-${sample}.png` })
    }
    await open('表格')
    await page.waitForSelector('.increase')
    expect([await isRed('.increase'), await isRed('.decrease')]).toEqual([true, false])
    await open('涨跌配色')
    expect([await isRed('.increase'), await isRed('.decrease')]).toEqual([false, true])
    // The second press puts the rise colours back, so the next round starts from the same setting
    // in the other skin.
    await open('涨跌配色')
    await open('换肤')
  }
})

test("the library's dictionaries stand beside the host's, with what differs marked", async () => {
  await open('字典')
  await page.waitForSelector('[aria-label=组件库] .differs')
  // The array has to match in length and order too: exactly these two entries are marked.
  expect(await texts('[aria-label=组件库] .differs')).toEqual([
    expect.stringMatching(/^NEEQ.*"OC"/),
    expect.stringMatching(/^XHKG-I.*"HI"/),
  ])
  await page.screenshot({ path: `${pictures}gallery-dictionaries.png` })
})

test('the dollar is shown on both shores, with the spread between them', async () => {
  await open('外汇')
  await page.waitForSelector('.grid-row')
  expect(await text('.offshore-snapshot')).toContain('7.1100/7.1104')
  expect(await text('.grid-row:nth-child(3)')).toContain('134/134 BP')
  expect(await isRed('.grid-row:nth-child(3) span')).toBe(true)
})
