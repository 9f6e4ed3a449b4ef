/*
 * Tests the statistics views and the option calculator as a user meets them: by captions, keys,
 * exported workbooks and pictures. Each view is found by its data-code, and figures are read as
 * text and compared across views, with the export or with a price set through the terminal's
 * control. The tests share one page and its settings, so they put back window size and trouble
 * when done. Page errors are collected through a restart as well and must be none at the end.
 */
import { join } from 'node:path'
import reader from 'exceljs'
import type { Page } from 'puppeteer-core'
import { afterAll, beforeAll, expect, it } from 'vitest'
import { startTerminal, type Terminal } from '../support/terminal'

/** Seasons, correlations, volatilities, the regression and the option calculator. */
const [seasons, matrix, volatility, regression] = [10401, 10404, 10405, 10406].map(
  (code) => `[data-code="${code}"]`,
)
const calculator = '[aria-label="期权定价计算器"]'

let terminal: Terminal
let page: Page
const failures: string[] = []

/**
 * Sets both shared variables anew and attaches the error listener to the new page. With the home
 * of an earlier run it continues from that run's stored state.
 */
async function start(home?: string) {
  terminal = await startTerminal({ home })
  page = await terminal.signIn()
  page.on('pageerror', (error) => failures.push(String(error)))
  await page.setViewport({ width: 1440, height: 860 })
  await page.waitForSelector('[role=tabpanel]', { visible: true })
}

beforeAll(() => start())
afterAll(async () => {
  await terminal.stop()
  expect(failures).toEqual([])
})

/**
 * Does not wait: with nothing found it gives an empty list, and text an empty string. That is why
 * callers poll it wherever the view may still be loading.
 */
const texts = (selector: string) =>
  page.$$eval(selector, (found) => found.map((each) => each.textContent!.trim()))
const text = async (selector: string) => (await texts(selector)).join(' ')
/**
 * The caption may be just a part of the element's text, so the root must be narrow enough to
 * single out one target.
 */
const press = (root: string, caption: string) =>
  page.locator(`${root} ::-p-text(${caption})`).click()
const input = (label: string) => `${calculator} [aria-label="${label}"] input`
const valueOf = (label: string) =>
  page.$eval(input(label), (field) => (field as HTMLInputElement).value)

/**
 * Takes one picture in each skin and leaves the page in the white one.
 */
async function pictures(name: string) {
  for (const target of ['blue', 'white']) {
    await page.evaluate(
      (skin) => zuf.api.platform.publish('ChangeSkin', { target: skin, windowId: zuf.id }),
      target as 'blue' | 'white',
    )
    await page.waitForSelector(`#app.theme-${target}`)
    await terminal.picture(`${name}-${target}`, page)
  }
}

/**
 * Saves the view's table through its export menu and returns the rows as plain arrays. The file is
 * named by the digits of the selector, 10401.xlsx for the seasons, so views do not overwrite each
 * other.
 */
async function exported(view: string) {
  const path = join(terminal.home, `${view.replace(/\D/g, '')}.xlsx`)
  // The answer has to be ready before the menu entry opens the dialog for the file's name.
  terminal.answerDialogs(path)
  await press(`${view} .end`, '导出')
  await press(`${view} .end`, '导出数据')
  const book = new reader.Workbook()
  // Reading fails as long as the file is missing or incomplete, and the poll then tries again.
  await expect.poll(() => book.xlsx.readFile(path)).toBeTruthy()
  // exceljs counts rows and cells from 1 and leaves index 0 empty, so both levels drop their first
  // entry.
  return (book.worksheets[0]!.getSheetValues() as unknown[][]).slice(1).map((row) => row.slice(1))
}

