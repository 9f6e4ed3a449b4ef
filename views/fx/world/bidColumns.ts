import { Side, sidePrice } from '@/components/quotes/detail/fx/sides'
import type { CellSource } from '@/components/quotes/live_table/columns'
import type { ColumnRules } from '@/components/quotes/live_table/columnSets'
import { bidChange, bidChangeRate } from '@/components/screens/fx/bids'

const price = (group: Side, field: string) => ({ group, field, base: 'business_final_px' })

/** The prices of an international quote, which has no deals: its course is that of its bid. */
export const sideRules: ColumnRules<unknown> = {
  last_px_buy: price(Side.Buy, 'last_px'),
  last_px_sell: price(Side.Sell, 'last_px'),
  open_px_buy: price(Side.Buy, 'open_px'),
  high_px_buy: price(Side.Buy, 'high_px'),
  low_px_buy: price(Side.Buy, 'low_px'),
}

const bidHas = ({ quote }: CellSource<unknown>, field: string) =>
  sidePrice(quote, Side.Buy, field) !== undefined

/** A change is shown once the server tells one, its rate once the bid has opened. */
export const changeRules: ColumnRules<unknown> = {
  px_change_buy_market: {
    field: 'px_change',
    base: 0,
    value: (source) => (bidHas(source, 'px_change') ? bidChange(source.quote) : undefined),
  },
  px_change_rate_buy: {
    decimals: 2,
    base: 0,
    value: (source) => (bidHas(source, 'open_px') ? bidChangeRate(source.quote) : undefined),
  },
}
