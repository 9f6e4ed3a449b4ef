/*
 * Gives the yields that belong to a bond's prices. They are read from the quote of the bond's
 * yield group where there is one, and otherwise computed from the price by yieldAt.
 */
import { NO_VALUE } from '@/contract/security'
import { yieldOfTraded } from '../../market/models/bonds'
import type { Quote } from '../../market/quote'
import { dayOfDate } from '../../market/time/calendar'
import { meanOf, round } from '../numbers'
import { price, traded, type Fields, type Reading } from './reading'

type PriceName = 'previous' | 'open' | 'high' | 'low' | 'last'

/**
 * Expects a shown price, not one in units. What is no bond gives undefined, which the callers
 * replace.
 */
export function yieldAt({ security: { bond }, moment }: Quote, price: number): number | undefined {
  const rate = bond && yieldOfTraded(bond(), price, dayOfDate(moment.date))
  return rate && round(rate)
}

/** Read from the yield's own group where a bond has one, so that the two never differ. */
function yieldOf({ quote, source: { market } }: Reading, ofYields: PriceName, ofPrices = ofYields) {
  const yields = quote.security.bond && market.universe.groupOf(quote.security, 1)
  if (yields) return price(quote, market.quote(yields)[ofYields])
  return yieldAt(quote, price(quote, quote[ofPrices])) ?? NO_VALUE
}

/**
 * Yields fall as prices rise, so the highest yield comes from the lowest price: ofPrices names the
 * opposite extreme, while a yield group has its own.
 */
const bondYield = (ofYields: PriceName, ofPrices = ofYields) =>
  traded((_, reading) => yieldOf(reading, ofYields, ofPrices))

export const yieldFields: Fields = {
  last_px_ytm: bondYield('last'),
  open_px_ytm: bondYield('open'),
  high_px_ytm: bondYield('high', 'low'),
  low_px_ytm: bondYield('low', 'high'),
  wavg_ytm: traded((quote) => yieldAt(quote, meanOf(quote)) ?? NO_VALUE),
  preclose_px_ytm: (reading) => yieldOf(reading, 'previous'),
  mature_rate: (reading) => yieldOf(reading, reading.quote.hasPrice ? 'last' : 'previous'),
  px_change_bp(reading) {
    // Both reads need a price today, so before that the answer is NO_VALUE. From 2.15 to 2.17 it
    // is 2.
    const [now, before] = [bondYield('last')(reading), bondYield('previous')(reading)]
    return now === NO_VALUE || before === NO_VALUE
      ? NO_VALUE
      : round((Number(now) - Number(before)) * 100, 2)
  },
}
