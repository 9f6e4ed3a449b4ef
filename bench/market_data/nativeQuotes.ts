/**
 * With 100,000 shares: the longest task of a page with native quotes while it feeds its worker, searches and syncs its
 * database, beside that of the ordinary page while it loads its tables: npx tsx bench/market_data/nativeQuotes.ts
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
  speed: 0,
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

const slowly = { polling: 200, timeout: 120_000 }

/** Reads the tables of all shares anew, as a start does: its own are in before a trace could begin. */
async function loadTables(page: Page, then?: () => Promise<unknown>) {
  await page.waitForFunction(
    (count) => zuf.api.fin.cache.getAllProductList().length > count,
    slowly,
    SHARES,
  )
  const former = await page.evaluateHandle(() => {
    const all = zuf.api.fin.cache.getAllProductList()
    return ['XSHG', 'XSHE'].map((market) => all.find(({ finance_mic }) => finance_mic === market)!)
  })
  return measure(page, async () => {
    await page.evaluate(() => zuf.api.fin.cache.updateMarketData(['XSHG', 'XSHE']))
    await page.waitForFunction(
      (products) => !products.some((old) => zuf.api.fin.cache.getAllProductList().includes(old)),
      slowly,
      former,
    )
    await then?.()
  })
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
report(
  'tables, handed to the worker and searched',
  await loadTables(page, () => search(page, 'gzmt')),
)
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
