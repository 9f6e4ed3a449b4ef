import { Side } from '@/components/quotes/detail/fx/sides'
import type { CellSource } from '@/components/quotes/live_table/columns'
import type { ColumnRules } from '@/components/quotes/live_table/columnSets'
import { groupValue } from '@/components/quotes/shared/businessGroups'
import { handleDataPrecision } from '@/dictionaries/format/numbers'

const CLOSE = 'business_final_px'

const price = (group: Side, field: string) => ({ group, field, base: CLOSE })

/** The bid and its previous close as they are written, where the side also has the field that vouches for them. */
function bids({ quote }: CellSource<unknown>, needed: string) {
  const [last, close, vouching] = ['last_px', CLOSE, needed].map((field) =>
    groupValue(quote, Side.Buy, field),
  )
  if (last === undefined || close === undefined || vouching === undefined) return undefined
  const written = (bid: number) => handleDataPrecision(bid, quote!.tick_size ?? 4)
  return { change: written(last) - written(close), close: written(close) }
}

/** The cells of an international quote, which has no deals: its course is that of its bid. */
export const bidRules: ColumnRules<unknown> = {
  last_px_buy: price(Side.Buy, 'last_px'),
  last_px_sell: price(Side.Sell, 'last_px'),
  open_px_buy: price(Side.Buy, 'open_px'),
  high_px_buy: price(Side.Buy, 'high_px'),
  low_px_buy: price(Side.Buy, 'low_px'),
  px_change_buy_market: {
    field: 'px_change',
    base: 0,
    value: (source) => bids(source, 'px_change')?.change,
  },
  px_change_rate_buy: {
    decimals: 2,
    base: 0,
    value(source) {
      const known = bids(source, 'open_px')
      return known && (100 * known.change) / known.close
    },
  },
}
