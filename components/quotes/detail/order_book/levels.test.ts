/*
 * Checks how the text of a quote becomes price levels and how their changes are found against the
 * book before. Most tests start from `first`, which they can share because `readBook` returns a
 * new book and leaves the old one untouched.
 */
import { expect, test } from 'vitest'
import { emptyBook, readBook } from './levels'

const format = { decimals: 2, sharesPerLot: 100 }
const first = readBook(
  { bid_grp: '12.34,50000,0,0,12.33,10000,0,0,', offer_grp: '12.35,20000,7,0,12.36,30000,0,0' },
  format,
)

test('levels are prices as written and lots, the best first', () => {
  expect(first.bids.map(({ price, volume }) => [price, volume])).toEqual([
    ['12.34', 500],
    ['12.33', 100],
  ])
  // With no book before it, the level keeps the 7 that the quote itself gives.
  expect(first.offers[0]).toEqual({ price: '12.35', volume: 200, change: 7 })
})

test('the orders of a spread may wait at 0', () => {
  const text = '0,3200,0,0,0,0,0,0'
  const pricesOf = (isSpread: boolean) =>
    readBook({ offer_grp: text }, { ...format, isSpread }).offers.map(({ price }) => price)
  // The second level has no shares either, so it stays empty even for a spread.
  expect([pricesOf(true), pricesOf(false)]).toEqual([
    ['0.00', ''],
    ['', ''],
  ])
})

test('a price is compared with itself, also when it has gone over to the other side', () => {
  const next = readBook(
    { bid_grp: '12.35,25000,0,0,12.34,52300,0,0', offer_grp: '12.36,30000,0,0,12.40,100,3,0' },
    format,
    first,
  )
  // 12.35 was an offer of 200 lots and is now a bid of 250, hence 50; 12.34 goes from 500 to 523.
  expect(next.bids.map(({ change }) => change)).toEqual([50, 23])
  expect(next.offers.map(({ change }) => change)).toEqual([0, 3])
})

test('a quote that comes twice keeps its changes, a later one with the same book has none', () => {
  let book = first
  const changes = [101, 101, 102].map((data_timestamp) => {
    book = readBook({ bid_grp: '12.34,52300,0,0', offer_grp: '', data_timestamp }, format, book)
    return book.bids[0]!.change
  })
  // The repeat is compared with the levels before the first arrival, again 523 - 500; the later
  // quote with 523 itself.
  expect(changes).toEqual([23, 23, 0])
})

test('after hours only the closing price is left, and a side that does not come stays', () => {
  const { bids, offers } = readBook(
    { trade_status: 'POSMT', bid_grp: '12.34,500,0,0,12.33,700,0,0' },
    format,
    first,
  )
  expect(bids.map(({ price, volume }) => [price, volume])).toEqual([
    ['12.34', 5],
    ['', 0],
  ])
  expect(offers).toBe(first.offers)
  expect(readBook({ bid_grp: '', offer_grp: '' }, format)).toMatchObject(emptyBook)
})
