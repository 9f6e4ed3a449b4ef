import { existsSync, mkdtempSync, readFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import type { Page } from 'puppeteer-core'
import { afterAll, beforeAll, expect, it } from 'vitest'
import { startTerminal, type Terminal } from './support/terminal'

const root = fileURLToPath(new URL('..', import.meta.url))

/** Of each piece of a variant a text that stands in its code alone, and the file in which it does. */
const marks = {
  node_h5sdk: 'market_data/native/quotes/h5sdk.ts',
  上证能源: 'dictionaries/codes/localPlates.ts',
  'The search worker failed': 'market_data/native/search/workerClient.ts',
  'names no file service': 'market_data/native/codeTableSync.ts',
  'optional.data': 'app_shell/records/local/watchLists.ts',
  'quote.board.header': 'app_shell/records/local/boardLayouts.ts',
  加拿大菜油主力: 'dictionaries/library/componentQuoteTables.ts',
  'above-tabs': 'components/applet/AppletPhone.vue',
}

let terminal: Terminal
let page: Page

beforeAll(async () => {
  // A daemon's socket would lie in the temporary folder.
  const home = mkdtempSync(join(tmpdir(), 'terminal-'))
  terminal = await startTerminal({ home, env: { TMPDIR: home } })
  page = await terminal.signIn()
  await page.waitForSelector('.quote-board-table .grid-row')
  // The tables are the last that a start loads.
  await page.waitForFunction(() => zuf.api.fin.cache.getProductList(['XSZO']).length)
})
afterAll(() => terminal.stop())

/** The texts of all scripts that a page has run. */
async function scriptsOf(shown: Page) {
  const session = await shown.createCDPSession()
  const ids: string[] = []
  session.on('Debugger.scriptParsed', ({ scriptId }) => ids.push(scriptId))
  await session.send('Debugger.enable')
  const sources = ids.map((scriptId) => session.send('Debugger.getScriptSource', { scriptId }))
  return (await Promise.all(sources)).map(({ scriptSource }) => scriptSource).join()
}

it("runs no variant's code in any window", async () => {
  for (const [mark, file] of Object.entries(marks))
    expect(readFileSync(root + file, 'utf8')).toContain(mark)
  const scripts = (await Promise.all((await terminal.browser.pages()).map(scriptsOf))).join()
  expect(scripts).toContain('websocket接收到第一次数据')
  expect(Object.keys(marks).filter((mark) => scripts.includes(mark))).toEqual([])
})

it('has no worker, no code-table database and no daemon', async () => {
  expect(page.workers()).toEqual([])
  const database = await page.evaluate(() => zuf.api.fin.dbPath())
  expect([database, join(terminal.home, 'zufsocket')].filter(existsSync)).toEqual([])
})
