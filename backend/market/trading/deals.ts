import { kindOn } from '../history/tradedDays'
import { hash } from '../random'
import type { Security } from '../security'
import { hoursOn } from '../time/rules'

/** The minute of a day's last trade: what deals seldom stops before the close, by some of its usual pauses. */
export function lastDealOf(security: Security, dayIndex: number): number {
  const { deals } = kindOn(security, dayIndex)
  const { minutes } = hoursOn(security, dayIndex)
  if (!deals) return minutes
  const pauses = Math.min(minutes >> 3, Math.ceil(3 / deals))
  return minutes - (hash(security.seed, dayIndex, 89) % pauses)
}
