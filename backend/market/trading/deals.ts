import { hash } from '../random'
import { ruleOn, tradeRules } from '../time/rules'
import type { Security } from '../security'

/** The minute of a day's last trade: what deals seldom stops a little before the close. */
export function lastDealOf({ kind, seed }: Security, dayIndex: number): number {
  const { minutes } = ruleOn(tradeRules[kind.rule], dayIndex)
  return kind.deals ? minutes - (hash(seed, dayIndex, 89) % (minutes >> 3)) : minutes
}
