import { NO_VALUE } from '@/contract/security'
import { shownPrice } from '../../market'
import type { Quote } from '../../market/quote'
import { minuteAfter } from '../../market/time/moments'
import { beijingSpans } from '../../market/time/timeline'
import { beatsOf } from '../../market/trading/ticks'
import { businessGroups } from '../businessGroups'
import { contractFields } from './contracts'
import { identityFields } from './identity'
import { memberFields } from './members'
import { orderFields } from './orders'
import { premiumFields } from './premiums'
import { priceFields } from './prices'
import type { Fields, Read, Reading } from './reading'
import { valuationFields } from './valuation'
import { volumeFields } from './volumes'
import { yieldFields } from './yields'

export { standingField } from './identity'
export type { Reading } from './reading'

/** Every field of a quote. */
export const quoteFields: Fields = {
  ...identityFields,
  ...priceFields,
  ...volumeFields,
  ...orderFields,
  ...valuationFields,
  ...contractFields,
  ...memberFields,
  ...yieldFields,
  ...premiumFields,
  business_data_grp: businessGroups,
}

/** A field nobody knows has no value. */
const unknown: Read = () => NO_VALUE

/** The minute of the models that a quote shows. Behind a break that is over, it is no longer the one before. */
function minuteOf({ security, moment, minute }: Quote) {
  const spans = beijingSpans(security, moment.dayIndex)
  const reopened = moment.status === 'TRADE' && spans.find(({ before }) => before === minute)
  return reopened ? reopened.open : minuteAfter(spans, minute)
}

function dealTimeOf(reading: Reading) {
  const { security, moment } = reading.quote
  return (reading.ticks ??= beatsOf(reading.source.market, security, moment.dayIndex)).at(-1)?.time
}

/** A quote has these of its own while it has a price: not before the opening, nor after its last day. */
const ofPrice: ReadonlySet<string> = new Set(['data_timestamp', 'bid_grp', 'offer_grp'])

/** A family's own field goes before the one that all quotes have. */
export function fieldReader(name: string): Read {
  const read = quoteFields[name] ?? unknown
  return (reading) => {
    const { quote } = reading
    const own = quote.security.pricing?.().fields?.[name]
    if (own === undefined || (!quote.hasPrice && ofPrice.has(name))) return read(reading)
    if (typeof own !== 'function') return own
    reading.minute ??= minuteOf(quote)
    return own(reading.minute, shownPrice(quote), () => dealTimeOf(reading)) ?? NO_VALUE
  }
}
