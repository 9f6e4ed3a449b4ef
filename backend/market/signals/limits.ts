import { beatsPerMinute, timeOfBeat } from '../day/beats'
import { limitsOf, unitOf } from '../history/closes'
import { isFree } from '../history/tradedDays'
import { spansOf } from '../time/moments'
import { tradeRules } from '../time/rules'
import { tradesBetween } from '../trading/ticks'
import { signalOf, type Detector, type Signal } from './signal'

/** The types of the lower limit, then of the upper one. */
const types = [
  { seals: 6, opens: 8 },
  { seals: 5, opens: 7 },
]

/** A share that ends a minute at its limit and did not begin it there, or the other way round: the trade that did it. */
export const limitSignals: Detector = ({ market, members, dayIndex, from, to }) => {
  const spans = spansOf(tradeRules.share, dayIndex)
  const found: Signal[] = []
  for (const share of members) {
    if (isFree(share, dayIndex)) continue
    const path = market.path(share, dayIndex)
    limitsOf(share, path.previous).forEach((limit, side) => {
      for (let minute = from; minute < to; minute++) {
        const isSealed = path.prices[minute + 1] === limit
        if (isSealed === (path.prices[minute] === limit)) continue
        const beat = minute * beatsPerMinute
        const trades = tradesBetween(share, dayIndex, path, beat, beat + beatsPerMinute)
        const before = trades.findLastIndex(({ price }) => (price === limit) !== isSealed)
        const trade = trades[before + 1]
        if (!trade) continue
        const type = types[side]![isSealed ? 'seals' : 'opens']
        const time = timeOfBeat(share, spans, trade.change)
        found.push(signalOf(share, type, time, trade.price / unitOf(share)))
      }
    })
  }
  return found
}
