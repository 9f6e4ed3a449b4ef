/*
 * Answers the fields of the order book: single levels, whole sides as text, the sums that wait and
 * the best yields. The book is built once and kept on the Reading, where later fields find it.
 * Sums come from summedOrdersOf for some securities and from adding up the book's levels for the
 * others.
 */
import { NO_VALUE } from '@/contract/security'
import { shownPrice } from '../../market'
import { unitOf } from '../../market/history/closes'
import {
  hasSummedOrders,
  orderBookOf,
  summedOrdersOf,
  type Level,
  type OrderBook,
} from '../../market/trading/orderBook'
import { percent } from '../numbers'
import { price, type Fields, type Read, type Reading } from './reading'
import { yieldAt } from './yields'

const book = (reading: Reading) => (reading.book ??= orderBookOf(reading.quote))

const level =
  (side: keyof OrderBook, index: number, read: keyof Level): Read =>
  (reading) => {
    // A single level makes do with a book asked for with index + 1, which is 1 for bid_price1. It
    // is not kept on the reading, because other fields take a book found there for the full one.
    const found = (reading.book ?? orderBookOf(reading.quote, index + 1))[side][index]
    if (!found) return NO_VALUE
    return read === 'price' ? price(reading.quote, found.price) : found[read]
  }

/** Four entries a level: price, amount, one that nobody fills, and a bond's yield. */
const sideText =
  (side: keyof OrderBook): Read =>
  (reading) => {
    const { security } = reading.quote
    const { decimals } = security.kind
    const unit = unitOf(security)
    const levels = book(reading)[side]
    return levels
      .map(({ price, amount }) => {
        const shown = price / unit
        // A price of 0 skips the yield, and a missing yield leaves the fourth entry empty: 10.5
        // with two decimals and an amount of 300 gives "10.50,300,0,".
        return `${shown.toFixed(decimals)},${amount},0,${(shown && yieldAt(reading.quote, shown)) || ''}`
      })
      .join(',')
  }

/**
 * Summed orders already stand for the whole side, so allWaiting multiplies only the sum over the
 * book's levels: 500 there become 3000.
 */
const waiting = (reading: Reading, side: keyof OrderBook) =>
  hasSummedOrders(reading.quote.security)
    ? summedOrdersOf(reading.quote, side)
    : book(reading)[side].reduce((sum, { amount }) => sum + amount, 0)

/** All orders that wait on a side: a book shows only the nearest. */
const allWaiting = (reading: Reading, side: keyof OrderBook) =>
  waiting(reading, side) * (hasSummedOrders(reading.quote.security) ? 1 : 6)

/** Terminals divide the difference of an index's orders by its lot, but not their sums. */
const lotsWaiting =
  (side: keyof OrderBook): Read =>
  (reading) =>
    Math.round(allWaiting(reading, side) / reading.quote.security.kind.lot)

/** Bids wait a little below the price, and offers above it. */
const waitingWorth =
  (side: keyof OrderBook, distance: number): Read =>
  (reading) => {
    const { security, volume, turnover } = reading.quote
    const isSummed = hasSummedOrders(security) && volume > 0
    // Without volume there is no mean to divide out, so the shown price steps in. With 6000 bids
    // waiting at 10 each, a distance of -0.02 gives 58800.
    const each = isSummed ? turnover / volume : shownPrice(reading.quote) * security.kind.multiplier
    return Math.round(allWaiting(reading, side) * each * (1 + distance))
  }

const bestYield =
  (side: keyof OrderBook): Read =>
  (reading) => {
    const best = book(reading)[side][0]?.price
    return best ? (yieldAt(reading.quote, price(reading.quote, best)) ?? NO_VALUE) : NO_VALUE
  }

/**
 * Makes fifteen entries counted from 1, while levels count from 0: bid_price1 reads index 0 and
 * bid_price15 index 14.
 */
const depth = (name: string, side: keyof OrderBook, read: keyof Level) =>
  Object.fromEntries(Array.from({ length: 15 }, (_, i) => [name + (i + 1), level(side, i, read)]))

export const orderFields: Fields = {
  bid_grp: sideText('bids'),
  offer_grp: sideText('offers'),
  ...depth('bid_price', 'bids', 'price'),
  ...depth('offer_price', 'offers', 'price'),
  ...depth('bid_qty', 'bids', 'amount'),
  ...depth('offer_qty', 'offers', 'amount'),
  entrust_diff: (reading) => waiting(reading, 'bids') - waiting(reading, 'offers'),
  entrust_rate: (reading) => {
    const [bids, offers] = [waiting(reading, 'bids'), waiting(reading, 'offers')]
    // The factor of allWaiting would cancel out here: 300 bids against 100 offers set 200 against
    // 400 either way.
    return percent(bids - offers, bids + offers)
  },
  total_bidqty: lotsWaiting('bids'),
  total_offerqty: lotsWaiting('offers'),
  total_bid_turnover: waitingWorth('bids', -0.02),
  total_offer_turnover: waitingWorth('offers', 0.02),
  buy_ytm: bestYield('bids'),
  sell_ytm: bestYield('offers'),
}
