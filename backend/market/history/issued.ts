import type { Security } from '../security'
import { dayOfDate } from '../time/calendar'
import { calendarFor } from '../time/rules'
import type { Closes } from './closes'
import { effectOf } from './exRights'

/** The day on which companies have as many shares as the universe lists. */
const COUNTED = dayOfDate(20261201)

/**
 * Tells how many shares a company has on a day: a bonus that takes a third off its price makes them more by half, so
 * that it is worth as much as before. What one of them costs, earns and owns is less by then.
 */
export function createIssued({ rightsBetween }: Closes) {
  const held: { dayIndex: number; share: Security }[] = []

  function build(share: Security, dayIndex: number): Security {
    const counted = calendarFor(share).indexAt(COUNTED)
    const [from, until] = [Math.min(dayIndex, counted) + 1, Math.max(dayIndex, counted) + 1]
    const growth = (rightsBetween(share, from, until) ?? []).reduce(
      (all, right) => all * effectOf(right).shares,
      1,
    )
    if (growth === 1) return share
    const factor = dayIndex > counted ? growth : 1 / growth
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
