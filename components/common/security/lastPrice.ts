import type { SnapshotRecord } from '@/contract/security'
import { handleColor } from '@/dictionaries/format/fields'
import { formatValueByPlaces } from '@/dictionaries/format/numbers'
import { findStockCategory } from '@/dictionaries/identity/category'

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
  const category = findStockCategory(quote.hq_type_code ?? '')
  const reference = references.find(({ when }) => when(category))!.price(quote)
  if (!metals.includes(category))
    return handleColor('last_px', quote.last_px, { preclose_px: reference })
  // Both as the screen writes them: what looks equal has the colour of equal prices.
  const written = (price = 0) => price.toFixed(quote.tick_size ?? 2)
  return handleColor('last_px', formatValueByPlaces(written(quote.last_px)), {
    preclose_px: Number(written(reference)),
  })
}

const withoutTrade = ['START', 'PRETR', 'SUSP', 'STOPT']

/** Whether a record has prices to show: not before the first trade of a day, nor while suspended. */
export const hasPrices = ({ trade_status = '', data_timestamp }: QuoteRecord) =>
  !withoutTrade.includes(trade_status) && data_timestamp !== 0
