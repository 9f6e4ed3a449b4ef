import { adjusted, adjustmentOf } from '../../market/history/adjust'
import { unitOf } from '../../market/history/closes'
import { dayKind, listingIndex } from '../../market/history/tradedDays'
import type { Security } from '../../market/security'
import type { QuoteSource } from '../source'

/**
 * The closes of the days on which a security was traded, adjusted to today's prices, without the cost of whole bars.
 * Days are indices of its calendar.
 */
export function dayCloses({ market }: QuoteSource, security: Security, from: number, to: number) {
  const { closes } = market
  const today = market.moment(security).dayIndex
  const rights = closes.exRightsUntil(security, today)
  const adjustmentOn = adjustmentOf(rights, 'forward')
  const unit = unitOf(security)
  const found: { days: number[]; prices: number[] } = { days: [], prices: [] }
  for (let day = Math.max(from, listingIndex(security)); day <= Math.min(to, today); day++) {
    const quote = day === today ? market.quote(security) : undefined
    if (quote ? !quote.hasPrice : dayKind(security, day) !== 'trades') continue
    const close = quote ? quote.last : closes.closeOf(security, day)
    found.days.push(day)
    found.prices.push(adjusted(close, adjustmentOn(day), unit) / unit)
  }
  return found
}
