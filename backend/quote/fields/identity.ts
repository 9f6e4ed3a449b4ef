import { isFuture, type Security } from '../../market/security'
import { timestampOf } from '../../market/time/moments'
import { standsEarly, type Fields } from './reading'

const names: Partial<Record<string, (key: string, security: Security) => string>> = {
  prod_code: (key) => key.slice(0, key.lastIndexOf('.')),
  prod_name: (_, { name }) => name,
  hq_type_code: (key, { type }) => `${key.slice(key.lastIndexOf('.') + 1)}.${type}`,
}

/** A field that needs no quote: a name, or one of the family's that never changes. */
export function standingField(name: string, key: string, security: Security) {
  const own = security.pricing?.().fields?.[name]
  return typeof own === 'function' ? undefined : (own ?? names[name]?.(key, security))
}

export const identityFields: Fields = {
  prod_code: ({ quote, key }) => names.prod_code!(key, quote.security),
  prod_name: ({ quote, key }) => names.prod_name!(key, quote.security),
  hq_type_code: ({ quote, key }) => names.hq_type_code!(key, quote.security),
  finance_mic: ({ key }) => key.slice(key.lastIndexOf('.') + 1),
  trade_status: ({ quote }) => quote.status,
  market_date: ({ quote }) => quote.moment.date,
  hq_market_date: ({ quote }) => quote.moment.date,
  // An exchange tells the time before it opens; dealers have no time until there is a deal.
  data_timestamp: ({ quote }) =>
    quote.hasPrice || quote.moment.rule.auction || standsEarly(quote)
      ? timestampOf(quote.time) || 1
      : 0,
  tick_size: ({ quote }) => quote.security.kind.decimals,
  px_precision: ({ quote }) => quote.security.kind.decimals,
  shares_per_hand: ({ quote }) =>
    isFuture(quote.security) ? quote.security.kind.multiplier : quote.security.kind.lot,
  special_marker: ({ quote }) => quote.security.marker,
  trade_mins: ({ quote }) => quote.minute,
  trade_section_grp: ({ quote }) =>
    quote.moment.rule.sections
      .map(({ open_time, close_time }) => `${open_time},${close_time}`)
      .join(','),
  // Whatever is priced from a currency pair names it itself.
  money_type: () => '',
}
