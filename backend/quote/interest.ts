/*
 * Moves a security's open interest from the previous day's closing figure to the day's own in
 * proportion to the minutes traded, with a small stray on the way.
 */
import { dayKind, dealtOn, monthsOn } from '../market/history/tradedDays'
import { DAY, wobble } from '../market/models/walk'
import type { Security } from '../market/security'
import { hoursOn } from '../market/time/rules'
import type { QuoteSource } from './source'

/** Positions are opened and closed all day long, on the way from one day's interest to the next one's. */
export function interestAt(
  source: QuoteSource,
  record: Security,
  dayIndex: number,
  minute = Number.MAX_SAFE_INTEGER,
): number {
  const { market } = source
  const security = dealtOn(record, dayIndex)
  const months = monthsOn(security, dayIndex)
  if (months)
    return months.reduce((sum, month) => sum + interestAt(source, month, dayIndex, minute), 0)
  const before = market.interestOf(security, dayIndex - 1)
  const share = Math.min(1, minute / hoursOn(security, dayIndex).minutes)
  const after = market.interestOf(security, dayIndex)
  // The default minute is far past any day's length, so the share is cut to 1 and the closing
  // figure returned.
  if (share === 1 || dayKind(security, dayIndex) === 'ended') return after
  const swing = (period: number) => wobble(security.seed, dayIndex * DAY + minute, period) * period
  // The sine is zero at the open, so the path starts exactly at the day before's figure.
  const astray = 2e-4 * before * (swing(90) + swing(25) + swing(6)) * Math.sin(Math.PI * share)
  return Math.round(before + (after - before) * share + astray)
}
