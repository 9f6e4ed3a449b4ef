import { shownPrice } from '../market'
import type { Quote } from '../market/quote'
import { fraction } from '../market/random'
import { isConvertible, isIndex, type Security } from '../market/security'
import { dayOfDate } from '../market/time/calendar'
import type { QuoteSource } from './source'

/** How much there is of a security, and what that is worth. An index has what its members have. */

export const isListedFund = ({ type }: Security) => type.startsWith('EM.') || type === 'EU'

/** Listed funds have units, and so have trusts and the funds of Hong Kong and New York. */
const hasUnits = ({ type }: Security) => /^(EM|EU[FT]?|CB\.RET|TR)(\.|$)/.test(type)

/** The units of a fund that are held on the exchange. */
export const unitsOnExchange = ({ kind, seed }: Security) =>
  Math.round((kind.volume * (10 + fraction(seed, 157) * 50)) / 100) * 100

/** Days after its issue from which a bond may be converted. */
export const UNTIL_CONVERSION = 183

/** What of a bond nobody has turned into shares yet. */
export function unconvertedPart({ market }: QuoteSource, security: Security) {
  const today = dayOfDate(market.moment(security).date)
  return !isConvertible(security) || today < security.bond!().issued + UNTIL_CONVERSION
    ? 1
    : 0.6 + fraction(security.seed, 184) * 0.4
}

const bondExchanges = ['XSHG', 'XSHE', 'NEEQ']

const isListedBond = ({ bond, market }: Security) =>
  bond !== undefined && bondExchanges.includes(market)

function ownFloat(source: QuoteSource, security: Security) {
  if (hasUnits(security)) return unitsOnExchange(security)
  if (!isListedBond(security)) return source.market.issued(security).floating
  // One bond is 100 yuan of the issue.
  return Math.round(security.bond!().size * 1e6 * unconvertedPart(source, security))
}

const partsOf = ({ sectors }: QuoteSource, security: Security) =>
  isIndex(security) ? sectors.membersOf(security) : [security]

const floats = new WeakMap<Security, { dayIndex: number; float: number }>()

/** The shares or units that can be traded; 0 for contracts, rates and pairs. */
export function floatOf(source: QuoteSource, security: Security): number {
  const { dayIndex } = source.market.moment(security)
  const held = floats.get(security)
  if (held?.dayIndex === dayIndex) return held.float
  const float = partsOf(source, security).reduce((sum, part) => sum + ownFloat(source, part), 0)
  floats.set(security, { dayIndex, float })
  return float
}

/** The worth of all shares, and of those that can be traded. */
export function worthOf(source: QuoteSource, quote: Quote) {
  const { security } = quote
  if (isIndex(security)) return source.sectors.breadthOf(security)
  const price = shownPrice(quote)
  const { shares } = source.market.issued(security)
  return { worth: price * shares, floatingWorth: price * ownFloat(source, security) }
}
