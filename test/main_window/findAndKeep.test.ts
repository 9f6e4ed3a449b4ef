import { writeFileSync } from 'node:fs'
import { join } from 'node:path'
import type { Page } from 'puppeteer-core'
import { afterAll, beforeAll, expect, it } from 'vitest'
import { keyboardIn } from '../support/hands'
import { startTerminal, type Terminal } from '../support/terminal'

let terminal: Terminal
let page: Page

async function start(home?: string) {
  terminal = await startTerminal({ home })
  await terminal.control('clock', { time: '20261225103000', speed: '1' })
  page = await terminal.signIn()
  await page.setViewport({ width: 1366, height: 728 })
  await page.waitForSelector('[role=tabpanel]', { visible: true })
}
beforeAll(() => start())
afterAll(() => terminal.stop())

const texts = (selector: string) =>
  page.$$eval(selector, (all) => all.map((each) => each.textContent!.replace(/\s+/g, '')))
const text = (selector: string) => async () => (await texts(selector)).join()
const shownTab = text('header [role=tab][aria-selected=true]')
const press = (caption: string, within = '') =>
  page.locator(`${within} button::-p-text(${caption})`).click()

const [GROUPS, MEMBERS] = ['[aria-label=我的板块] li', '[aria-label=成份股] li']
const groups = () => texts(GROUPS)
const members = () => texts(`${MEMBERS} .code`)

async function enter(typed: string) {
  await page.keyboard.type(typed)
  await page.keyboard.press('Enter')
}

async function dismiss(message: string) {
  const box = await page.waitForSelector(`[aria-modal=true]:has(p) p::-p-text(${message})`, {
    visible: true,
  })
  await page.keyboard.press('Enter')
  await page.waitForFunction((shown) => !shown!.isConnected, {}, box)
}

/** Drags a row to the upper edge of another one. */
async function drag(rows: string, from: number, before: number) {
  const boxes = await Promise.all((await page.$$(rows)).map((row) => row.boundingBox()))
  const x = boxes[from]!.x + 30
  await page.mouse.move(x, boxes[from]!.y + 12)
  await page.mouse.down()
  await page.mouse.move(x, boxes[before]!.y + 2, { steps: 8 })
  await page.waitForSelector(`${rows}:is(.drop-below, .drop-above)`)
  await page.mouse.move(x, boxes[before]!.y + 3)
  await page.mouse.up()
}

it('leads from keys, however fast they come, to a share, a ranking and an index', async () => {
  await page.locator('footer .network').click()
  await enter('600519')
  await expect.poll(text('.quote-page .stock-title')).toContain('贵州茅台')
  expect(await page.$('.keyboard-wizard')).toBeNull()
  // A press elsewhere before the search has answered takes nothing back.
  await page.locator('header [role=tab]::-p-text(首页)').click()
  await enter('000333')
  // The click lands beside the tabs, where nothing is to go to.
  await page.mouse.click(900, 72)
  await expect.poll(shownTab).toBe('行情-美的集团')
  expect(await page.$('.keyboard-wizard')).toBeNull()

  await page.keyboard.type('61')
  await expect.poll(text('.keyboard-wizard [role=option]')).toMatch(/^61上海A股涨幅排名快捷键/)
  await terminal.picture('wizard', page)
  await page.keyboard.press('Enter')
  await expect.poll(shownTab).toBe('报价-上证A股')

  await page.keyboard.press('F4')
  await expect.poll(text('.quote-page .stock-title')).toContain('深证成指')
})

it('takes what follows a choice at once for a part of it, and leaves a later tab in front', async () => {
  const home = page.locator('header [role=tab]::-p-text(首页)')
  await home.click()
  await enter('600036')
  await page.keyboard.press('F5')
  await expect.poll(text('.quote-page .stock-title')).toContain('招商银行')
  await expect.poll(text('.quote-page [aria-label=周期] .chosen')).toBe('日线')
  await enter('600519')
  await press('相似K线', '.quote-page')
  await expect.poll(text('[data-code="10605"] section > header > span')).toContain('贵州茅台')

  await home.click()
  await page.locator('section[aria-label=自选股] .grid-row').click({ count: 2 })
  await home.click()
  await expect.poll(text('header [role=tab]')).toContain('行情-贵州茅台')
  expect(await shownTab()).toBe('首页')

  await page.keyboard.type('000333')
  const field = await page.waitForSelector('.keyboard-wizard input:focus')
  // Enter comes before the search has answered.
  await field!.evaluate((input) => {
    input.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true }))
    document.querySelector<HTMLElement>('header .strip [role=tab]')!.click()
  })
  await expect.poll(text('header [role=tab]')).toContain('行情-美的集团')
  expect(await shownTab()).toBe('首页')
})

