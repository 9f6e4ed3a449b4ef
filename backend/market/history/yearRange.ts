import { passingPath, type PathBuilder } from '../day/paths'
import type { Security } from '../security'
import { adjusted, adjustmentOf } from './adjust'
import { unitOf, type Closes } from './closes'
import { dayKind, listingIndex } from './tradedDays'

/** The extremes of the last year's days, without the present one, adjusted to today's prices. */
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
    const rights = closes.rightsBetween(security, first, today + 1) ?? []
    const adjustmentOn = adjustmentOf(rights, 'forward')
    const unit = unitOf(security)
    const days: { dayIndex: number; farthest: number; previous: number }[] = []
    let squares = 0
    let before = closes.closeOf(security, first - 1)
    for (let dayIndex = first; dayIndex < today; dayIndex++) {
      if (dayKind(security, dayIndex) !== 'trades') continue
      const close = closes.closeOf(security, dayIndex)
      const previous = isDerived ? before : closes.previousClose(security, dayIndex)
      before = close
      const adjustment = adjustmentOn(dayIndex)
      const change = close - previous
      squares += (change * adjustment.factor) ** 2
      // Half way to its limit at the end, a day may have touched it.
      const isFar = Math.abs(change) > (previous * (security.kind.limit || Infinity)) / 200
      days.push({
        dayIndex,
        farthest: adjusted(isFar ? close + change : close, adjustment, unit),
        previous: adjusted(previous, adjustment, unit),
      })
    }
    const usual = Math.sqrt(squares / days.length)
    const reach = days.length < FEW_DAYS ? Infinity : usual * REACH

    function extreme(sign: 1 | -1): number {
      let best = -Infinity
      const byPromise = days
        .map(({ dayIndex, farthest, previous }) => ({
          dayIndex,
          end: Math.max(sign * farthest, sign * previous),
        }))
        .sort((a, b) => b.end - a.end)
      for (const { dayIndex, end } of byPromise) {
        if (end + reach <= best) break
        const { dayHighs, dayLows } = passingPath(buildPath, security, dayIndex)
        const reached = (sign > 0 ? dayHighs : dayLows).at(-1)!
        best = Math.max(best, sign * adjusted(reached, adjustmentOn(dayIndex), unit))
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
