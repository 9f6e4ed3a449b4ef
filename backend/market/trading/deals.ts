import { tradeOn } from '../history/tradedDays'
import { hash } from '../random'
import type { Security } from '../security'
import { hoursOn } from '../time/rules'

/** The minute of a day's last trade: what deals seldom stops before the close, by some of its usual pauses. */
export function lastDealOf(security: Security, dayIndex: number): number {
  const { kind, seed } = tradeOn(security, dayIndex)
  const { deals } = kind
  const { minutes } = hoursOn(security, dayIndex)
  if (!deals) return minutes
  const pauses = Math.min(minutes >> 3, Math.ceil(3 / deals))
  return minutes - (hash(seed, dayIndex, 89) % pauses)
}
