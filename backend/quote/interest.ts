import { tradeRules } from '../market/rules'
import type { Security } from '../market/security'
import type { QuoteSource } from './source'

/** A day takes its interest on evenly; a day that is over has all of it. */
export function interestAt(
  { market }: QuoteSource,
  security: Security,
  dayIndex: number,
  minute = Number.MAX_SAFE_INTEGER,
): number {
  const before = market.interestOf(security, dayIndex - 1)
  const share = Math.min(1, minute / tradeRules[security.kind.rule].minutes)
  return Math.round(before + (market.interestOf(security, dayIndex) - before) * share)
}
