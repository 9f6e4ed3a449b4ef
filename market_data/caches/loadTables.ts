import type { QuoteServer } from '@/contract/servers'
import type { MarketProduct, TablePiece, TablePieces } from '@/contract/services/fin'
import { log } from '@/app_shell/utils/commonUtils'
import { failureText } from '@/app_shell/utils/failureText'
import { inTurn } from '@/app_shell/utils/inTurn'
import { zuf } from '@/app_shell/zuf'
import { readPiece } from '@/dictionaries/market/tablePieces'
import { mergeDetails, mergeSummaries } from './marketTables'
import { tablesCame } from './waitForTables'

/** Announcements of one morning come in a row. */
const COLLECTING_TIME = 1_000

/** The main process loads the summaries once for all windows; this page then has its copy. */
export async function initMbqMarketCode(servers: readonly QuoteServer[]) {
  await zuf.api.pluginFin.cache.initCache(undefined, JSON.stringify(servers))
  await readSummaries()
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
  tablesCame('some')
})

const readTables = (tables: Record<string, TablePieces>) =>
  Promise.all(Object.entries(tables).map(([market, pieces]) => readTable(market, pieces)))

/** The tables of securities come market by market. */
export async function initMarketDetailCache() {
  try {
    const groups = await zuf.api.pluginFin.cache.initCacheDetail()
    await Promise.all(groups.map(async (pending) => readTables(await pending)))
  } finally {
    tablesCame('all')
  }
  // Some of them may have failed before.
  await readSummaries()
}

let markets = new Set<string>()
let waiting: (() => void)[] = []
let timer: ReturnType<typeof setTimeout> | undefined

async function refresh() {
  const [asked, callers] = [[...markets], waiting]
  markets = new Set()
  waiting = []
  try {
    const loaded = await zuf.api.pluginFin.cache.updateCache(asked)
    if (loaded) {
      await readTables(loaded.marketDetail)
      mergeSummaries(loaded.marketSummary)
    }
  } catch (error) {
    log(`The tables of ${asked.join()} were not read anew: ${failureText(error)}`, 'error')
  }
  // Whoever waits shows a new trading day, with or without new tables.
  for (const resolve of callers) resolve()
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
