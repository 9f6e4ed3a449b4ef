/*
 * Works the watch list, its column editor, the quote page's list and the export in a running
 * terminal with mouse and keyboard, then compares the text on the screen with what should have
 * been saved or written. The tests run in order on one page and one user's records, and each takes
 * the order left by the one before as its starting point. Backend controls make saving fail or
 * wait, to show what the screen does meanwhile.
 */
import { join } from 'node:path'
import { utils } from '@e965/xlsx'
import type { Page } from 'puppeteer-core'
import { afterAll, beforeAll, expect, it } from 'vitest'
import { startBackend, type Backend } from '@/backend'
import { TerminalClient } from '@/backend/testing/client'
import { inFull } from '@/components/common/export/cells'
import type { UserDataRecord } from '@/contract/server'
import { startTerminal, type Terminal } from '../support/terminal'
import { writtenSheet } from '../support/writtenSheet'

let backend: Backend
let terminal: Terminal
let page: Page

/**
 * Replaces terminal and page, which the helpers below read at each call, so they go on working
 * after a restart. Given the home of a stopped terminal, it starts again on that one's files.
 */
async function start(home?: string) {
  terminal = await startTerminal({ home, backend })
  page = await terminal.signIn()
  await page.setViewport({ width: 1440, height: 860 })
  await page.waitForSelector(`${board} .grid-row`, { visible: true })
}

// This file has a back end of its own, which keeps the user's records over a restart.
beforeAll(async () => {
  // A part of the market is enough to export.
  backend = await startBackend({ securities: 600 })
  await start()
})
afterAll(async () => {
  await terminal.stop()
  await backend.close()
})

/**
 * Panels of tabs in the background stay in the document with a style that hides them, so every
 * selector has to start from the one in view.
 */
const shown = '[role=tabpanel]:not([style*=none])'
/** The board in view; on the home tab, the watch list. */
const board = `${shown} .quote-board-table:not(.home section:not([aria-label=自选股]) *)`
const editor = '[role=dialog][aria-label=编辑表头]'
/**
 * Counts from 0 while nth-child counts from 1: row(0) is nth-child(1), the first row.
 */
const row = (index: number) => `${board} .grid-row:nth-child(${index + 1})`
const line = (index: number) => `${shown} .simple-list li:nth-child(${index + 1})`

/**
 * Gives an empty list when nothing matches, so a poll can wait for rows that are not there yet.
 */
const texts = (selector: string) =>
  page.$$eval(selector, (all) => all.map((each) => each.textContent!.trim()))
const captions = () => texts(`${board} [role=columnheader] .caption`)
/**
 * Finds the column by its caption at each call, so it holds when columns are added. An unknown
 * caption gives nth-child(0), which matches nothing. The second argument narrows the rows, as
 * '.active' does.
 */
const cells = async (caption: string, rows = '') =>
  texts(`${board} .grid-row${rows} > :nth-child(${(await captions()).indexOf(caption) + 1})`)
const names = () => cells('名称')
const click = (selector: string) => page.locator(selector).click()

async function choose(target: string, ...path: string[]) {
  // Hovers over each title but the last to open its submenu, then clicks the last: '数据导出' is
  // hovered over, and the item under it clicked.
  await page.locator(target).click({ button: 'right' })
  for (const title of path.slice(0, -1))
    await page.locator(`.rightMenuBox ::-p-text(${title})`).hover()
  await click(`.rightMenuBox ::-p-text(${path.at(-1)})`)
}

/** Drops a row at the lower edge of another one. */
async function drag(from: string, below: string) {
  const [start, end] = [
    await (await page.$(from))!.boundingBox(),
    await (await page.$(below))!.boundingBox(),
  ]
  await page.mouse.move(start!.x + 60, start!.y + 8)
  await page.mouse.down()
  // Moves in steps, since a drag needs movement while the button is down, and ends 2 pixels above
  // the lower edge, where the row is dropped after the target and not before it. The mark has to
  // be there before the button is released. From d, a, b, c, dragging row 0 to row 2 gives a, b,
  // d, c.
  await page.mouse.move(end!.x + 60, end!.y + end!.height - 3, { steps: 8 })
  await page.mouse.move(end!.x + 62, end!.y + end!.height - 2, { steps: 2 })
  await page.waitForSelector('.drop-below')
  await terminal.picture('boardEdits-drag', page)
  await page.mouse.up()
}

/**
 * Waits until the message has gone, as it would otherwise still cover what is clicked next.
 */
async function dismiss(message: string) {
  await page.waitForSelector(`[role=dialog] ::-p-text(${message})`, { visible: true })
  await page.keyboard.press('Escape')
  await page.waitForSelector(`[role=dialog] ::-p-text(${message})`, { hidden: true })
}

/**
 * Makes saving fail until 'trouble' is sent without arguments.
 */
const refuse = () => terminal.control('trouble', { path: '/userrecords', kind: 'fail' })

