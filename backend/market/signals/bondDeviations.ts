/*
 * Turns a stretch of minutes into signals for bonds that deal at a yield away from a valuation of
 * the day before. The stream in index.ts hands over successive stretches along with the day's
 * earlier signals, from which each bond's count runs on. A signal bears the yield and, per
 * valuation, the gaps in yield and price and that count.
 */
import { BOND_DEVIATION, deviationKeys, YIELD_KEY } from '@/contract/signals'
import { beatOfDeal, beatsPerMinute, timeOfBeat } from '../day/beats'
import { unitOf } from '../history/closes'
import type { Valuer } from '../models/bonds'
import { calendarOf } from '../time/calendar'
import { minuteAfter, spansOf } from '../time/moments'
import { tradeRules } from '../time/rules'
import { percent, type Detector, type Signal } from './signal'

/** A deal is flagged from so many basis points away from any valuation. */
const FAR = 2

/**
 * Position of the yield in the pricing's groups; it must follow their order.
 */
const YIELD_GROUP = 1

/** Deals against the valuations of the last close. */
export const bondDeviations: Detector = ({ market, members, dayIndex, from, to, earlier }) => {
  const spans = spansOf(tradeRules[members[0]!.kind.rule], dayIndex)
  const dayBefore = calendarOf('china').days[dayIndex - 1]!
  const counts = new Map<unknown, number>()
  for (const { security } of earlier) counts.set(security, (counts.get(security) ?? 0) + 1)

  return members.flatMap((security) => {
    const { prices, volumes } = market.path(security, dayIndex)
    // Volumes add up over the day, so equal ends mean no deal, and no valuation is computed.
    if (volumes[to] === volumes[from]) return []
    const valuations = Object.entries(deviationKeys).flatMap(([valuer, keys]) => {
      const valued = market.models.bonds.valuation(security.bond!(), valuer as Valuer, dayBefore)
      return valued ? { valued, keys } : []
    })
    const yieldAt = security.pricing!().groups![YIELD_GROUP]!
    const found: Signal[] = []
    for (let minute = from; minute < to; minute++) {
      if (volumes[minute + 1] === volumes[minute]) continue
      const rate = yieldAt(minuteAfter(spans, minute + 1))
      // One distant valuation is enough: 2.53 against 2.50 per cent makes 3 basis points.
      if (!valuations.some(({ valued }) => Math.abs(rate - valued.yield) * 100 >= FAR)) continue
      const price = prices[minute + 1]! / unitOf(security)
      // With 3 earlier signals and 1 found in this stretch, the next is number 5.
      const count = (counts.get(security) ?? 0) + found.length + 1
      const results: Signal['results'] = [[YIELD_KEY, rate]]
      for (const { valued, keys } of valuations) {
        results.push([keys[0], (rate - valued.yield) * 100])
        results.push([keys[1], percent(price, valued.netPrice)], [keys[2], count])
      }
      const change = minute * beatsPerMinute + beatOfDeal(security, dayIndex, minute)
      const time = timeOfBeat(security, spans, change)
      found.push({ security, type: BOND_DEVIATION, time, price, results })
    }
    return found
  })
}
