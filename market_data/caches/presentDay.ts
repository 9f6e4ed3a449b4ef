import type { SnapshotRecord, StockCodeKey } from '@/contract/security'
import { marketCodeOf } from '@/dictionaries/identity/category'
import { keyOf, splitKey } from '@/dictionaries/identity/securities'
import { dayMarketOf } from '@/dictionaries/market/dayMarkets'
import { rootOf } from '@/dictionaries/market/tableMarkets'
import { SNAPSHOTS } from '../live/types'
import { lastRecord } from '../live/wantedCodes'
import { allSummaries, findProduct } from './marketTables'

export const lastQuote = (key: string) =>
  lastRecord(SNAPSHOTS, key) as Partial<SnapshotRecord> | undefined

/** The market and type of what has been quoted, or is listed. */
export function knownMarketCode(key: string): string | undefined {
  const quoted = lastQuote(key)?.hq_type_code
  if (quoted) return quoted
  const { prod_code, finance_mic } = splitKey(key)
  const product = findProduct(prod_code, finance_mic)
  return product && marketCodeOf(product)
}

/** The trading day that the tables tell of a market code; 0 where they don't know it. */
export function dayOfType(marketCode = ''): number {
  const summary = allSummaries()[dayMarketOf(rootOf(marketCode))]
  return Number(summary?.type_grp[marketCode]?.init_date ?? summary?.market_date) || 0
}

/** As `presentDay`, by a key. Of a type that is not known, only the quote tells. */
export const presentDayOf = (key: string, marketCode = knownMarketCode(key)) =>
  Math.max(dayOfType(marketCode), lastQuote(key)?.market_date ?? 0)

/**
 * The trading day (YYYYMMDD) of a security's market. Its own quote may bear the date of its last deal until the next
 * one, and the market's summary may be the later one to know of a new day. 0 where neither is known.
 */
export const presentDay = (security: StockCodeKey) =>
  presentDayOf(keyOf(security), marketCodeOf(security))

/** Whether a quote stands there since an earlier day: the present one has not brought a deal yet. */
export const isLeftOver = ({ market_date }: Partial<SnapshotRecord>, key: string) =>
  !!market_date && market_date < presentDayOf(key)
