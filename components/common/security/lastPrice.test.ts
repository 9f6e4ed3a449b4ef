/*
 * Checks which colour class a last price of 11 gets from each product's own reference price, and
 * which records count as having prices at all.
 */
import { expect, test } from 'vitest'
import { hasPrices, lastPriceClass, type QuoteRecord } from './lastPrice'

// In the gold row 11 and 11.004 both become 11.00 at two places, so the class is flat.
test.each<[string, string, QuoteRecord, string]>([
  ['a share by its last close', 'XSHG.ESA.M', { preclose_px: 10 }, 'increase'],
  ['a future by its settlement', 'CCI.CFPI', { prev_settlement: 12, preclose_px: 10 }, 'decrease'],
  ['a future without one', 'CCI.CFPI', { prev_settlement: 0, preclose_px: 10 }, 'increase'],
  ['gold by prices as written', 'AUCFES.GSRX', { business_final_px: 11.004, tick_size: 2 }, 'flat'],
])('%s', (_, hq_type_code, quote, colour) => {
  expect(lastPriceClass({ last_px: 11, hq_type_code, ...quote })).toBe(colour)
})

test.each([
  [{ trade_status: 'SUSP' }, false],
  [{ trade_status: 'TRADE', data_timestamp: 0 }, false],
  [{ trade_status: 'TRADE', data_timestamp: 93_000_000 }, true],
])('%o has prices: %s', (quote, has) => expect(hasPrices(quote)).toBe(has))
