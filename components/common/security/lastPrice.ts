import type { SnapshotRecord } from '@/contract/security'
import { handleColor } from '@/dictionaries/format/fields'
import { formatValueByPlaces } from '@/dictionaries/format/numbers'
import { findStockCategory } from '@/dictionaries/identity/category'
import { comparisonPrice } from '@/dictionaries/market/comparison'
import { Category, isGold } from '@/dictionaries/market/productClasses'

/** A quote record as the header strips get it from their views. */
export interface QuoteRecord extends Partial<SnapshotRecord> {
  title?: string
  display_prod_code?: string
  business_final_px?: number
  prev_settlement?: number
  business_data_grp?: { business_final_px?: number }[]
}

/** Metals are compared as the screen writes them: what looks equal has the colour of equal prices. */
const isMetal = (category: number) => isGold(category) || category === Category.GlobalFx

export function lastPriceClass(quote: QuoteRecord) {
  const category = findStockCategory(quote.hq_type_code ?? '')
  const reference = Number(comparisonPrice(category, quote))
  if (!isMetal(category)) return handleColor('last_px', quote.last_px, { preclose_px: reference })
  const written = (price: unknown = 0) => Number(price).toFixed(quote.tick_size ?? 2)
  return handleColor('last_px', formatValueByPlaces(written(quote.last_px)), {
    preclose_px: Number(written(reference)),
  })
}

const withoutTrade = ['START', 'PRETR', 'SUSP', 'STOPT']

/** Whether a record has prices to show: not before the first trade of a day, nor while suspended. */
export const hasPrices = ({ trade_status = '', data_timestamp }: QuoteRecord) =>
  !withoutTrade.includes(trade_status) && data_timestamp !== 0
