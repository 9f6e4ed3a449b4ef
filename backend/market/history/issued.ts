import { round } from '../round'
import type { Security } from '../security'
import { dayOfDate } from '../time/calendar'
import { calendarFor } from '../time/rules'
import type { Closes } from './closes'
import { effectOf, type ExRight } from './exRights'

/** The day on which companies have as many shares as the universe lists, and convertibles the terms that it lists. */
const COUNTED = dayOfDate(20261201)

/** How many shares one of that day is on another one, if each right between them turns one into `sharesBy` of it. */
function growthUntil(
  { rightsBetween }: Closes,
  share: Security,
  dayIndex: number,
  sharesBy: (right: ExRight) => number,
): number {
  const counted = calendarFor(share).indexAt(COUNTED)
  const [from, until] = [Math.min(dayIndex, counted) + 1, Math.max(dayIndex, counted) + 1]
  const rights = rightsBetween(share, from, until) ?? []
  const growth = rights.reduce((all, right) => all * sharesBy(right), 1)
  return dayIndex > counted ? growth : 1 / growth
}

/**
 * Tells how many shares a company has on a day: a bonus that takes a third off its price makes them more by half, so
 * that it is worth as much as before. What one of them costs, earns and owns is less by then.
 */
export function createIssued(closes: Closes) {
  const held: { dayIndex: number; share: Security }[] = []

  function build(share: Security, dayIndex: number): Security {
    const factor = growthUntil(closes, share, dayIndex, (right) => effectOf(right).shares)
    if (factor === 1) return share
    return {
      ...share,
      shares: Math.round(share.shares * factor),
      floating: Math.round(share.floating * factor),
      base: share.base / factor,
    }
  }

  return function issuedOn(security: Security, dayIndex: number): Security {
    if (security.region < 0) return security
    if (held[security.index]?.dayIndex !== dayIndex)
      held[security.index] = { dayIndex, share: build(security, dayIndex) }
    return held[security.index]!.share
  }
}

/**
 * Tells at which price a convertible turns into shares on a day. A right takes the same part off it as off the price of
 * the share, so that it moves no bond.
 */
export const createConversions =
  (closes: Closes, find: (key: string) => Security) =>
  ({ underlying, strike }: Pick<Security, 'underlying' | 'strike'>, dayIndex: number): number => {
    const share = find(underlying!)
    const growth = growthUntil(
      closes,
      share,
      dayIndex,
      (right) =>
        closes.closeOf(share, right.dayIndex - 1) / closes.previousClose(share, right.dayIndex),
    )
    return round(strike! / growth, 2)
  }
