/*
 * Turns a bond's quote snapshot and its list of unmatched orders into table rows, beside the
 * columns those rows are laid out for. The cells of a row carry no column id, so bookRows and
 * unmatchedRows must give them in the order of bookColumns and unmatchedColumns. Both put the same
 * four cells of sideCells in the middle, and whatever a side lacks ends as NO_TEXT there.
 */
import type { QuoteTableCell, QuoteTableColumn } from '@/components/common/table/quoteTable'
import { readBook } from '@/components/quotes/detail/order_book/levels'
import { numberText } from '@/components/quotes/detail/priceTexts'
import { clockText } from '@/components/quotes/detail/times'
import type { SnapshotRecord } from '@/contract/security'
import { type ColorClass, NO_TEXT } from '@/dictionaries/format/fields'
import { isFigure } from '@/dictionaries/market/values'

/** The orders of an exchange's bond as the rows of two tables: those of its book, and those outside of it. */

const column = (id: string, name: string, width = 64, textAlign: 'left' | 'right' = 'right') => ({
  id,
  name,
  commonStyle: { width: `${width}px`, textAlign },
})

const sideColumns = [
  column('buy_vol', '买量(万)'),
  column('buy_last_px', '买价'),
  column('sell_last_px', '卖价'),
  column('sell_vol', '卖量(万)'),
]
const timeColumn = column('update_time', '更新时间', 68)

export const bookColumns: QuoteTableColumn[] = [
  column('index', '档位', 48, 'left'),
  ...sideColumns,
  timeColumn,
]

export const unmatchedColumns: QuoteTableColumn[] = [
  column('index', '类型', 68, 'left'),
  column('buyer', '买方', 78, 'left'),
  ...sideColumns,
  column('seller', '卖方', 78),
  timeColumn,
]

/** A price as it is written, and a number of bonds of 100 yuan. */
interface Side {
  price?: string
  volume?: number
}

/**
 * 100 bonds of 100 yuan make 10,000 yuan, the 万 of the heading, so a volume of 5000 reads 50. Zero
 * shows NO_TEXT like a missing volume.
 */
const amountCell = ({ volume }: Side = {}) => ({
  content: volume && isFigure(volume) ? String(volume / 100) : NO_TEXT,
})

/**
 * The price stays a string to keep its trailing zeros, as in 99.500. Number only decides whether
 * there is one: '' and '0.000' give 0 and '--' gives NaN, so none of them is coloured.
 */
const priceCell = (color: ColorClass, { price = '' }: Side = {}) =>
  Number(price) ? { content: price, class: color } : { content: NO_TEXT }

const sideCells = (bid?: Side, offer?: Side): QuoteTableCell[] => [
  amountCell(bid),
  priceCell('increase', bid),
  priceCell('decrease', offer),
  amountCell(offer),
]

/**
 * Drops the milliseconds of HHMMSSmmm: 93005120 becomes 93005, written 09:30:05.
 */
const timeCell = (timestamp?: number) => ({
  content: isFigure(timestamp) ? clockText(Math.floor(timestamp / 1000)) : NO_TEXT,
})

export function bookRows(quote: Partial<SnapshotRecord>, decimals: number): QuoteTableCell[][] {
  const { bids, offers } = readBook(quote, { decimals, sharesPerLot: 1 })
  const isClosed = quote.trade_status === 'START' || quote.trade_status === 'STOPT'
  // The longer side sets the number of rows. Past its end the shorter one yields undefined, which
  // the cells take as an empty side.
  return Array.from({ length: Math.max(bids.length, offers.length) }, (_, level) => [
    { content: `${level + 1}档` },
    ...sideCells(bids[level], offers[level]),
    timeCell(isClosed ? undefined : quote.data_timestamp),
  ])
}

export interface UnmatchedOrder {
  bond_trade_type: number | string
  /** 1 buys, 0 sells. */
  business_direction: number | string
  investor_name?: string
  business_amount?: number
  hq_px?: number
  /** HHMMSSmmm */
  business_time: number
}

/** The ways of trading whose orders are shown to everybody. */
const tradeTypes = { 3: '点击成交', 5: '竞买成交', 6: '意向申报' }

const investorCell = (order?: UnmatchedOrder) => ({
  content: order?.investor_name || NO_TEXT,
  title: order?.investor_name,
})

/** The latest order of either side, for each way of trading that has any. */
export function unmatchedRows(
  orders: readonly UnmatchedOrder[],
  decimals: number,
): QuoteTableCell[][] {
  // Sorts a copy, as the orders belong to the caller. With the latest first, the find below stops
  // at the newest order of a side.
  const latestFirst = orders.toSorted((a, b) => b.business_time - a.business_time)
  const sideOf = (order?: UnmatchedOrder): Side | undefined =>
    order && { price: numberText(order.hq_px, decimals), volume: order.business_amount }
  return Object.entries(tradeTypes).flatMap(([type, name]) => {
    // Object.entries gives the types as strings, while an order may hold a number.
    const own = latestFirst.filter((order) => String(order.bond_trade_type) === type)
    const [buy, sell] = [1, 0].map((side) =>
      own.find((order) => Number(order.business_direction) === side),
    )
    if (!own.length) return []
    // One time serves both sides: the buyer's if there is a buyer, even where the seller's order
    // is later.
    return [
      [
        { content: name },
        investorCell(buy),
        ...sideCells(sideOf(buy), sideOf(sell)),
        investorCell(sell),
        timeCell((buy ?? sell)?.business_time),
      ],
    ]
  })
}
