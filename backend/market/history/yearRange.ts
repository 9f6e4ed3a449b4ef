import { passingPath, type PathBuilder } from '../day/paths'
import type { Security } from '../security'
import { adjustmentLines, type Line } from './adjust'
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
    const lines = adjustmentLines(rights, 'forward')
    const unit = unitOf(security)
    const adjusted = (price: number, { factor, addend }: Line) =>
      Math.round(price * factor + addend * unit)
    const days: { dayIndex: number; line: Line; farthest: number; previous: number }[] = []
    let [passed, squares] = [0, 0]
    let before = closes.closeOf(security, first - 1)
    for (let dayIndex = first; dayIndex < today; dayIndex++) {
      if (dayKind(security, dayIndex) !== 'trades') continue
      const close = closes.closeOf(security, dayIndex)
      const previous = isDerived ? before : closes.previousClose(security, dayIndex)
      before = close
      while ((rights[passed]?.dayIndex ?? Infinity) <= dayIndex) passed++
      const line = lines[passed]!
      const change = close - previous
      squares += (change * line.factor) ** 2
      // Half way to its limit at the end, a day may have touched it.
      const isFar = Math.abs(change) > (previous * (security.kind.limit || Infinity)) / 200
      days.push({
        dayIndex,
        line,
        farthest: adjusted(isFar ? close + change : close, line),
        previous: adjusted(previous, line),
      })
    }
    const usual = Math.sqrt(squares / days.length)
    const reach = days.length < FEW_DAYS ? Infinity : usual * REACH

    function extreme(sign: 1 | -1): number {
      let best = -Infinity
      const byPromise = days
        .map(({ dayIndex, line, farthest, previous }) => ({
          dayIndex,
          line,
          end: Math.max(sign * farthest, sign * previous),
        }))
        .sort((a, b) => b.end - a.end)
      for (const { dayIndex, line, end } of byPromise) {
        if (end + reach <= best) break
        const { dayHighs, dayLows } = passingPath(buildPath, security, dayIndex)
        best = Math.max(best, sign * adjusted((sign > 0 ? dayHighs : dayLows).at(-1)!, line))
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
