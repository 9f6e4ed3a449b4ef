/*
 * Compares a convertible bond's price with the worth of the shares it converts into.
 */
import { unitOf } from '../market/history/closes'
import { isConvertible } from '../market/security'
import type { Reading } from './fields/reading'
import { round } from './numbers'

/** What a convertible bond is worth in shares, and how much more it costs. */
export function premiumOf({ quote, source }: Reading): { worth: number; rate: number } | undefined {
  const { security } = quote
  if (!isConvertible(security) || !security.underlying) return undefined
  const share = source.market.universe.find(security.underlying)
  if (!share) return undefined
  const { last } = source.market.quote(share)
  // A conversion price of 20 gives 5 shares per 100 of face value; at 24 they are worth 120, so a
  // bond at 126 has a rate of 5.
  const worth = (100 / source.market.conversionPrice(security)) * (last / unitOf(share))
  const cost = (quote.hasPrice ? quote.last : quote.previous) / unitOf(security)
  return { worth: round(worth, 3), rate: round((cost / worth - 1) * 100, 2) }
}
