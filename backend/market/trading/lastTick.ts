import { beatOfDeal, beatsPerMinute, timeOfBeat } from '../day/beats'
import { spansOf } from '../time/moments'
import type { Quote } from '../quote'

/** The place from which a quote's price comes: its last deal or move, or the beginning of its minute. */
export function placeOfPrice({ security: { kind }, path, minute, part }: Quote): number {
  if (!kind.deals) return minute
  if (part.volume || part.last !== path.prices[minute]) return minute + 1
  const moving = kind.volume ? path.volumes : path.prices
  let place = minute
  while (place > 0 && moving[place] === moving[place - 1]) place--
  return place
}

/** Turns a quote back to its last tick, so that time passing by is no news. */
export function standAtLastTick(quote: Quote) {
  const { security, moment } = quote
  if (!quote.hasPrice) quote.change = 0
  else if (security.kind.deals) {
    const minute = placeOfPrice(quote) - 1
    quote.change =
      minute < 0 ? 0 : minute * beatsPerMinute + beatOfDeal(security, moment.dayIndex, minute)
  }
  quote.time = timeOfBeat(security, spansOf(moment.rule, moment.dayIndex), quote.change)
}
