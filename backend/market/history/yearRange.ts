import { passingPath, type PathBuilder } from '../day/paths'
import type { Security } from '../security'
import type { Closes } from './closes'
import { dayKind, listingIndex } from './tradedDays'

/** The extremes of the last year's days, without the present one. */
export interface YearRange {
  dayIndex: number
  high: number
  low: number
}

const YEAR = 244

/** A day goes hardly ever farther beyond its ends than so many usual changes, which a few days do not tell. */
const REACH = 2
const FEW_DAYS = 30

/** Finds the extremes that the bars of the days show, and builds only those days that may have one. */
export function createYearRanges(closes: Closes, buildPath: PathBuilder) {
  const held: YearRange[] = []

  function build(security: Security, today: number): YearRange {
    const first = Math.max(listingIndex(security), today - YEAR)
    const isDerived = !!security.pricing || !!security.parts
    const days: { dayIndex: number; close: number; change: number }[] = []
    let before = closes.closeOf(security, first - 1)
    for (let dayIndex = first; dayIndex < today; dayIndex++) {
      if (dayKind(security, dayIndex) !== 'trades') continue
      const close = closes.closeOf(security, dayIndex)
      const previous = isDerived ? before : closes.previousClose(security, dayIndex)
      days.push({ dayIndex, close, change: close - previous })
      before = close
    }
    const usual = Math.sqrt(days.reduce((sum, { change }) => sum + change ** 2, 0) / days.length)
    const reach = days.length < FEW_DAYS ? Infinity : usual * REACH

    function extreme(sign: 1 | -1): number {
      let best = -Infinity
      const byPromise = days
        .map(({ dayIndex, close, change }) => {
          const previous = close - change
          // Half way to its limit at the end, a day may have touched it.
          const isFar = Math.abs(change) > (previous * (security.kind.limit || Infinity)) / 200
          const farthest = isFar ? close + change : close
          return { dayIndex, end: Math.max(sign * farthest, sign * previous) }
        })
        .sort((a, b) => b.end - a.end)
      for (const { dayIndex, end } of byPromise) {
        if (end + reach <= best) break
        const { dayHighs, dayLows } = passingPath(buildPath, security, dayIndex)
        best = Math.max(best, sign * (sign > 0 ? dayHighs : dayLows).at(-1)!)
      }
      return best * sign
    }
    return { dayIndex: today, high: extreme(1), low: extreme(-1) }
  }

  return function yearRangeOf(security: Security, today: number): YearRange {
    const known = held[security.index]
    if (known?.dayIndex === today) return known
    return (held[security.index] = build(security, today))
  }
}
