/*
 * Answers the terms from which a listed option is priced, found by the option's bare code. The
 * option leads to the security it delivers, and that one supplies the price and the name.
 */
import { formatNumberTime } from '@/dictionaries/time/dates'
import { text } from '../../http/call'
import { unitOf } from '../../market/history/closes'
import type { Queries, Query } from './query'

/** What the calculator needs of a listed option. The price is that of what it is exercised into. */
const pricingTerms: Query = ({ market }, query) => {
  const { universe } = market
  const code = text(query, 'Code')
  // A put has false here, so the test must be for undefined and not for truth.
  const option = universe.all.find((one) => one.code === code && one.call !== undefined)
  if (!option) return []
  const [delivered, exchange] = [
    option.pricing!().fields!.underlying,
    option.underlying!.split('.')[1],
  ]
  // Joins the delivered code with the market of the option's own underlying; the result has to
  // exist in the universe, as nothing handles its absence.
  const underlying = universe.find(`${delivered}.${exchange}`)!
  return [
    {
      closeprice: market.quote(underlying).last / unitOf(underlying),
      expirationdate: formatNumberTime(option.expiry!, 'yyyy-MM-dd'),
      strikeprice: option.strike,
      contracttype: option.call ? '认购' : '认沽',
      ulaname: underlying.name,
    },
  ]
}

export const optionQueries: Queries = {
  'FT.Bondamentals.Quotation.OptionPricingAnalysis': pricingTerms,
}
