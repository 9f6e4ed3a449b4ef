import { CALL_AUCTION_POINTS } from '../data/callAuction'
import type { BarSeries, PriceBar, ValueSeries } from '../types'
import type { ShownDay } from './daySubject'

/** Values that are drawn beside a series and scroll with it. */
export function valuesOf(
  series: BarSeries,
  read: (point: PriceBar) => number | null | undefined,
): ValueSeries {
  const Data = new Float64Array(series.length)
  series.Data.forEach((point, i) => (Data[i] = read(point) ?? NaN))
  return {
    Data,
    get DataOffset() {
      return series.viewport.offset
    },
  }
}

/** Seconds of the call auction in which nothing was traded have no point. */
export const priceOf = ({ Before, Close }: PriceBar) =>
  Before ? (Before.Vol ? Before.Close : null) : Close

/** After the close there is only the closing price, and no average any more. */
export const averageUntil =
  (lastTime: number) =>
  ({ AvPrice, Time = 0 }: PriceBar) =>
    Time > lastTime ? null : AvPrice

/** The first point of each day. */
export function dayStarts(days: readonly ShownDay[]): number[] {
  let start = 0
  return days.map(({ count }) => (start += count) - count)
}

/** What the volume window can show of a security. */
export function volumeKind(points: readonly PriceBar[], isIndex: boolean): 'Vol' | 'Amt' | null {
  const has = (name: 'Vol' | 'Amount') => points.some((point) => (point.Before ?? point)[name])
  const kinds = [has('Vol') && 'Vol', has('Amount') && 'Amt'] as const
  // An index has no volume of its own: its turnover says more.
  return (isIndex ? kinds[1] || kinds[0] : kinds[0] || kinds[1]) || null
}

/** The next second of the call auction with a trade; the first minute, or `from`, when there is none. */
export function nextAuctionTrade(points: readonly PriceBar[], from: number, step: 1 | -1): number {
  for (let i = from + step; i >= 0 && i < CALL_AUCTION_POINTS; i += step)
    if (points[i]?.Before?.Vol) return i
  return step > 0 ? CALL_AUCTION_POINTS : from
}

/** The second whose trade a second without one stands for: the last before it, else the next one. */
export function tradeStoodFor(points: readonly PriceBar[], second: number): number {
  if (points[second]?.Before?.Vol !== 0) return second
  const before = nextAuctionTrade(points, second, -1)
  if (before !== second) return before
  const after = nextAuctionTrade(points, second, 1)
  return after < CALL_AUCTION_POINTS ? after : second
}
