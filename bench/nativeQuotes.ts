/**
 * With 100,000 shares: the longest task of a page with native quotes while it feeds its worker, searches and syncs its
 * database, beside that of the ordinary page while it loads its tables: npx tsx nativeQuotes.ts
 */
import type { Page } from 'puppeteer-core'
import { startBackend } from '@/backend'
import { startTerminal } from '@/test/support/terminal'
import { traceBetweenMarks } from './longestTask'

const SHARES = Number(process.argv[2] ?? 100_000)

const backend = await startBackend({
  securities: SHARES,
  clock: '10:30',
  date: 20261223,
  signature: 'optional',
})
const settings = {
  sites: { 4: { protocol: 'http' as const, host: '127.0.0.1', port: backend.port } },
}

const measure = (page: Page, work: () => Promise<unknown>) =>
  traceBetweenMarks(page, async () => {
    await page.evaluate(() => void performance.mark('press'))
    await work()
    await page.evaluate(() => void performance.mark('loaded'))
  })

/** From the first view, a second before the tables begin to come. */
async function loadTables(page: Page) {
  await page.waitForSelector('.grid-row', { timeout: 120_000 })
  return measure(page, () =>
    page.waitForFunction(
      (count) => zuf.api.fin.cache.getAllProductList().length > count,
      { polling: 200, timeout: 120_000 },
      SHARES,
    ),
  )
}

const search = (page: Page, inputKey: string) =>
  page.evaluate(
    (query) => new Promise((resolve) => zuf.api.fin.cache.getWizardData(query, resolve)),
    { inputKey, count: 100, shortcuts: true, filterMarket: [] },
  )

const ordinary = await startTerminal({ settings })
const usual = await loadTables(await ordinary.signIn())
await ordinary.stop()

function report(what: string, { time, pause }: typeof usual) {
  const ratio = (pause / usual.pause).toFixed(2)
  console.log(`${what}: ${time.toFixed(0)} ms, longest task ${pause.toFixed(1)} ms (${ratio})`)
}
report('ordinary tables', usual)

const terminal = await startTerminal({ variant: 'hq', settings })
const page = await terminal.page('index')
await page.waitForSelector('[type="submit"]')
// The first sync comes later, so that it is measured by itself.
await terminal.control('trouble', { path: '/file/get' })
await terminal.signIn()
report('tables, with the worker', await loadTables(page))
report('feeding the worker and a search', await measure(page, () => search(page, 'gzmt')))
report('a search that most codes fit', await measure(page, () => search(page, '0')))

const sync = await measure(page, async () => {
  await terminal.control('trouble')
  const answer = await page.evaluate(async (address) => {
    const token = await zuf.api.fin.getToken()
    return zuf.api.pluginFin.codeTableQueries.initMarket(address, token)
  }, backend.url)
  console.log(answer)
})
report('a full sync', sync)
await terminal.stop()
process.exit()