it('takes the keyboard from an embedded page', async () => {
  const port = await page.evaluate(async () => (await zuf.api.user.getNetwork()).mainSite['@Port'])
  const url = `http://127.0.0.1:${port}/web/page/10606`
  await page.evaluate(
    (address) => zuf.api.platform.publish('vyr/main/tab/create', { isThird: true, url: address }),
    url,
  )
  const frame = await page.waitForFrame((each) => each.url().startsWith(url))
  await frame.locator('h1').click()
  await keyboardIn(frame)
  await page.keyboard.type('p')
  await page.waitForSelector('.keyboard-wizard input:focus')
  await enter('ayh')
  await expect.poll(text('.quote-page .stock-title')).toContain('平安银行')
})

it('leaves its keys to an input method, and finds the name that it writes', async () => {
  const keyboard = await page.createCDPSession()
  const compose = (text: string) =>
    keyboard.send('Input.imeSetComposition', { text, selectionStart: 0, selectionEnd: 0 })
  const typed = () => page.$eval('.keyboard-wizard input', (field) => field.value)
  await press('代码/名称/简拼/功能')
  await page.waitForSelector('.keyboard-wizard input:focus')
  await compose('zhaoshang')
  await page.keyboard.press('Escape')
  expect(await typed()).toBe('zhaoshang')
  await page.keyboard.sendCharacter('招商银行')
  await page.waitForSelector('.keyboard-wizard ::-p-text(600036.SH)')
  await page.keyboard.press('Enter')
  await expect.poll(text('.quote-page .stock-title')).toContain('招商银行')

  // The input method has missed the first letter of the next name.
  await page.keyboard.type('p')
  await page.waitForSelector('.keyboard-wizard input:focus')
  await compose('阿姨和')
  expect(await typed()).toBe('p')
  await enter('ayh')
  await expect.poll(text('.quote-page .stock-title')).toContain('平安银行')

  // What was meant for it from the start finds nothing as letters, and is written in their place.
  await page.keyboard.type('maotai ')
  await page.waitForSelector('.keyboard-wizard ::-p-text(未找到匹配项)')
  await page.waitForSelector('.keyboard-wizard input:read-write')
  await compose('maotai')
  await page.keyboard.sendCharacter('茅台')
  await page.waitForSelector('.keyboard-wizard ::-p-text(600519.SH)')
  await page.keyboard.press('Escape')
})

it('runs both tickers, which lead to an index and to an article', async () => {
  await expect
    .poll(text('.index-marquee .entry'))
    .toMatch(/^上证指数[\d.]+-?[\d.]+%[\d.]+万?亿,深证成指\d/)
  await page.locator('.index-marquee .entry:last-child').click()
  await expect.poll(text('.quote-page .stock-title')).toContain('创业板指')

  await expect.poll(async () => (await texts('.news-marquee button')).length).toBe(10)
  const left = () => page.$eval('.news-marquee .line', (line) => line.getBoundingClientRect().left)
  await expect.poll(left).toBeLessThan(await left())

  const heard = await page.evaluateHandle(async () => {
    const asked: string[] = []
    const addresses: string[] = []
    await zuf.api.platform.subscribe('newWindow/asked', ({ url }) => asked.push(url))
    // The order of what the user opens is known before the article comes.
    await zuf.api.platform.subscribe(
      'page-with-tabs/add',
      ({ url }) => asked.includes(url) && addresses.push(url),
    )
    const headlines = [...document.querySelectorAll<HTMLElement>('.news-marquee button')]
    for (const headline of headlines.slice(0, 5)) headline.click()
    return addresses
  })
  await expect.poll(() => heard.jsonValue()).toHaveLength(5)
  const opened = await heard.jsonValue()
  const external = opened.filter((url) => !url.endsWith('&themeType=White'))
  expect(external).toHaveLength(1)
  expect(await (await fetch(external[0]!)).text()).toContain('<h1>')
})