it('seasons and volatilities move with the market, and export what they show', async () => {
  const legend = `${seasons} [aria-label="季节性走势"] .captions span`
  await terminal.openView('10401')
  await expect.poll(() => texts(legend)).toHaveLength(5)
  await pictures('seasons')
  // The clock is stopped before the price is set, so that 80000 can be looked for exactly below.
  await terminal.control('clock', { speed: '0' })
  await terminal.control('price', { code: 'CU888.XSGE', price: '80000' })
  await expect.poll(async () => (await texts(legend))[0]).toMatch(/:80000.00$/)
  await page.locator(`${seasons} tfoot td:nth-child(4)`).click()
  // From the cell clicked, the arrow key goes on to April, whose own chart then appears.
  await page.keyboard.press('ArrowRight')
  await page.waitForSelector(`${seasons} [aria-label="4月振幅"]`)
  expect((await exported(seasons!)).map((row) => row[5])).toContain(80000)

  const captions = `${volatility} [aria-label="历史波动率"] .captions`
  await terminal.openView('10405')
  await press(volatility!, '叠加收盘价')
  await expect.poll(() => text(captions)).toContain('收盘价 : 80000')
  const newest = await texts(`${volatility} tbody tr:first-child td`)
  // The table has the newest values on top, the export at its end. The first cell of the exported
  // row is dropped, and the overlaid closing price follows as an additional column.
  expect((await exported(volatility!)).at(-1)!.slice(1)).toEqual([...newest.map(Number), 80000])
  await pictures('volatility')
  await terminal.control('price', { code: 'CU888.XSGE', price: '81000' })
  await expect.poll(() => text(captions)).toContain('收盘价 : 81000')

  // Whoever comes to the screen has its keys.
  await terminal.openView('10401')
  await terminal.openView('10405')
  // The arrow keys below only reach the view once its frame has the focus.
  await page.waitForSelector(`${volatility} .screen-frame:focus`)
  await expect.poll(() => text(captions)).toContain('收盘价 : 81000')
  // One step left leaves the newest point, so the caption must stop showing its price.
  await page.keyboard.press('ArrowLeft')
  await expect.poll(() => text(captions)).not.toContain('收盘价 : 81000')
  await page.keyboard.press('ArrowDown')
  await expect.poll(() => text(`${volatility} tr[aria-selected=true] th`)).toBe('最新')
})

it("a cell of the matrix is the regression's R by values", async () => {
  await terminal.openView('10404')
  // One cell and 255 more make 256, a matrix of 16 by 16 that starts with a contract against
  // itself.
  await expect.poll(() => text(`${matrix} td`)).toMatch(/^1\.00( -?\d\.\d\d){255}$/)
  await page.locator(`${matrix} td:nth-child(3)`).click()
  await expect.poll(() => text(`${matrix} .captions`)).toMatch(/沪金主力:\d.*沪银主力:\d/)
  const cell = await text(`${matrix} td.selected`)
  // Row 2 of the export is that of 沪金主力: its name, the 1 against itself, then the cell that was
  // clicked, as a number.
  expect((await exported(matrix!))[2]!.slice(0, 3)).toEqual(['沪金主力', 1, Number(cell)])
  await pictures('correlation')

  await terminal.openView('10406')
  await expect.poll(() => text(`${regression} .captions`)).toMatch(/X=沪白银主力合约:-?[\d.]+%/)
  await pictures('regression')
  // The regression starts out with percentages; only by values is its fourth figure the one in the
  // matrix, compared as shown text.
  await press(regression!, '按数值')
  await expect.poll(async () => (await texts(`${regression} dd`))[3]).toBe(cell)
})

