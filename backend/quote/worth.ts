import { shownPrice } from '../market'
import type { Quote } from '../market/quote'
import { fraction } from '../market/random'
import { isIndex, type Security } from '../market/security'
import type { QuoteSource } from './source'

/** How much there is of a security, and what that is worth. An index has what its members have. */

export const isListedFund = ({ type }: Security) => type.startsWith('EM.') || type === 'EU'

/** The units of a fund that are held on the exchange. */
export const unitsOnExchange = ({ kind, seed }: Security) =>
  Math.round((kind.volume * (10 + fraction(seed, 157) * 50)) / 100) * 100

const ownFloat = (security: Security) =>
  isListedFund(security) ? unitsOnExchange(security) : security.floating

const partsOf = ({ sectors }: QuoteSource, security: Security) =>
  isIndex(security) ? sectors.membersOf(security) : [security]

const floats = new WeakMap<Security, number>()

/** The shares or units that can be traded; 0 for contracts, rates and pairs. */
export function floatOf(source: QuoteSource, security: Security): number {
  if (!floats.has(security)) {
    const float = partsOf(source, security).reduce((sum, part) => sum + ownFloat(part), 0)
    floats.set(security, float)
  }
  return floats.get(security)!
}

/** Of all shares, and of those that can be traded. */
export function worthOf(source: QuoteSource, quote: Quote) {
  const { security } = quote
  if (isIndex(security)) return source.sectors.breadthOf(security)
  const price = shownPrice(quote)
  return { worth: price * security.shares, floatingWorth: price * ownFloat(security) }
}