it('moves rows by menu and by dragging, unless the service refuses or the board is sorted', async () => {
  const [a, b, c, d, ...rest] = await names()
  // The next menu is for the row that it is opened on, also while another one's is open.
  await page.locator(row(5)).click({ button: 'right' })
  await page.waitForSelector('.rightMenuBox [role=menu]', { visible: true })
  await page.locator(row(3)).click({ button: 'right' })
  // Row 3 holds d. Had the menu still belonged to row 5, another name would be marked here and
  // moved to the top below.
  await expect.poll(() => cells('名称', '.active')).toEqual([d])
  await click('.rightMenuBox ::-p-text(置于顶部)')
  await expect.poll(names).toEqual([d, a, b, c, ...rest])
  await drag(row(0), row(2))
  await expect.poll(names).toEqual([a, b, d, c, ...rest])
  await expect.poll(() => cells('名称', '.active')).toEqual([d])

  await refuse()
  await choose(row(0), '删除自选股')
  await dismiss('自选股未能保存')
  await terminal.control('trouble')
  expect(await names()).toEqual([a, b, d, c, ...rest])

  await click(`${board} .board-header .last_px`)
  // Sorted rows cannot be dragged, as their places come from the sorting. Going back to the
  // default brings out the order made by hand, unchanged.
  await page.waitForSelector(`${row(0)}[draggable=false]`)
  await page.waitForSelector(`${board} [title=恢复默认排序]`)
  await terminal.picture('boardEdits-sorted', page)
  await click(`${board} [title=恢复默认排序]`)
  await expect.poll(names).toEqual([a, b, d, c, ...rest])
})

it('acts on the marked row alone, which is the one that was chosen last, wherever changes move it', async () => {
  const [a, b, c, d] = await names()
  const active = () => cells('名称', '.active')
  const first = async () => (await names()).slice(0, 3)
  // The move of d is held up while b is clicked. When it comes through, the order becomes d, a, b,
  // but the mark must stay on b, the later choice.
  await terminal.control('trouble', { path: '/userrecords', kind: 'held' })
  await choose(row(3), '置于顶部')
  await click(row(1))
  // Ends the holding first, so that later requests pass, and then lets the waiting one go.
  await terminal.control('trouble')
  await terminal.control('release')
  await expect.poll(first).toEqual([d, a, b])
  await expect.poll(active).toEqual([b])

  // Removes b, the marked row. A second press without a release counts as a key repeat and must
  // remove nothing more: the next order expected still begins with a, d, c.
  await page.keyboard.down('Delete')
  await expect.poll(first).toEqual([d, a, c])
  // Still held.
  await page.keyboard.down('Delete')
  await page.keyboard.up('Delete')
  await choose(row(1), '置于顶部')
  await expect.poll(first).toEqual([a, d, c])

  // The same user has put the last one on top in a browser meanwhile.
  const elsewhere = new TerminalClient(backend.url)
  // This sign-in, which gives a third argument, must leave the terminal's own in force, since the
  // drag below still has to be saved there.
  await elsewhere.signIn('13800000001', 'Terminal-2026', 'QVWB')
  const lists = { pid: '10003' }
  const [{ id, value }] = (await elsewhere.records(lists.pid)) as [UserDataRecord]
  // The stored value is a base64 text of ids joined by commas. The last goes to the front: 1,2,3
  // becomes 3,1,2.
  const ids = atob(value).split(',')
  const changed = btoa([ids.at(-1), ...ids.slice(0, -1)].join())
  await elsewhere.record({ ...lists, type: 3, id, value: changed })
  // The page drags within the order it knows, a, d, c. The result must have both changes: the row
  // moved elsewhere stays on top, and a comes after d below it.
  await drag(row(0), row(1))
  await expect.poll(async () => (await names()).slice(1, 4)).toEqual([d, a, c])
  await expect.poll(active).toEqual([a])
})

