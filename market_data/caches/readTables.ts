import type { MarketProduct, TablePiece, TablePieces } from '@/contract/services/fin'
import { inTurn } from '@/app_shell/utils/inTurn'
import { zuf } from '@/app_shell/zuf'
import { readPiece } from '@/dictionaries/market/tablePieces'
import { updateWorkerData } from '../wizard/searchWorker'
import { mergeDetails, mergeSummaries } from './marketTables'
import { tableless, tablesCame } from './waitForTables'

export const readSummaries = async () =>
  mergeSummaries(await zuf.api.pluginFin.cache.getSummaries())

/**
 * Views see a new table once it is whole. One after another: pieces that arrive together would stop the page as long as
 * a whole table.
 */
export const readTable = inTurn(async (market: string, pieces: TablePieces) => {
  const products: MarketProduct[][] = []
  let table: TablePiece['table']
  for (const read of pieces) {
    const piece = await read()
    table ??= piece.table
    products.push(readPiece(piece))
  }
  if (table) {
    mergeDetails({ [market]: { ...table, products: products.flat() } })
    tableless.delete(market)
  }
  updateWorkerData()
  tablesCame('some')
})
