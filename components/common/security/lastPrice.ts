import type { SnapshotRecord } from '@/contract/security'
import { host } from '../host'

/** A quote record as the header strips get it from their views. */
export interface QuoteRecord extends Partial<SnapshotRecord> {
  title?: string
  display_prod_code?: string
  business_final_px?: number
  prev_settlement?: number
  business_data_grp?: { business_final_px?: number }[]
}

type Reference = (quote: QuoteRecord) => number | undefined

const settled: Reference = (quote) => quote.prev_settlement || quote.preclose_px
const fixed: Reference = (quote) => quote.business_final_px
const group =
  (index: number): Reference =>
  (quote) =>
    quote.business_data_grp?.[index]?.business_final_px

const metals = [7040, 13000, 13010]

/** The price with which a market compares its last one; the first row that names the market decides. */
const references: { when: (category: number) => boolean; price: Reference }[] = [
  { when: (category) => metals.includes(category), price: fixed },
  { when: (category) => String(category).startsWith('7'), price: fixed },
  { when: (category) => category === 8010, price: group(2) },
  { when: (category) => category === 8020, price: (quote) => fixed(quote) || group(1)(quote) },
  { when: (category) => category === 8030, price: group(1) },
  { when: (category) => [8000, 8040].includes(category), price: fixed },
  {
    when: (category) => [2000, 2010, 2020, 2050, 2070, 2080, 3000].includes(category),
    price: settled,
  },
  { when: () => true, price: (quote) => quote.preclose_px },
]

export function lastPriceClass(quote: QuoteRecord) {
  const category = host.marketCategory(quote.hq_type_code ?? '')
  let reference = references.find(({ when }) => when(category))!.price(quote)
  let price: unknown = quote.last_px
  if (metals.includes(category)) {
    const places = Number(quote.tick_size) || 0
    reference = reference && Number(Number(reference).toFixed(places))
    price = Number(host.cutDigits(Number(price).toFixed(places), 8))
  }
  return host.colourClass('last_px', price, { ...quote, preclose_px: reference })
}

const withoutTrade = ['START', 'PRETR', 'SUSP', 'STOPT']

/** Whether a record has prices to show: not before the first trade of a day, nor while suspended. */
export const hasPrices = ({ trade_status = '', data_timestamp }: QuoteRecord) =>
  !withoutTrade.includes(trade_status) && data_timestamp !== 0
