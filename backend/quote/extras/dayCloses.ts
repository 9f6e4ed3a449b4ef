import { adjusted, adjustmentOf } from '../../market/history/adjust'
import { unitOf } from '../../market/history/closes'
import { dayKind, listingIndex } from '../../market/history/tradedDays'
import type { Security } from '../../market/security'
import type { QuoteSource } from '../source'

/** Shows the prices of a day as they compare with today's: a right that a share has lost since is no fall. */
export function pricesAsToday({ market }: QuoteSource, security: Security) {
  const rights = market.closes.exRightsUntil(security, market.moment(security).dayIndex)
  const adjustmentOn = adjustmentOf(rights, 'forward')
  const unit = unitOf(security)
  return (day: number) => {
    const adjustment = adjustmentOn(day)
    return (price: number) => adjusted(price, adjustment, unit) / unit
  }
}

/**
 * The closes of the days on which a security was traded, adjusted to today's prices, without the cost of whole bars.
 * Days are indices of its calendar.
 */
export function dayCloses(source: QuoteSource, security: Security, from: number, to: number) {
  const { market } = source
  const today = market.moment(security).dayIndex
  const showOn = pricesAsToday(source, security)
  const found: { days: number[]; prices: number[] } = { days: [], prices: [] }
  for (let day = Math.max(from, listingIndex(security)); day <= Math.min(to, today); day++) {
    const quote = day === today ? market.quote(security) : undefined
    if (quote ? !quote.hasPrice : dayKind(security, day) !== 'trades') continue
    const close = quote ? quote.last : market.closes.closeOf(security, day)
    found.days.push(day)
    found.prices.push(showOn(day)(close))
  }
  return found
}
