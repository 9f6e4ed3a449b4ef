import type { Market } from '../market'
import { beatsPerMinute, partOfMinute } from '../market/day/beats'
import { unitOf } from '../market/history/closes'
import { wobble } from '../market/models/walk'
import { isSettling, type Quote } from '../market/quote'
import type { Security } from '../market/security'
import type { QuoteSource } from './source'
import { isListedFund } from './worth'

/** Where an index stands at the moment of a quote with the same hours, which may be of a day that is over. */
function levelAt(market: Market, index: Security, { moment: { dayIndex }, change }: Quote): number {
  const path = market.path(index, dayIndex)
  const minute = Math.floor(change / beatsPerMinute)
  const beat = change - minute * beatsPerMinute
  return beat ? partOfMinute(index, dayIndex, path, minute, beat).last : path.prices[minute]!
}

/** Where managers pick what a fund holds, its price strays from that by days. */
const STRAYS = 0.002

/** What a unit of a listed fund was worth at the close of a day. */
export function netValueAt(
  { market: { closes, universe } }: QuoteSource,
  security: Security,
  dayIndex: number,
  close = closes.closeOf(security, dayIndex),
): number | undefined {
  if (!isListedFund(security)) return undefined
  const held = security.pricing?.().holds
  if (!held) return close / unitOf(security) / (1 + STRAYS * wobble(security.seed, dayIndex, 5))
  const index = universe.find(held.index)!
  return closes.closeOf(index, dayIndex) / unitOf(index) / held.points
}

export const lastNetValue = (source: QuoteSource, { security, previous, moment }: Quote) =>
  netValueAt(source, security, moment.dayIndex - 1, previous)

/** What a unit of a listed fund is known to be worth: an ETF's follows its index all day long. */
export function netValueOf(source: QuoteSource, quote: Quote): number | undefined {
  const { security } = quote
  const held = security.type === 'EM.ETF' ? security.pricing?.().holds : undefined
  if (!held) return lastNetValue(source, quote)
  if (!quote.hasPrice || isSettling(quote)) return undefined
  const index = source.market.universe.find(held.index)!
  return levelAt(source.market, index, quote) / unitOf(index) / held.points
}
