/*
 * Runs calculate on one request of each kind and compares the positions or texts it answers,
 * including clipped values, a negative count and an unknown type.
 */
import { expect, it } from 'vitest'
import { calculate } from './calculations'

/**
 * With this frame y is 105 - 10 * value, so 2.5 lies at 80, while 11 is clipped to 5. The offset
 * skips the first entry.
 */
const frame = {
  offset: 1,
  count: 2,
  min: 0,
  max: 10,
  minY: 5,
  maxY: 105,
  height: 100,
  left: 20,
  width: 60,
}
const quotes = {
  fields: ['business_amount', 'market_value', 'pe_rate', 'prod_name'],
  '600519.XSHG': [123456789, 2e12, 16.304, '茅台'],
  '000001.XSHE': [12345678, 1e8, 5, '平安'],
}

it.each([
  [
    'ChartLine',
    { ...frame, data: [9, 2.5, 11, 4] },
    [
      { x: 20, y: 80 },
      { x: 50, y: 5 },
    ],
  ],
  ['ChartVolStick', { ...frame, count: -1, data: [1, 2, 3] }, []],
  [
    'ChartKLine',
    { ...frame, data: [{}, { Low: -1, High: 10, Open: 5, Close: 1 }] },
    [{ yLow: 105, yHigh: 5, yOpen: 55, yClose: 95 }],
  ],
  [
    'cal',
    { data: quotes },
    [
      {
        prod_order: 1,
        show_prod_code: '600519',
        business_amount: '1.23亿',
        market_value: '20000.00亿',
        pe_rate: '16.30',
        prod_name: '茅台',
      },
      { prod_order: 2, prod_code: '000001.XSHE', business_amount: '1234.57万' },
    ],
  ],
  ['constructor', {}, []],
])('answers %s', (type, params, data) => {
  // Extra fields in a row are tolerated, but the number of rows must match.
  expect(calculate({ type, id: 1, params })).toMatchObject(data)
})
