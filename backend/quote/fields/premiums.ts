/*
 * Sets the price of a fund or a convertible bond against what it is worth. The premium rate asks
 * premiumOf first and falls back on the fund's net value; a missing worth becomes NO_VALUE.
 */
import { NO_VALUE } from '@/contract/security'
import type { Quote } from '../../market/quote'
import { isConvertible } from '../../market/security'
import { premiumOf } from '../derived'
import { lastNetValue, netValueOf } from '../netValue'
import { percent, round } from '../numbers'
import { price, traded, type Fields } from './reading'

/** Shenzhen counts the worth of a unit in hundredths. */
function unitWorth({ security }: Quote, worth: number | undefined): number {
  // A worth of 1.2345 goes out as 123.45 for XSHE and unchanged elsewhere.
  const unit = security.market === 'XSHE' ? 100 : 1
  return worth === undefined ? NO_VALUE : round(worth * unit, 4)
}

const fundPremium = traded((quote, { source }) => {
  const worth = netValueOf(source, quote)
  // Price and worth must both be in shown units here, hence price(); a worth of 0 never becomes
  // the divisor.
  return worth ? percent(price(quote, quote.last) - worth, worth) : NO_VALUE
})

/** What a fund or a convertible bond is worth beside its price. */
export const premiumFields: Fields = {
  debt_to_equity_px: ({ quote: { security }, source }) =>
    isConvertible(security) ? source.market.conversionPrice(security) : NO_VALUE,
  debt_to_equity_value: (reading) => premiumOf(reading)?.worth ?? NO_VALUE,
  // A rate of 0 stands, since ?? passes on only what is missing.
  premium_rate: (reading) => premiumOf(reading)?.rate ?? fundPremium(reading),
  iopv: ({ quote, source }) =>
    quote.security.type === 'EM.ETF' ? unitWorth(quote, netValueOf(source, quote)) : NO_VALUE,
  debt_fund_value: ({ quote, source }) => unitWorth(quote, lastNetValue(source, quote)),
  fund_discount_value: traded((quote, { source }) => {
    const worth = netValueOf(source, quote)
    return worth ? round(worth - price(quote, quote.last), 4) : NO_VALUE
  }),
}
