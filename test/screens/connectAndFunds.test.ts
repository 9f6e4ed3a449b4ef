/*
 * Checks the views 10209, 10302, 10303 and 10305 on a terminal of its own, whose clock the tests
 * set by hand. start() fills the shared terminal and page, and the restart in the middle replaces
 * both, so the helpers read these variables at the time of the call. The tests build on one
 * another: the legend, the ranking and its rows are taken as the test before left them.
 */
import type { Page } from 'puppeteer-core'
import { afterAll, beforeAll, describe, expect, it } from 'vitest'
import { startTerminal, type Terminal } from '../support/terminal'

let terminal: Terminal
let page: Page

const panel = (label: string) => `section[aria-label="${label}"]`
const texts = (selector: string) =>
  page.$$eval(selector, (found) => found.map((each) => each.textContent!.trim()))
/**
 * Rows are put in order of their place on the screen, which need not be their order in the
 * document, and hidden ones are left out. Each row becomes an array of its cell texts.
 */
const rowsOf = (label: string) =>
  page.$$eval(`${panel(label)} .grid-row`, (rows) =>
    rows
      .filter((row) => row.checkVisibility())
      .sort((a, b) => a.getBoundingClientRect().y - b.getBoundingClientRect().y)
      .map((row) =>
        [...row.querySelectorAll('.grid-cell')].map((cell) => cell.textContent!.trim()),
      ),
  )
const choose = (code: string, tab: string) =>
  page.locator(`[data-code="${code}"] [role=tab][title="${tab}"]`).click()

/** Both exchanges trade until the afternoon on this day. */
const setClock = (time: string) =>
  terminal.control('clock', { time: `20261223${time}`, speed: '0' })

/**
 * The clock is set before signing in, so the page starts at 14:00:30. With the home of a stopped
 * terminal the new one finds what was stored there.
 */
async function start(home?: string) {
  terminal = await startTerminal({ home })
  await setClock('140030')
  page = await terminal.signIn()
}

beforeAll(() => start())
afterAll(() => terminal.stop())

describe('Stock Connect', () => {
  const south = panel('南向资金')
  /** An amount in 100 million, from texts such as "港股通沪:-9765万". */
  const amountOf = (text = '') =>
    parseFloat(text.split(':').at(-1)!) /
    (text.endsWith('亿') ? 1 : text.endsWith('万') ? 1e4 : 1e8)
  const legend = () => texts(`${south} .series label`)
  const header = async () => [
    (await texts(`${south} .total`))[0],
    ...(await texts(`${south} dl:first-of-type dd:first-of-type`)),
  ]

  async function expectOneSum() {
    // Dashes or a missing text make amountOf return NaN, so this waits for numbers; -9765万 becomes
    // -9765 / 10000 = -0.9765. An empty legend would pass here, but not the next poll, which wants
    // three differences.
    await expect
      .poll(async () => (await legend()).map(amountOf))
      .toSatisfy((all: number[]) => all.every(Number.isFinite))
    await expect
      .poll(async () => {
        // Both are read in the same round, because the amounts may move between rounds.
        const [charted, told] = await Promise.all([legend(), header()])
        return charted.map((text, index) => amountOf(text) - amountOf(told[index]))
      })
      .toEqual([0, 0, 0])
    const [all = NaN, one = NaN, two = NaN] = (await legend()).map(amountOf)
    // A precision of 0.6 allows a difference below 10 ** -0.6 / 2, about 0.126 of 100 million.
    // Rounded texts need not add up exactly.
    expect(all).toBeCloseTo(one + two, 0.6)
  }

  it('says that the history failed, and then has one total in header and chart', async () => {
    await terminal.control('trouble', { path: '/quote/v1/real_trend', kind: 'fail' })
    await terminal.openView('10209')
    await page.waitForSelector(`${south} ::-p-text(数据加载失败)`)
    // No retry is pressed after this, so the panel has to ask for the history again by itself.
    await terminal.control('trouble')
    await expectOneSum()
    expect(await texts(`${panel('北向资金')} [aria-label=深股通] dd`)).toEqual([
      '--',
      '充足',
      '520亿',
    ])
    await terminal.picture('stock connect', page)
  })

  it('gains a point with the next minute, and keeps the one before', async () => {
    const before = await legend()
    await setClock('140130')
    await expect.poll(legend).not.toEqual(before)
    await expectOneSum()

    // Right of the newest point the cursor stands on that one.
    const canvas = (await page.$(`${south} canvas`))!
    const { width, height } = (await canvas.boundingBox())!
    await canvas.click({ offset: { x: width - 20, y: height / 2 } })
    await page.keyboard.press('ArrowLeft')
    await expect
      .poll(async () => {
        const shown = await legend()
        // The poll moves the cursor itself: it steps one point further left for as long as the
        // legend differs from the one noted before, and must not press again once they agree.
        if (shown.join() !== before.join()) await page.keyboard.press('ArrowLeft')
        return shown
      })
      .toEqual(before)
  })

  it('begins a new day empty, and names it once it has points', async () => {
    await terminal.control('clock', { time: '20261228085800', speed: '0' })
    await terminal.control('reset', { markets: 'XHKG-M' })
    await expect.poll(async () => (await legend()).map(amountOf)).toEqual([0, 0, 0])
    await expect
      .poll(async () => (await header()).map((text) => text?.split(':').at(-1)))
      .toEqual(['--', '--', '--'])
    await terminal.control('clock', { time: '20261228093130', speed: '0' })
    await expect.poll(async () => (await legend()).map(amountOf)).not.toContain(0)
    await expectOneSum()
    expect(await texts(`${south} .series time`)).toEqual(['12-28'])
  })

  it('keeps the choice of lines through a restart, and never lets the last one go', async () => {
    for (const name of ['南向资金', '港股通深'])
      await page.locator(`${south} .series ::-p-text(${name})`).click()
    await terminal.stop()
    // The same home, but a new terminal and page: the tests that follow run on these, with the
    // clock back on the 23rd.
    await start(terminal.home)
    await terminal.openView('10209')
    const boxes = () =>
      page.$$eval(`${south} .series input`, (all) => all.map((box) => [box.checked, box.disabled]))
    await expect.poll(boxes).toEqual([
      [false, false],
      [true, true],
      [false, false],
    ])
  })
})

