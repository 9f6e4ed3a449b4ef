import { retries } from '@/app_shell/utils/retries'
import type { QuoteServer } from '@/contract/servers'
import type { MarketProduct, TablePiece, TablePieces } from '@/contract/services/fin'
import { log } from '@/app_shell/utils/log'
import { failureText } from '@/app_shell/utils/failureText'
import { inTurn } from '@/app_shell/utils/inTurn'
import { zuf } from '@/app_shell/zuf'
import { rootOf } from '@/dictionaries/market/tableMarkets'
import { readPiece } from '@/dictionaries/market/tablePieces'
import type { MarketDays } from '../live/requests'
import { updateWorkerData } from '../wizard/searchWorker'
import { allSummaries, mergeDetails, mergeSummaries, tableOf } from './marketTables'
import { hasTable, holdsMarket, tablesCame } from './waitForTables'

/** Announcements of one morning come in a row. */
const COLLECTING_TIME = 1_000
/** A new day waits no longer than this for its tables. */
const PATIENCE = 5_000

/** The main process loads the summaries once for all windows, and answers them to the first that asks. */
export async function initMbqMarketCode(servers: readonly QuoteServer[]) {
  const loaded = await zuf.api.pluginFin.cache.initCache(undefined, JSON.stringify(servers))
  if (loaded) loaded.flat().forEach(mergeSummaries)
  else await readSummaries()
  if (!Object.keys(allSummaries()).length) throw new Error('No market has told its summary')
}

const readSummaries = async () => mergeSummaries(await zuf.api.pluginFin.cache.getSummaries())

/**
 * Views see a new table once it is whole. One after another: pieces that arrive together would stop the page as long as
 * a whole table.
 */
const readTable = inTurn(async (market: string, pieces: TablePieces) => {
  const products: MarketProduct[][] = []
  let table: TablePiece['table']
  for (const read of pieces) {
    const piece = await read()
    table ??= piece.table
    products.push(readPiece(piece))
  }
  if (table) mergeDetails({ [market]: { ...table, products: products.flat() } })
  updateWorkerData()
  tablesCame('some')
})

const readTables = (tables: Record<string, TablePieces>) =>
  Promise.all(Object.entries(tables).map(([market, pieces]) => readTable(market, pieces)))

/** The tables of securities come market by market. Fails when some have not come; the next call loads only those. */
export async function initMarketDetailCache() {
  const missing: string[] = []
  async function readGroup(pending: Promise<Record<string, TablePieces>>) {
    for (const [market, pieces] of Object.entries(await pending)) {
      if (!pieces.length) missing.push(market)
      else if (!tableOf(market)) await readTable(market, pieces)
    }
  }
  try {
    await Promise.all((await zuf.api.pluginFin.cache.initCacheDetail()).map(readGroup))
  } finally {
    tablesCame('all')
    updateWorkerData()
  }
  // Some of them may have failed before.
  await readSummaries()
  // A market without even a summary may be none of this user's: that is no news to them.
  const owed = missing.filter((market) => rootOf(market) in allSummaries())
  if (owed.length) throw new Error(`The tables of ${owed.join()} have not come`)
  if (missing.length) retryLater(missing)
}

let markets = new Set<string>()
let waiting: (() => void)[] = []
let timer: ReturnType<typeof setTimeout> | undefined

/** Markets whose tables are yesterday's, or not there at all. */
const stale = new Set<string>()
/** Markets whose table the servers keep from this user, though not their summary. */
const refused = new Set<string>()
export const isTableRefused = (market: string) => refused.has(market)
const again = retries()

function retryLater(failed: readonly string[]) {
  for (const market of failed) stale.add(market)
  if (stale.size) again.later(() => readAnew([...stale]))
  else again.succeeded()
}

async function readAnew(asked: string[]) {
  for (const market of asked) stale.delete(market)
  try {
    const loaded = await zuf.api.pluginFin.cache.updateCache(asked)
    if (!loaded) return
    await readTables(loaded.marketDetail)
    mergeSummaries(loaded.marketSummary)
    for (const market of asked)
      if (hasTable(market) || holdsMarket(loaded.failed, market)) refused.delete(market)
      else refused.add(market)
    retryLater(loaded.failed)
  } catch (error) {
    log(`The tables of ${asked.join()} were not read anew: ${failureText(error)}`, 'error')
    retryLater(asked)
  }
}

async function refresh() {
  const [asked, callers] = [[...markets], waiting]
  markets = new Set()
  waiting = []
  // Whoever waits shows a new trading day, with or without new tables.
  const release = () => callers.forEach((resolve) => resolve())
  const patience = setTimeout(release, PATIENCE)
  await readAnew(asked)
  clearTimeout(patience)
  release()
}

/** Reads the tables of markets anew, together with those asked for within the same second. */
export function updateMarketData(market: string | string[], callback?: () => void): Promise<void> {
  for (const each of [market].flat()) markets.add(each)
  clearTimeout(timer)
  timer = setTimeout(() => void refresh(), COLLECTING_TIME)
  const done = new Promise<void>((resolve) => waiting.push(resolve))
  if (callback) void done.then(callback)
  return done
}

async function compareDays(markets?: readonly string[]): Promise<MarketDays> {
  const { cache } = zuf.api.pluginFin
  const days: MarketDays = { begun: [], silent: [] }
  const known = Object.values(allSummaries())
  const compare = async ({ finance_mic, market_date, init_date }: (typeof known)[number]) => {
    const now = (await cache.initMarketSummary([finance_mic]))[finance_mic]
    if (!now) days.silent.push(finance_mic)
    else if (now.market_date !== market_date || now.init_date !== init_date)
      days.begun.push(finance_mic)
  }
  await Promise.all(
    known.filter(({ finance_mic }) => markets?.includes(finance_mic) ?? true).map(compare),
  )
  return days
}

let comparing: Promise<MarketDays> | undefined

/** Which markets have begun another day than the page knows. Servers come back together: they share one look at all. */
export const findNewDays = (markets?: readonly string[]) =>
  markets
    ? compareDays(markets)
    : (comparing ??= compareDays().finally(() => (comparing = undefined)))
