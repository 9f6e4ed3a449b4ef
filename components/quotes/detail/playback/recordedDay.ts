/*
 * Turns the record of one security's day into quotes shaped like live ones, so that panels can
 * show either. The answer is a table of field names and rows: whole numbers are divided back to
 * their real size, both sides of the order book are joined from the divided values, and rows
 * outside trading are dropped. A day without quotes gets a snapshot of zeros in the same shape.
 */
import { zuf } from '@/app_shell/zuf'
import type { FieldValue, StockCodeKey } from '@/contract/security'
import type { PlaybackSnapshot } from '@/contract/topics'
import { marketCodeOf } from '@/dictionaries/identity/category'
import { keyOf } from '@/dictionaries/identity/securities'
import { figureOrZero, isFigure } from '@/dictionaries/market/values'
import { words } from '@/dictionaries/words'

/**
 * Each level gives four numbers, so a side of the book has 5 × 4 = 20.
 */
const levels = [1, 2, 3, 4, 5]

/** Recorded as whole numbers: these in the market's scale, the rates in hundredths. */
const prices = new Set([
  ...words(`
    px_change down_px up_px open_px last_px high_px low_px wavg_px preclose_px vol_ratio
    dyn_pb_rate ttm_pe_rate
  `),
  ...levels.flatMap((level) => [`buyprice0${level}`, `sellprice0${level}`]),
])
const rates = new Set(words('px_change_rate turnover_ratio entrust_rate'))
const USUAL_SCALE = 1_000

/** A side of the order book as live quotes have it. */
const sideOf = (record: Record<string, unknown>, side: 'buy' | 'sell') =>
  levels
    .map((level) => [record[`${side}price0${level}`], record[`${side}volume0${level}`], 0, 0])
    .flatMap((parts) => parts.map(figureOrZero))
    .join()

export interface RecordedDay {
  security: StockCodeKey
  /** YYYYMMDD */
  date: string
}

/** The quotes of a day's trading hours, in their order. Rejects without an answer. */
export async function loadRecordedDay({ security, date }: RecordedDay) {
  const { quote, cache } = zuf.api.fin
  const { data } = await quote.getHistorySnapshotData({ en_prod_code: keyOf(security), date })
  // The names are taken out first, or their array would pass for a row below.
  const { fields = [], ...rows } = (data ?? {}) as { fields?: string[] }
  // A missing summary gives NaN here; that and a scale of 0 both fall back to 1,000.
  const scale = Number(cache.getMarketSummary(marketCodeOf(security))?.px_scale) || USUAL_SCALE
  // Lies parallel to the fields: at a scale of 1,000 a last_px of 10,500 becomes 10.5, and a
  // px_change_rate of -125 becomes -1.25.
  const divisors = fields.map((name) => (prices.has(name) ? scale : rates.has(name) ? 100 : 1))

  function read(row: FieldValue[]) {
    const record = Object.fromEntries(
      row.map((value, i) => [fields[i]!, isFigure(value) ? value / divisors[i]! : value]),
    )
    // The sides are joined from the divided record, so a price of 10,490 stands in bid_grp as
    // 10.49.
    return Object.assign(record, {
      prod_code: security.prod_code,
      market_date: Number(date),
      bid_grp: sideOf(record, 'buy'),
      offer_grp: sideOf(record, 'sell'),
      hq_type_code: marketCodeOf(security),
      prod_code_all: keyOf(security),
    }) as PlaybackSnapshot
  }
  // The order of the quotes is that of the keys: integer-like ones ascending, then the others as
  // inserted.
  return Object.values<FieldValue[]>(rows)
    .filter(Array.isArray)
    .map(read)
    .filter(({ trade_status }) => trade_status === 'TRADE')
}

/** Stands for a day without quotes: panels show no values for it. */
export const zeroSnapshot = (date: string) =>
  ({
    ...Object.fromEntries(
      words(`
        px_change down_px up_px open_px last_px high_px low_px preclose_px data_timestamp
        business_amount business_balance
      `).map((name) => [name, 0]),
    ),
    market_date: Number(date),
    bid_grp: sideOf({}, 'buy'),
    offer_grp: sideOf({}, 'sell'),
    shares_per_hand: 1,
  }) as PlaybackSnapshot
