import { NO_VALUE } from '@/contract/security'
import { unitOf } from '../market/closes'
import type { Quote } from '../market/quote'
import { businessPrices, type Convert } from './businessPrices'
import type { Reading } from './fields'

/** The prices of one kind of business: a side, a yield, a rate. */
function group(quote: Quote, convert: Convert) {
  const { security, hasPrice, last, open, high, low, previous } = quote
  const unit = unitOf(security)
  const value = (price: number) => convert(price / unit)
  const business_final_px = value(previous)
  if (!hasPrice) return { last_px: NO_VALUE, business_final_px, preclose_px: business_final_px }
  const last_px = value(last)
  const px_change = Number((last_px - business_final_px).toFixed(6))
  return {
    last_px,
    open_px: value(open),
    // A yield falls when the price rises.
    high_px: Math.max(value(high), value(low)),
    low_px: Math.min(value(high), value(low)),
    px_change,
    px_change_rate: Number(((px_change / business_final_px) * 100).toFixed(4)),
    business_final_px,
    preclose_px: business_final_px,
    business_amount: quote.volume,
    business_balance: Math.round(quote.turnover),
  }
}

export const businessGroups = ({ quote, key }: Reading): object =>
  businessPrices(quote.security, key).map((convert) => convert && group(quote, convert))
