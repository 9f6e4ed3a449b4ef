import { beatOfDeal, beatsPerMinute, timeOfBeat } from '../day/beats'
import type { Quote } from '../quote'
import { spansOf } from '../time/moments'

/** The point from which a quote's price comes: its last deal or move, or the beginning of its minute. */
export function pointOfPrice({ security: { kind }, path, minute, part }: Quote): number {
  if (!kind.deals) return minute
  if (part.volume || part.last !== path.prices[minute]) return minute + 1
  const moving = kind.volume ? path.volumes : path.prices
  let point = minute
  while (point > 0 && moving[point] === moving[point - 1]) point--
  return point
}

/** Turns a quote back to its last tick, so that time passing by is no news. */
export function standAtLastTick(quote: Quote) {
  const { security, moment } = quote
  if (!quote.hasPrice) quote.change = 0
  else if (security.kind.deals) {
    const minute = pointOfPrice(quote) - 1
    quote.change =
      minute < 0 ? 0 : minute * beatsPerMinute + beatOfDeal(security, moment.dayIndex, minute)
  }
  quote.time = timeOfBeat(security, spansOf(moment.rule, moment.dayIndex), quote.change)
}
