/*
 * Pins how numbers, times and dates become text and how many decimals a price or an index value
 * gets. Each table sends its rows through one formatter. A missing number must read "--", whereas
 * a missing time gives an empty text.
 */
import { describe, expect, test } from 'vitest'
import { GetfloatPrecision, GetIndexPrecision } from './precision'
import { FormatDateString, FormatTimeString } from './times'
import { FormatValueString } from './values'

// The unit is chosen before rounding: 99,999,999.999 is still below 1e8, so it keeps 万 and reads
// 10000.00万.
test.each([
  [123456, 2, '12.35万', '123.46K'],
  [-500_000_000, 2, '-5.00亿', '-500.00M'],
  [1e12, 2, '1.00万亿', '1.00T'],
  [99_999_999.999, 2, '10000.00万', '100.00M'],
  [9999.5, 0, '10000', '10000'],
  [1e-12, 2, '0.00', '0.00'],
  [0, 1, '0.0', '0.0'],
  ['12', 1, '12.0', '12.0'],
  [null, 2, '--', '--'],
  ['', 2, '--', '--'],
  [NaN, 2, '--', '--'],
  ['abc', 2, '--', '--'],
])('%j with %d decimals is %s, in English %s', (value, decimals, chinese, english) => {
  expect(FormatValueString(value, decimals)).toBe(chinese)
  expect(FormatValueString(value, decimals, 1)).toBe(english)
})

// A format overrides the length: 930 alone is half past nine, but as HH:MM:SS it is nine minutes
// and thirty seconds.
test.each([
  [930, undefined, '09:30'],
  ['0930', undefined, '09:30'],
  [93000, undefined, '09:30:00'],
  [0, undefined, '00:00'],
  ['', undefined, ''],
  [1500, 'HH:MM', '15:00'],
  [930, 'HH:MM:SS', '00:09:30'],
] as const)('the time %j (%s) is %s', (time, format, text) => {
  expect(FormatTimeString(time, format)).toBe(text)
})

test('dates', () => {
  expect(FormatDateString(20240305)).toBe('2024-03-05')
  expect(FormatDateString(20240305, 'MM-DD')).toBe('03-05')
})

describe('decimals of a price', () => {
  // A precision of 0 counts as given and null does not; without a symbol even a given 4 is passed
  // over.
  test.each([
    [{ Px_precision: 0 }, '600000.XSHG', 0],
    [{ Px_precision: null }, '600000.XSHG', 2],
    [{ Px_precision: 4 }, '', 2],
    [{}, '510300.XSHG', 3],
    [{}, '10000001.SHO', 4],
    [{}, 'usdcny.fxcfes', 4],
    [{}, 'GC2412.COMEX', 1],
  ])('%j and %s give %d', (record, symbol, decimals) => {
    expect(GetfloatPrecision(record, symbol)).toBe(decimals)
  })

  test('those of an index follow its size', () => {
    expect([99.99, 100, 999.9, 1000].map((value) => GetIndexPrecision(null, value))).toEqual([
      2, 1, 1, 0,
    ])
  })
})

// What rounds to zero must lose its minus sign.
test.each([
  [-0.0004, '0.000'],
  [-0.0006, '-0.001'],
  [Infinity, '--'],
])('%d reads %s with three decimals', (value, text) => {
  expect(FormatValueString(value, 3)).toBe(text)
})
