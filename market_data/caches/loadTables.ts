import { zuf } from '@/app_shell/zuf'
import type { QuoteServer } from '@/contract/servers'
import type { TablePieces } from '@/contract/services/fin'
import { rootOf } from '@/dictionaries/market/tableMarkets'
import { updateWorkerData } from '../wizard/searchWorker'
import { allSummaries, mergeSummaries, tableOf } from './marketTables'
import { readSummaries, readTable } from './readTables'
import { retryLater } from './renewTables'
import { tableless, tablesCame } from './waitForTables'

/** The main process loads the summaries once for all windows, and answers them to the first that asks. */
export async function initMbqMarketCode(servers: readonly QuoteServer[]) {
  const loaded = await zuf.api.pluginFin.cache.initCache(undefined, JSON.stringify(servers))
  if (loaded) loaded.flat().forEach(mergeSummaries)
  else await readSummaries()
  if (!Object.keys(allSummaries()).length) throw new Error('No market has told its summary')
}

/** The tables of securities come market by market. Fails when some have not come; the next call loads only those. */
export async function initMarketDetailCache() {
  const missing: string[] = []
  async function readGroup(pending: Promise<Record<string, TablePieces | null>>) {
    for (const [market, pieces] of Object.entries(await pending)) {
      if (!pieces) tableless.add(market)
      else if (!pieces.length) missing.push(market)
      else if (!tableOf(market)) await readTable(market, pieces)
    }
  }
  try {
    await Promise.all((await zuf.api.pluginFin.cache.initCacheDetail()).map(readGroup))
  } finally {
    tablesCame('all')
    updateWorkerData()
  }
  // Some summaries may have failed before.
  await readSummaries()
  // A market without even a summary may be none of this user's: that is no news to them.
  const owed = missing.filter((market) => rootOf(market) in allSummaries())
  if (owed.length) throw new Error(`The tables of ${owed.join()} have not come`)
  if (missing.length || tableless.size) retryLater([...missing, ...tableless])
}
