import { beatLength, beatsPerMinute, partOfMinute, phaseOf } from './beats'
import type { Market } from './index'
import { minuteAfter, spansOf } from './moments'
import { tradeRules } from './rules'
import type { Security } from './security'

export interface Tick {
  /** Market time in ms. */
  time: number
  price: number
  volume: number
  turnover: number
  /** Whether the buyer took an offer: the price rose, or stayed after a rise. */
  isBuy: boolean
}

/** All trades of a day, of the present one those until now; their sums are the quote's. */
export function ticksOf(market: Market, security: Security, dayIndex: number): Tick[] {
  const path = market.path(security, dayIndex)
  const rule = tradeRules[security.kind.rule]
  const spans = spansOf(rule, dayIndex)
  const isPresent = dayIndex === market.moment(security).dayIndex
  const quote = isPresent ? market.quote(security) : undefined
  if (quote && (!quote.hasPrice || quote.status === 'OCALL')) return []
  const hasVolume = security.kind.volume > 0
  if (hasVolume && !path.volumes[rule.minutes]) return []

  const end = quote ? quote.change : rule.minutes * beatsPerMinute
  const phase = phaseOf(security)
  const ticks: Tick[] = []
  let price = path.prices[0]!
  let isBuy = price >= path.previous

  const opening = spans[0]!.open * 60_000
  const auctionEnd = opening - (rule.auction - rule.auctionOrders) * 60_000
  if (!security.kind.deals) add(auctionEnd, price, path.volumes[0]!, path.turnovers[0]!)

  for (let minute = 0; minute * beatsPerMinute < end; minute++) {
    const start = minuteAfter(spans, minute)
    // Behind a break, the first minute begins at the next opening.
    const span = spans.find(({ before }) => before === minute)
    const from = (span?.open ?? start) * 60_000
    let volume = 0
    let turnover = 0
    const beats = Math.min(beatsPerMinute, end - minute * beatsPerMinute)
    for (let beat = 1; beat <= beats; beat++) {
      const part = partOfMinute(security, dayIndex, path, minute, beat)
      const time = Math.min(from + beat * beatLength + phase, from + 60_000 + beatLength)
      if (part.volume > volume || (!hasVolume && part.last !== price)) {
        add(time, part.last, part.volume - volume, part.turnover - turnover)
      }
      volume = part.volume
      turnover = part.turnover
    }
  }
  return ticks

  function add(time: number, next: number, volume: number, turnover: number) {
    if (next !== price) isBuy = next > price
    price = next
    ticks.push({ time, price, volume, turnover, isBuy })
  }
}