it('makes, fills and orders groups, and moves one through a workbook', async () => {
  await page.keyboard.press('F7')
  for (const name of ['白酒', '银行']) {
    await press('新建', '.watch-lists')
    await page.waitForSelector('#group-name:focus')
    await enter(name)
    await expect.poll(text(`${GROUPS}[aria-selected=true]`)).toBe(`${name}(0个)`)
  }
  await page.locator('[placeholder=添加成份股]').click()
  for (const code of ['600000', 'payh', '600036']) {
    const count = (await members()).length
    await enter(code)
    await expect.poll(members).toHaveLength(count + 1)
  }
  await drag(MEMBERS, 2, 0)
  await expect.poll(members).toEqual(['600036', '600000', '000001'])
  await drag(GROUPS, 3, 0)
  await expect
    .poll(async () => (await groups()).slice(1))
    .toEqual(['银行(3个)', '宏观观察(12个)', '白酒(0个)'])
  await terminal.picture('watch-lists', page)

  const [book, damaged] = [join(terminal.home, '银行.xlsx'), join(terminal.home, 'damaged.XLSX')]
  terminal.answerDialogs(book)
  await press('导出', '.watch-lists')
  await expect
    .poll(() =>
      page.evaluate(
        (path) =>
          zuf.api.fs.readFile(path).then(
            ({ length }) => length,
            () => 0,
          ),
        book,
      ),
    )
    .toBeGreaterThan(0)
  await page.waitForFunction(() => zuf.api.fin.cache.getProductList(['XSHE']).length)
  await page.locator(`${GROUPS}:last-child`).click()
  await press('导入', '.watch-lists')
  await press('选择文件')
  await dismiss('成功导入文件。3只导入成功/0只导入失败。')
  expect(await members()).toEqual(['600036', '600000', '000001'])
  await terminal.picture('watch-lists-import', page)
  await press('选择文件')
  await dismiss('0只导入成功/3只导入失败')

  writeFileSync(damaged, 'PK\u0003\u0004 half a file')
  terminal.answerDialogs(damaged)
  await press('选择文件')
  await dismiss('导入失败')
  await page.keyboard.press('Escape')
  await page.waitForSelector('[aria-label=导入成份股]', { hidden: true })
})

it("makes a group from a row's menu, and keeps the keyboard in the manager", async () => {
  await page.locator('.watch-lists [title=关闭]').click()
  await page.locator('header [role=tab]::-p-text(首页)').click()
  await page.locator('section[aria-label=自选股] .grid-row').click({ button: 'right' })
  await page.locator('.rightMenuBox ::-p-text(加入板块股)').hover()
  await page.locator('.rightMenuBox ::-p-text(新建板块)').click()
  await page.waitForSelector('#group-name:focus')
  await enter('持仓')
  await expect.poll(text(`${GROUPS}[aria-selected=true]`)).toBe('持仓(1个)')
  expect(await members()).toEqual(['600519'])
  expect(await page.$('.watch-lists:focus-within')).not.toBeNull()
})

it('has the groups and the history after a restart', async () => {
  const before = await groups()
  await terminal.stop()
  await start(terminal.home)

  await press('代码/名称/简拼/功能')
  const history = () => texts('[aria-label=浏览历史] li > :first-child')
  await expect.poll(history).toEqual(['000001.SZ', '600036.SH', '000333.SZ', '600519.SH', '61'])
  await terminal.picture('wizard-history', page)
  await page.locator('[aria-label=浏览历史] li:nth-child(3)').click({ count: 2 })
  await expect.poll(text('.quote-page .stock-title')).toContain('美的集团')

  await page.keyboard.press('F7')
  await expect.poll(groups).toEqual(before)
  await page.locator(`${GROUPS}:nth-child(2)`).click()
  expect(await members()).toEqual(['600036', '600000', '000001'])
})
