import type { SnapshotRecord } from '@/contract/security'
import type { KlineBar } from '@/dictionaries/series/bars'
import { timeOf } from '@/dictionaries/time/periods'
import type { BarTimes } from '../frame/barTimes'
import { stampOf } from './bars'

/** The day has been dealt in, and rests or is over. */
export const restingStates = new Set<string | undefined>(['BREAK', 'ENDTR', 'POSMT'])

/**
 * Whether deals are missing between the bars of a history and the first quote behind them. What is dealt seldom has no
 * bar for most of the minutes, and misses nothing. `told`: what the quote says the day has traded, and its price as the
 * bars have it.
 */
export function lacksDealsBefore(
  { trade_status, data_timestamp, market_date }: SnapshotRecord,
  told: { volume?: number; price: number },
  bars: readonly KlineBar[],
  times: BarTimes,
): boolean {
  const last = bars.at(-1)
  const isTrading = trade_status === 'TRADE'
  if (!last || !told.price || !data_timestamp) return false
  if (!isTrading && !restingStates.has(trade_status)) return false
  const date = market_date ?? last.date
  const end = times.endOf(timeOf(data_timestamp), date)
  if (stampOf(end) <= stampOf(last)) return false
  // A quote makes the bar that it belongs to, unless trading rests.
  if (isTrading && !times.partsBetween(last.time, end.time)) return false
  if (!told.volume) return told.price !== last.close
  const opening = stampOf(times.endAt(0, date))
  const today = bars.slice(bars.findLastIndex((bar) => stampOf(bar) < opening) + 1)
  return told.volume > today.reduce((sum, { vol }) => sum + vol, 0)
}
