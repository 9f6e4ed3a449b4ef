/*
 * Checks the screen of spreads: its boards, the chart of the selected spread, the keys that lead
 * away from it and the lines between its panes. Every test works on the same open view and picks
 * its spread with choose, which returns only when the chart's title has followed. The clock is set
 * before signing in, so the screen starts within trading hours.
 */
import type { Page } from 'puppeteer-core'
import { afterAll, beforeAll, expect, it } from 'vitest'
import { startTerminal, type Terminal } from '../support/terminal'

let terminal: Terminal
let page: Page

const screen = '[role=tabpanel][data-code="10216"]'
const board = (title: string) => `${screen} section[aria-label=${title}]`

const texts = (selector: string) =>
  page.$$eval(selector, (found) => found.map((each) => each.textContent!.trim()))
/** Name, price, change rate and change. */
const chartTitle = () => texts(`${screen} .chart-title > *`)
/**
 * Gives the board of each highlighted row, so a second highlight anywhere makes the list longer
 * and fails the comparison.
 */
const highlighted = () =>
  page.$$eval(`${screen} .grid-row.active`, (rows) =>
    rows.map((row) => row.closest('section')!.ariaLabel),
  )

async function choose(title: string, name: string) {
  await page.locator(`${board(title)} .grid-cell::-p-text(${name})`).click()
  await expect.poll(async () => (await chartTitle())[0]).toBe(name)
}

beforeAll(async () => {
  terminal = await startTerminal()
  await terminal.control('clock', { time: '20261225103000', speed: '1' })
  page = await terminal.signIn()
  // The view opens at once: the market tables are not there yet.
  await terminal.openView('10216')
})
afterAll(() => terminal.stop())

it('shows the first spread without a click, and one highlight wherever the user goes', async () => {
  await expect.poll(highlighted).toEqual(['国内跨期套利'])
  await expect.poll(async () => (await chartTitle())[1]).toMatch(/\d/)
  // The chart and the highlighted row must name the same spread.
  expect(await texts(`${screen} .grid-row.active .grid-cell`)).toContain((await chartTitle())[0])

  await choose('国内跨品种套利', '卷螺差')
  await expect.poll(highlighted).toEqual(['国内跨品种套利'])
})

it('follows the price of one leg in board and chart, also below zero', async () => {
  await choose('国内跨品种套利', '卷螺差')
  await terminal.control('price', { code: 'RB888.XSGE', price: '3300' })
  for (const spread of [400, -400]) {
    // The other leg stays at 3300, so this one goes to 3700 and then to 2900, which puts the
    // spread at 400 and -400.
    await terminal.control('price', { code: 'HC888.XSGE', price: String(3300 + spread) })
    await expect
      .poll(async () => {
        const [[, price = ''], row] = await Promise.all([
          chartTitle(),
          texts(`${screen} .grid-row.active .grid-cell`),
        ])
        // False until the row holds the very text of the chart's price. Then it is rounded to
        // hundreds, so small moves do no harm: 412 gives 400 and -388 gives -400.
        return row.includes(price) && Math.round(Number(price) / 100) * 100
      })
      .toBe(spread)
  }
  await terminal.picture('arbitrage below zero', page)
})

it('leads from the selected spread to its sectors and views by key, with no click after a return', async () => {
  await choose('国内跨品种套利', '卷螺差')
  for (const [key, code] of [
    ['F1', '10104'],
    ['F2', '10102'],
    ['F5', '10100'],
  ] as const) {
    await page.keyboard.press(key)
    await page.waitForSelector(`[role=tabpanel][data-code="${code}"]`, { visible: true })
    if (key === 'F5') {
      await page.waitForSelector('.stock-title ::-p-text(卷螺差)')
      await page.keyboard.press('PageDown')
      await page.waitForSelector('.stock-title ::-p-text(螺矿比)')
      // Naming its tab brings the page to the front once more.
      await page.waitForSelector('header [role=tab]::-p-text(行情-螺矿比)')
    }
    await terminal.openView('10216')
    // The frame must have the focus again by itself, or the next key of the loop would go nowhere.
    await page.waitForSelector(`${screen} .screen-frame:focus`)
  }

  // The pop-up itself opens only for markets that have sectors.
  const asked = await page.evaluateHandle(() => {
    const wishes: unknown[] = []
    zuf.channel.subscribe('quote/relatedPlate', (wish) => wishes.push(wish))
    return wishes
  })
  await page.keyboard.down('Control')
  // The wish must still name 卷螺差, although the quote page had stepped on to 螺矿比.
  await page.keyboard.press('r')
  await page.keyboard.up('Control')
  await expect
    .poll(() => asked.jsonValue())
    .toContainEqual({
      eventName: 'open',
      code: expect.objectContaining({ prod_name: '卷螺差' }),
    })

  await page.keyboard.press('F9')
  await page.waitForSelector('[role=tabpanel] zuf-webview', { visible: true })
  await terminal.openView('10216')
})

it('leaves a dragged line under the pointer at any zoom, and every pane within reach', async () => {
  const ZOOM = 1.3
  const width = await page.evaluate(() => innerWidth)
  await page.evaluate((factor) => zuf.api.platform.setZoomFactor(factor), ZOOM)
  // The zoom takes effect later. A width of 1300 shrinks to 1000 at 1.3, and the limit of 1040
  // leaves room for rounding.
  await page.waitForFunction((before) => innerWidth < before / 1.25, {}, width)

  const lines = (orientation: string) =>
    page.$$eval(`${screen} [role=separator][aria-orientation=${orientation}]`, (found) =>
      found
        .map((line) => line.getBoundingClientRect())
        .map(({ x, y, width, height }) => ({ x: x + width / 2, y: y + height / 2 })),
    )
  async function drag(orientation: string, to: { x?: number; y?: number }) {
    const [middle] = await lines(orientation)
    // Only the coordinate across the line comes from the line itself; along it, a fixed point is
    // gripped.
    const from = orientation === 'vertical' ? { ...middle!, y: 120 } : { ...middle!, x: 20 }
    // The mouse moves over the window, in which the page is enlarged.
    await page.mouse.move(from.x * ZOOM, from.y * ZOOM)
    await page.mouse.down()
    await page.mouse.move((to.x ?? from.x) * ZOOM, (to.y ?? from.y) * ZOOM, { steps: 3 })
    await page.mouse.up()
  }
  // A precision of -0.3 allows a difference of half of 10 to the power of 0.3, just under one
  // pixel.
  const near = (value: number) => expect.closeTo(value, -0.3)

  await drag('horizontal', { y: 200 })
  // Two lines lie at the same height, and dragging one has to move both.
  await expect.poll(() => lines('horizontal')).toMatchObject([{ y: near(200) }, { y: near(200) }])
  await drag('vertical', { x: 1 })
  // Dragged almost to the edge, the line stops at 50, so the pane keeps some width and the line
  // can be pulled back afterwards.
  await expect.poll(() => lines('vertical')).toMatchObject([{ x: near(50) }])
  await drag('vertical', { x: 300 })
  await expect.poll(() => lines('vertical')).toMatchObject([{ x: near(300) }])
})