it('keeps the editor open until its columns are saved, and has them and the order after a restart', async () => {
  const [before, order] = [await captions(), await names()]
  await click(`${board} [title=编辑表头]`)
  await page.locator(`${editor} [role=treeitem][title=均价]`).click({ count: 2 })
  await page.locator(`${editor} [placeholder=搜索指标]`).fill('委差')
  await page.locator(`${editor} [role=treeitem][title=委差]`).click({ count: 2 })
  await click(`${editor} [role=option]:last-child`)
  await terminal.picture('boardEdits-editor', page)
  await refuse()
  // Closing with unsaved edits asks first, and Enter agrees to save. As that save is refused, the
  // editor has to stay open with its choices, because the next click on 确定 is made in it without
  // choosing again.
  await click(`${editor} [title=关闭]`)
  await page.waitForSelector('::-p-text(是否保存编辑的指标)', { visible: true })
  await page.keyboard.press('Enter')
  await dismiss('表头未能保存')
  expect(await captions()).toEqual(before)
  await terminal.control('trouble')
  await click(`${editor} ::-p-text(确定)`)
  await expect.poll(captions).toEqual([...before, '均价', '委差'])

  // Who closes it meanwhile has the new columns, too.
  await click(`${board} [title=编辑表头]`)
  await page.locator(`${editor} [role=treeitem][title=现手]`).click({ count: 2 })
  // The save is still waiting when the editor is closed. It closes without a question, and the
  // columns come once the save is released.
  await terminal.control('trouble', { path: '/userrecords', kind: 'held' })
  await click(`${editor} ::-p-text(确定)`)
  await click(`${editor} [title=关闭]`)
  await page.waitForSelector(editor, { hidden: true })
  await terminal.control('trouble')
  await terminal.control('release')
  await expect.poll(captions).toEqual([...before, '均价', '委差', '现手'])

  await terminal.stop()
  // The home is read before start puts the new terminal in place of the stopped one.
  await start(terminal.home)
  await expect.poll(captions).toEqual([...before, '均价', '委差', '现手'])
  expect(await names()).toEqual(order)
})

it('lists the watch list beside the quote page, with the sectors of its security below', async () => {
  const order = await names()
  const listed = () => texts(`${shown} .simple-list .name`)
  const selected = () => texts(`${shown} .simple-list [aria-selected=true] .name`)
  await page.locator(row(order.indexOf('贵州茅台'))).click({ count: 2 })
  await expect.poll(selected).toEqual(['贵州茅台'])
  await click(`${shown} [title=关联报价]`)
  await page.waitForSelector(`${shown} .relate-board .members .grid-row .increase`)
  await terminal.picture('boardEdits-quotePage', page)

  await click(line(0))
  await page.keyboard.press('ArrowDown')
  await page.waitForSelector(`.tabbar-show-tab [title*="${order[1]}"]`)
  // From a, b, c the list becomes a, c, b, and the selection goes along with b.
  await drag(line(1), line(2))
  const [a, b, c] = order
  await expect.poll(async () => (await listed()).slice(0, 3)).toEqual([a, c, b])
  await expect.poll(selected).toEqual([b])

  await page.keyboard.down('Control')
  await click(line(0))
  await page.keyboard.up('Control')
  // The menu of several rows is not for another one.
  for (const [index, meant] of [
    [2, [a, b]],
    [1, [c]],
  ] as const) {
    await page.locator(line(index)).click({ button: 'right' })
    await expect.poll(selected).toEqual(meant)
    await page.keyboard.press('Escape')
  }
  // The quote page follows a moment later, and would come in front of what the next test opens.
  await page.waitForSelector(`.tabbar-show-tab [title*="${c}"]`)
})

async function exported(name: string, item: string) {
  const path = join(terminal.home, name)
  // The answer has to be ready before the menu item brings up the file dialog.
  terminal.answerDialogs(path)
  await choose(row(0), '数据导出', item)
  return utils.sheet_to_json<string[]>(await writtenSheet(path), { header: 1, raw: false })
}

it('exports a sorted sector as the screen shows it, and says how many rows lack data', async () => {
  // Stops the clock, so that the file and the screen can be compared at the same prices.
  await terminal.control('clock', { speed: '0' })
  await click('nav > button::-p-text(行情)')
  await click('nav [title="行情列表"]')
  await page.waitForSelector(`${shown} .side-charts canvas`)
  await click(`${board} .board-header .px_change_rate`)
  await page.waitForSelector(`${board} [aria-sort=descending]`)

  const [head, ...rows] = await exported('all.xlsx', '导出所有数据')
  expect(head).toEqual(await captions())
  // The attribute is text, hence String, and has to count the rows without the header, which is
  // split off above.
  expect(String(rows.length)).toBe(
    await page.$eval(`${board} [role=table]`, (table) => table.ariaRowCount),
  )
  // Only the rows present on the page can be compared, and they have to match the first ones of
  // the file, in the same order. Screen text goes through inFull first, to take the form that the
  // file has.
  const count = (await names()).length
  for (const [index, caption] of head!.slice(0, 10).entries())
    await expect
      .poll(async () => (await cells(caption)).map(inFull))
      .toEqual(rows.slice(0, count).map((each) => each[index]))
  await terminal.picture('boardEdits-charts', page)

  // Without quotes, each row on the screen is still exported, but only with its number, code and
  // name, which stand at positions 0, 2 and 3 of a full row. The message has to count all of these
  // rows.
  await terminal.control('trouble', { path: '/quote/v1/real', kind: 'fail' })
  const [, ...blank] = await exported('screen.xlsx', '导出屏幕数据')
  await dismiss(`其中${count}行`)
  expect(blank.map((each) => each.filter(Boolean))).toEqual(
    rows.slice(0, count).map(([index, , code, name]) => [index, code, name]),
  )
})
