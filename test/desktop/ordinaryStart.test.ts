import { existsSync, mkdtempSync, readdirSync, readFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import type { Page } from 'puppeteer-core'
import { afterAll, beforeAll, expect, it } from 'vitest'
import { startTerminal, type Terminal } from '../support/terminal'

const root = fileURLToPath(new URL('../..', import.meta.url))

/** A text for each piece of a variant that stands in its code alone, and the file in which it does. */
const marks = {
  node_h5sdk: 'market_data/native/quotes/h5sdk.ts',
  上证能源: 'dictionaries/codes/localPlates.ts',
  'The search worker failed': 'market_data/native/search/workerClient.ts',
  'names no file service': 'market_data/native/codeTableSync.ts',
  'optional.data': 'app_shell/records/local/watchLists.ts',
  'quote.board.header': 'app_shell/records/local/boardLayouts.ts',
  加拿大菜油主力: 'dictionaries/library/componentQuoteTables.ts',
  'above-tabs': 'components/applet/AppletPhone.vue',
  找不到请求数据的iframe: 'windows/main/browser/frameBridge.ts',
  'is not available in a browser': 'app/web/unavailable.ts',
  开始获取码表数据: 'app/plugins/fin/code_table/service.ts',
  SPT1: 'app/plugins/fin/code_table/CodeTableDb.ts',
  runInContext: 'app/runtime/applet/bootstrap.ts',
  zufsocket: 'app/runtime/launcher/socket.ts',
}

const marksIn = (scripts: string) => Object.keys(marks).filter((mark) => scripts.includes(mark))

let terminal: Terminal
let page: Page

beforeAll(async () => {
  // A daemon's socket would lie in the temporary folder.
  const home = mkdtempSync(join(tmpdir(), '张 三-'))
  // No system has that language, and without one the engine reads no such home.
  const env = { TMPDIR: home, NODE_V8_COVERAGE: home, LC_ALL: 'xx_XX.UTF-8' }
  terminal = await startTerminal({ home, env })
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
  expect(marksIn(scripts)).toEqual([])
})

it('has no worker, no code-table database and no daemon', async () => {
  expect(page.workers()).toEqual([])
  const database = await page.evaluate(() => zuf.api.fin.dbPath())
  expect([database, join(terminal.home, 'zufsocket')].filter(existsSync)).toEqual([])
})

/** The texts of all files that the threads of the main process have run: each lists them as it ends. */
function scriptsOfMainProcess({ home, process: { pid } }: Terminal) {
  return readdirSync(home)
    .filter((name) => name.startsWith(`coverage-${pid}-`))
    .flatMap(
      (name) => JSON.parse(readFileSync(join(home, name), 'utf8')).result as { url: string }[],
    )
    .filter(({ url }) => url.includes('/.cache/programs/'))
    .map(({ url }) => readFileSync(new URL(url), 'utf8'))
    .join()
}

it("has run no variant's code in the main process by its end", async () => {
  await terminal.stop()
  const scripts = scriptsOfMainProcess(terminal)
  expect(scripts).toContain('刷新token返回值')
  expect(marksIn(scripts)).toEqual([])
})
