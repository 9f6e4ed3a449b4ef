/*
 * Checks which side a trade is put on, given the quotes before and after it.
 */
import { expect, it } from 'vitest'
import { getTurnoverDirection, TradeDirection } from './tradeDirection'

const { Sell, Buy, Between } = TradeDirection

// At 10.01 the fourth trade lies between the old quotes, yet matching the new bid makes it a sale.
it.each([
  ['at the bid', 10, '10.00', '10.02', 10, 10.02, Sell],
  ['at the ask', 10.02, '10.00', '10.02', 10, 10.02, Buy],
  ['between both', 10.01, '10.00', '10.02', 10, 10.02, Between],
  ['at the new bid', 10.01, '10.00', '10.02', 10.01, 10.02, Sell],
  ['without a book before', 10.01, '', '', 10, 10.02, Buy],
])('a trade %s', (_, last, previousBid, previousAsk, bid, ask, direction) => {
  expect(getTurnoverDirection(last, previousBid, previousAsk, bid, ask)).toBe(direction)
})
