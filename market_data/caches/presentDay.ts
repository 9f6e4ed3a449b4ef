import type { SnapshotRecord, StockCodeKey } from '@/contract/security'
import { marketCodeOf } from '@/dictionaries/identity/category'
import { keyOf } from '@/dictionaries/identity/securities'
import { rootOf } from '@/dictionaries/market/tableMarkets'
import { SNAPSHOTS } from '../live/types'
import { lastRecord } from '../live/wantedCodes'
import { allSummaries } from './marketTables'

/**
 * The trading day (YYYYMMDD) of a security's market. Its own quote may bear the date of its last deal until the next
 * one, and the market's summary may be the later one to know of a new day. 0 where neither is known.
 */
export function presentDay(security: StockCodeKey): number {
  const marketCode = marketCodeOf(security)
  const summary = allSummaries()[rootOf(marketCode)]
  const quote = lastRecord(SNAPSHOTS, keyOf(security)) as Partial<SnapshotRecord> | undefined
  const ofMarket = summary?.type_grp[marketCode]?.init_date ?? summary?.market_date
  return Math.max(Number(ofMarket) || 0, quote?.market_date ?? 0)
}