it('a scrolled matrix stays as it is while a picture is made of all of it', async () => {
  // In a window this small the matrix is larger than its frame and can be scrolled.
  await page.setViewport({ width: 1000, height: 600 })
  await terminal.openView('10404')
  await page.$eval(`${matrix} .matrix`, (shown) => shown.scrollTo(200, 100))
  // Runs in the page. It asks for the matrix that lies on top at the middle of the window, the one
  // a user sees, and so would notice if another took its place.
  const seen = () => {
    const { scrollLeft, scrollTop } = document.elementFromPoint(500, 300)!.closest('.matrix')!
    return [scrollLeft, scrollTop]
  }
  // Started before the export and awaited after it, because the marked state is short-lived. The
  // function is put in as source text so that it runs in the page at the very change that brings
  // the mark.
  const meanwhile = page.waitForFunction(
    `document.querySelector('.pictured') && (${String(seen)})()`,
    { polling: 'mutation' },
  )
  terminal.answerDialogs(join(terminal.home, 'matrix.png'))
  await press(`${matrix} .end`, '导出')
  await press(`${matrix} .end`, '导出图片')
  expect(await (await meanwhile).jsonValue()).toEqual([200, 100])
  await page.waitForFunction(() => !document.querySelector('.pictured'))
  expect(await page.evaluate(seen)).toEqual([200, 100])
  await page.setViewport({ width: 1440, height: 860 })
})

it('says when bars cannot be loaded, and shows no figures of the choice before', async () => {
  await terminal.openView('10406')
  await terminal.control('trouble', { path: '/quote/v1/kline', kind: 'fail' })
  // Two changes of period make sure that new bars are needed while loads fail.
  await press(regression!, '日线')
  await press(regression!, '周线')
  await page.waitForSelector(`${regression} [data-load-state=failed]`)
  expect(await text(`${regression} dd`)).toBe('- - - - -')
  await terminal.openView('10404')
  await press(matrix!, '指数相关性')
  await expect.poll(() => text(`${matrix} [role=alert]`)).toContain('未能加载')
  await terminal.control('trouble')
  await press(`${matrix} [role=alert]`, '重试')
  // One and 48 more are 49 cells, 7 by 7, for the seven members of this template.
  await expect.poll(() => text(`${matrix} td`)).toMatch(/^1\.00( -?\d\.\d\d){48}$/)
})

it('prices a listed option by its own terms', async () => {
  await page.evaluate(() => zuf.api.platform.publish('vyr/main/tab/create', { code: '10407' }))
  await press(`${calculator} .actions button`, '计算')
  await expect.poll(() => text(`${calculator} [role=alert]`)).toBe('标的名称不能为空')
  await press(calculator, '场内期权')
  await press(calculator, '选择品种')
  await expect.poll(() => text('[aria-label="选择期权"] .grid-cell')).toContain('购')
  await terminal.picture('option-chooser', page)
  await press('[aria-label="选择期权"]', '确定')
  await expect.poll(() => valueOf('标的名称')).not.toBe('')
  await press(`${calculator} .actions button`, '计算')
  // An empty field counts as 0, so the poll waits for a result; a call option has a positive
  // Delta.
  await expect.poll(async () => Number(await valueOf('Delta'))).toBeGreaterThan(0)
  await pictures('option-calculator')
  await page.locator(`${calculator} header .close`).click()
})

it('an own template survives a restart, a change of a built-in one does not', async () => {
  const picker = '[aria-label="设置品种"]'
  await terminal.openView('10404')
  await press(matrix!, '设置品种')
  await page.locator(`${picker} .grid-row:nth-child(2) .grid-cell`).click()
  await page.locator(`${picker} [aria-label="添加"]`).click()
  // The seven of the template chosen in an earlier test plus the one just added.
  await expect.poll(() => texts(`${picker} [role=option]`)).toHaveLength(8)
  await terminal.picture('correlation-picker', page)
  await press(picker, '确定')
  await press(matrix!, '另存为')
  await page.locator('[aria-modal] input').fill('我的')
  await press('[aria-modal]', '确定')
  await expect.poll(() => text(`${matrix} .template-strip`)).toContain('我的')

  await terminal.stop()
  await start(terminal.home)
  await terminal.openView('10404')
  await expect.poll(() => texts(`${matrix} tbody th`)).toHaveLength(8)
  // The built-in template is back at seven members although one was added to it before saving
  // under the new name.
  await press(matrix!, '指数相关性')
  await expect.poll(() => texts(`${matrix} tbody th`)).toHaveLength(7)
})
