import { afterEach, expect, test } from 'vitest'
import { host, setWidgetHost } from '../host'
import { lastPriceClass, type QuoteRecord } from './lastPrice'

const before = { ...host }
afterEach(() => setWidgetHost(before))

test.each<[string, number, QuoteRecord, string]>([
  ['a share', 1010, { preclose_px: 10 }, 'increase'],
  ['a future by its settlement', 2000, { prev_settlement: 12, preclose_px: 10 }, 'decrease'],
  ['a future without settlement', 2000, { prev_settlement: 0, preclose_px: 10 }, 'increase'],
  [
    'a rate by its third group',
    8010,
    { business_data_grp: [{}, {}, { business_final_px: 11 }] },
    'flat',
  ],
  ['gold by prices of equal precision', 13000, { business_final_px: 11.004, tick_size: 2 }, 'flat'],
])('%s', (_, category, quote, colour) => {
  setWidgetHost({
    marketCategory: () => category,
    colourClass: (_, value, { preclose_px }) =>
      ['decrease', 'flat', 'increase'][Math.sign(Number(value) - preclose_px!) + 1]!,
  })
  expect(lastPriceClass({ last_px: 11, ...quote })).toBe(colour)
})