describe('funds', () => {
  const ranking = '开放式基金'
  const column = async (index: number) => (await rowsOf(ranking)).map((row) => Number(row[index]))
  // every() is true for an empty list, hence the minimum length. Equal neighbours are allowed and
  // NaN fails: 5, 5, 3, 1 passes, while 5, 3, 4, 1 fails at the 4.
  const isFalling = (values: number[]) =>
    values.length > 3 && values.every((value, i) => value <= (values[i - 1] ?? Infinity))

  it('pages through the whole ranking, and begins at the top after a sort', async () => {
    await terminal.openView('10302')
    // The first ranking of a day is worked out then: a slow machine may need longer than a page waits for an answer.
    const tryAgain = `${panel(ranking)} [data-load-state=failed] button`
    await expect
      .poll(async () => {
        // Without a failure there is no such button and $eval rejects; the catch lets the round go
        // on to read the column.
        await page
          .$eval(tryAgain, (button) => (button as HTMLElement).click())
          .catch(() => undefined)
        return column(4)
      })
      .toSatisfy(isFalling)
    await page.locator(`${panel(ranking)} .grid-cell`).click()
    for (const rank of [200, 400]) {
      while (!(await column(0)).some((number) => number > rank)) {
        await page.keyboard.press('PageDown')
        // The page must be loaded before the next key: cells without a number give NaN, which
        // isFalling refuses.
        await expect.poll(() => column(4)).toSatisfy(isFalling)
      }
    }
    const [selected] = await texts(`${panel(ranking)} .grid-row.active .grid-cell:nth-child(3)`)
    await expect.poll(() => texts('[data-code="10302"] .chart-title h2')).toEqual([selected])

    await page.locator(`${panel(ranking)} [role=columnheader] ::-p-text(净值)`).click()
    await expect.poll(() => column(3)).toSatisfy(isFalling)
    // The list stood beyond rank 400, so rank 1 in the first row shows that sorting went back to
    // the top.
    expect((await column(0))[0]).toBe(1)
    await terminal.picture('funds', page)
  })

  it('keeps its rows when the refresh on return fails', async () => {
    const before = await rowsOf(ranking)
    await terminal.openView('10209')
    await terminal.control('trouble', { path: '/report/query', kind: 'fail' })
    // Clearing the log makes sure that the query found below was sent on the return. Without that
    // wait the rows could be compared before the refresh was even tried.
    await terminal.control('log', { clear: '1' })
    await terminal.openView('10302')
    await expect
      .poll(async () => JSON.stringify(await terminal.control('log', { path: '/report/query' })))
      .toContain('NetWorthData')
    await terminal.control('trouble')
    expect(await rowsOf(ranking)).toEqual(before)
  })

  it('opens a fund on the quote page, which steps on through the ranking', async () => {
    const [first, second] = (await rowsOf(ranking)).map(([, code = '', name]) => ({ code, name }))
    await page
      .locator(`${panel(ranking)} .grid-cell::-p-text("${first!.code}")`)
      .click({ count: 2 })
    const tabs = () => terminal.text(page)
    await expect.poll(tabs).toContain(`行情-${first!.name}`)
    await page.waitForSelector(`[data-code="10100"] ::-p-text("${second!.code}")`)
    await page.waitForSelector('[data-code="10100"] canvas')
    await page.keyboard.press('PageDown')
    await expect.poll(tabs).toContain(`行情-${second!.name}`)
  })
})

describe('bonds and money', () => {
  it('says that a class of bonds failed in part, and lists it whole at the next try', async () => {
    await terminal.openView('10303')
    await expect.poll(async () => (await rowsOf('长期期限结构'))[0]?.[1]).toMatch(/^\d\.\d{4}$/)
    await expect.poll(async () => (await rowsOf('国债')).length).toBeGreaterThan(0)
    // Just one request fails, so part of the class can still be listed while the retry button is
    // offered.
    await terminal.control('trouble', { path: '/quote/v1/block/sort', kind: 'fail', times: '1' })
    await choose('10303', '金融债')
    await page.locator(`${panel('金融债')} ::-p-text(重试)`).click()
    await expect.poll(async () => (await rowsOf('金融债'))[0]?.[2]).toContain('国开')
  })

  it.each(['银质押', '银拆借', '银买断', 'Shibor', '回购定盘', 'LPR'])(
    'fills every cell of %s',
    async (tab) => {
      await terminal.openView('10305')
      await choose('10305', tab)
      const cells = () => texts(`[data-code="10305"] ${panel(tab)} .grid-cell`)
      // The length is checked as well, since a table without rows has no dashes either.
      await expect.poll(cells).toSatisfy((all: string[]) => all.length > 0 && !all.includes('--'))
    },
  )
})
