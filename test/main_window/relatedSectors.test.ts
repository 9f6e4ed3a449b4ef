import type { Page } from 'puppeteer-core'
import { afterAll, beforeAll, expect, it } from 'vitest'
import { watchHeldCodes } from '../support/heldCodes'
import { startTerminal, type Terminal } from '../support/terminal'

let terminal: Terminal
let page: Page
let subscriptions: Awaited<ReturnType<typeof watchHeldCodes>>

beforeAll(async () => {
  terminal = await startTerminal()
  subscriptions = await watchHeldCodes(await terminal.page('index'))
  page = await terminal.signIn()
  await page.setViewport({ width: 1366, height: 728 })
  await page.waitForSelector('[role=tabpanel]', { visible: true })
})
afterAll(() => terminal.stop())

const texts = (selector: string) =>
  page.$$eval(selector, (all) => all.map((each) => each.textContent!.trim()))
const title = async () => (await texts('.related-plate header')).join()
const heldSectors = () => Object.keys(subscriptions.held()).filter((key) => key.endsWith('VEPUHS'))
const board = '[data-code="10200"] .quote-board-table'

async function pressCtrlR() {
  await page.keyboard.down('Control')
  await page.keyboard.press('r')
  await page.keyboard.up('Control')
}

it("leads from a quote page through the share's sectors to the board, and follows it there", async () => {
  const view = await terminal.openView('10100')
  await (await view.waitForSelector('canvas'))!.hover()
  await page.mouse.down()
  await page.mouse.up()
  await pressCtrlR()
  await expect.poll(title).toBe('浦发银行（ 600000 ） 所属板块')
  const changes = async () => (await texts('.related-plate .grid-cell:last-child')).join(' ')
  await expect.poll(changes).toMatch(/^(-?\d+\.\d\d% ?){3,}$/)
  expect(heldSectors()).not.toEqual([])
  await terminal.picture('related-sectors', page)

  const [sector] = await texts('.related-plate .grid-cell')
  await page.locator('.related-plate .grid-row').click({ count: 2 })
  await page.waitForSelector(`[role=tab][title="${sector}"][aria-selected=true]`)
  const selected = async () => (await texts(`${board} .grid-row.active`)).join()
  await expect.poll(selected).toContain('浦发银行')
  expect(await title()).toBe('')
  await expect.poll(heldSectors).toEqual([])

  await pressCtrlR()
  await expect.poll(title).toContain('浦发银行')
  const other = `${board} .grid-row:not(.active)`
  await page.locator(`${other} .grid-cell`).click()
  await expect.poll(title).not.toContain('浦发银行')
  expect(await selected()).toContain(/（ (\d+) ）/.exec(await title())![1])

  // The keys go back to the board.
  await page.locator('.related-plate .close').click()
  await expect.poll(title).toBe('')
  await pressCtrlR()
  await expect.poll(title).not.toBe('')
})
