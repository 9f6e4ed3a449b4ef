/*
 * Describes the columns of two LME tables, a full one of quotes and a short one of offers. Most
 * columns are tied to a field of the quote by their id, while the buy and sell figures are cut
 * from the text of the order book by best. Prices in the full table name the previous settlement
 * as their base, and the two changes use 0.
 */
import {
  type CellSource,
  indexColumn,
  type LiveColumn,
} from '@/components/quotes/live_table/columns'
import { NO_VALUE, type StockCodeKey } from '@/contract/security'
import { modeOf } from './products'

type Column = LiveColumn<StockCodeKey>

/**
 * Positions within a level of the book, where the price stands before the size.
 */
const [PRICE, SIZE] = [0, 1]

/** A figure of the best level of one side of the book. */
const best =
  (side: 'bid_grp' | 'offer_grp', index: number) =>
  ({ quote }: CellSource<StockCodeKey>) => {
    // The best level comes first in the text, so "9500,12" gives 9500 for PRICE and 12 for SIZE.
    const figure = parseFloat(String(quote?.[side]).split(',')[index] ?? '')
    // NO_VALUE is a number too, and must not pass for a price or a size.
    return figure === NO_VALUE ? undefined : figure
  }

const base = 'prev_settlement'
const name: Column = { id: 'prod_name', name: '名称', width: 180, align: 'left', hasTooltip: true }
const price = (id: string, caption: string): Column => ({ id, name: caption, base, sort: true })

/**
 * isFrozen is added to a copy, so the name column stays unfrozen in offerColumns.
 */
export const quoteColumns: Column[] = [
  { ...indexColumn, width: 55, isFrozen: true },
  { ...name, isFrozen: true },
  { id: 'business_mode', name: '交易方式', value: ({ row }) => modeOf(row)?.name },
  price('last_px', '现价'),
  { id: 'px_change_rate', name: '涨幅%', base: 0, sort: true },
  { id: 'px_change', name: '涨跌', base: 0, sort: true },
  { id: 'business_amount', name: '成交量', color: 'number', sort: true },
  { id: 'lme_buy_size', name: '买量', value: best('bid_grp', SIZE), color: 'number' },
  { id: 'buy_price', name: '买价', value: best('bid_grp', PRICE), base },
  { id: 'sell_price', name: '卖价', value: best('offer_grp', PRICE), base },
  { id: 'lme_sell_size', name: '卖量', value: best('offer_grp', SIZE), color: 'number' },
  price('open_px', '开盘'),
  price('high_px', '最高'),
  price('low_px', '最低'),
  price(base, '昨结'),
]

/**
 * Buy and sell have fixed colors here and no base to be compared with.
 */
export const offerColumns: Column[] = [
  name,
  {
    id: 'lme_buy_price',
    name: '买价',
    width: 70,
    value: best('bid_grp', PRICE),
    color: 'increase',
  },
  {
    id: 'lme_sell_price',
    name: '卖价',
    width: 70,
    value: best('offer_grp', PRICE),
    color: 'decrease',
  },
]
