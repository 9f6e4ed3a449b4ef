import type { Page } from 'puppeteer-core'
import { afterAll, beforeAll, expect, it } from 'vitest'
import { startBackend, type Backend } from '@/backend'
import { TerminalClient } from '@/backend/testing/client'
import { inDialog } from '../support/hands'
import { startTerminal, type Terminal } from '../support/terminal'

const WATCH_LISTS = '10003'
const [GET, DELETE, UPDATE, ADD] = [1, 2, 3, 4]

let backend: Backend
let terminal: Terminal
let page: Page
/** The same user in a browser. */
let elsewhere: TerminalClient

beforeAll(async () => {
  backend = await startBackend({ securities: 600 })
  elsewhere = new TerminalClient(backend.url)
  await elsewhere.signIn('13800000001', 'Terminal-2026', 'QVWB')
  terminal = await startTerminal({ backend })
})
afterAll(async () => {
  await terminal.stop()
  await backend.close()
})

const record = (type: number, fields: object) =>
  elsewhere.record({ pid: WATCH_LISTS, type, ...fields })
const lists = async () =>
  (await elsewhere.records(WATCH_LISTS)).map(({ id, name, value }) => ({
    id,
    name,
    ids: atob(value).split(',').filter(Boolean),
  }))
const names = async () => (await lists()).map(({ name }) => name)

it('keeps a watch list that the service names without its securities while the terminal starts', async () => {
  const [first] = await lists()
  const items = (await lists()).map(({ id, name }) => ({ id, name }))
  const reply = JSON.stringify({ code: 200, data: { items } })
  const odd = { path: '/userrecords', kind: 'odd', type: String(GET), reply, times: '2' }
  await terminal.control('trouble', odd)
  page = await terminal.signIn()
  const row = '[aria-label=自选股] .grid-row'
  await page.waitForSelector(row, { visible: true })
  await page.locator(row).click({ button: 'right' })
  await page.locator('.rightMenuBox ::-p-text(删除自选股)').click()
  await expect.poll(async () => (await lists())[0]!.ids.length).toBe(first!.ids.length - 1)
})

it('says so when its user leaves while a change is not saved yet', async () => {
  const held = { path: '/userrecords', kind: 'held', type: String(UPDATE), times: '1' }
  await terminal.control('trouble', held)
  await page.locator('[aria-label=自选股] .grid-row').click({ button: 'right' })
  await page.locator('.rightMenuBox ::-p-text(删除自选股)').click()
  await page.waitForSelector('::-p-text(正在保存…)')
  await page.locator('header [title=关闭]').click()
  await page.waitForSelector('[aria-label=退出] ::-p-text(尚未保存)', { visible: true })
  await terminal.control('release')
  await page.waitForSelector('[aria-label=退出] ::-p-text(尚未保存)', { hidden: true })
  await page.locator('[aria-label=退出] button::-p-text(取消)').click()
})

it('changes a list as it is now, whatever has been done to it elsewhere', async () => {
  const [first, second] = await lists()
  const [moved, ...rest] = first!.ids
  const added = second!.ids[0]!
  await record(UPDATE, { id: first!.id, value: btoa([moved, ...rest, added].join()) })
  await page.keyboard.press('F7')
  const { press } = inDialog(page, '板块管理')
  await page.locator('[aria-label=成份股] li').click()
  await press('置底')
  await expect.poll(async () => (await lists())[0]!.ids).toEqual([...rest, added, moved])
})

it('waits for a late write before it sends the next one, and says so', async () => {
  for (const name of ['甲', '乙']) await record(ADD, { name, value: 'MQ==' })
  const { press } = inDialog(page, '板块管理')
  async function remove(name: string) {
    await page.locator(`[aria-label=我的板块] li::-p-text(${name})`).click()
    await press('删除')
    await page.locator('[aria-label=提示] button::-p-text(确定)').click()
  }
  // Any change shows what was made elsewhere.
  await page.locator('[aria-label=成份股] li').click()
  await press('置底')
  await terminal.control('trouble', {
    path: '/userrecords',
    kind: 'held',
    type: String(DELETE),
    times: '1',
  })
  await remove('甲')
  await page.waitForSelector('::-p-text(正在保存…)')
  await remove('乙')
  expect(await names()).toContain('乙')
  await terminal.control('release')
  await page.waitForSelector('::-p-text(正在保存…)', { hidden: true })
  expect(await names()).toEqual(['自选股', '宏观观察'])
})
