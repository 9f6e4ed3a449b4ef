import { NO_VALUE } from '@/contract/security'
import { unitOf } from '../market/closes'
import type { Quote } from '../market/quote'
import type { Reading } from './fields'
import { yieldOf } from './numbers'

type Convert = (price: number) => number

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
    high_px: value(high),
    low_px: value(low),
    px_change,
    px_change_rate: Number(((px_change / business_final_px) * 100).toFixed(4)),
    business_final_px,
    preclose_px: business_final_px,
    business_amount: quote.volume,
    business_balance: Math.round(quote.turnover),
  }
}

const plain: Convert = (price) => price

/** Quotes lie beside the last price by half a spread. */
const beside = (quote: Quote, direction: 1 | -1): Convert => {
  const { kind } = quote.security
  const half = (kind.spread * direction) / 2 / unitOf(quote.security)
  return (price) => Number((price + half).toFixed(kind.decimals + 1))
}

/** By business type: which prices of a record stand where. */
export function businessGroups({ quote, key }: Reading): object {
  const { market } = quote.security
  const buy = group(quote, beside(quote, -1))
  const sell = group(quote, beside(quote, 1))
  if (market === 'BONDCFES') {
    const yields = group(quote, yieldOf)
    if (!key.includes('.Q.')) return [null, yields, group(quote, plain)]
    return [null, null, buy, sell, null, null, group(quote, yieldOf), yields]
  }
  if (market === 'MMCFES') return [null, group(quote, plain), group(quote, plain)]
  return [null, group(quote, plain), buy, sell]
}
