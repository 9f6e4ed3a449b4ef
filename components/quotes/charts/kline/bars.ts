import type { SnapshotRecord, StockCodeKey } from '@/contract/security'
import { findStockCategory, marketCodeOf } from '@/dictionaries/identity/category'
import { isMeasuredBySettlement } from '@/dictionaries/market/comparison'
import { IsFutures } from '@/dictionaries/market/keyTests'
import { isPrice } from '@/dictionaries/market/values'
import { isMissing, type KlineBar } from '@/dictionaries/series/bars'

/** YYYYMMDDHHMM */
export const stampOf = ({ date, time }: Pick<KlineBar, 'date' | 'time'>) => date * 10_000 + time

/** Futures, their indices and options compare with the settlement of the day before, as their quotes do. */
export const comparesWithSettlement = (security: StockCodeKey) =>
  IsFutures(security) || isMeasuredBySettlement(findStockCategory(marketCodeOf(security)))

/**
 * What the newest day is measured by, where that is not the close before it: as its quote is, for a main contract may
 * have changed month since the day before.
 */
export function settlementBefore(
  bars: readonly { settlement?: number }[],
  security: StockCodeKey,
  date: number,
  { market_date, prev_settlement }: Partial<SnapshotRecord>,
): number | undefined {
  const settlement = bars.at(-2)?.settlement
  if (!settlement || isMissing(settlement) || !comparesWithSettlement(security)) return undefined
  return date === market_date && isPrice(prev_settlement) ? prev_settlement : settlement
}

export function compareNewestDay(
  bars: readonly KlineBar[],
  security: StockCodeKey,
  quote: Partial<SnapshotRecord>,
): void {
  const newest = bars.at(-1)
  if (newest) newest.yclose = settlementBefore(bars, security, newest.date, quote) ?? newest.yclose
}
