/*
 * Pins how numbers are shortened, cut, rounded and spelled out, and how byte counts are written,
 * mostly at the edges where a unit or digit count changes.
 */
import { expect, it } from 'vitest'
import { byteConvert, formatFileSize } from './bytes'
import { changeChineseUnit, formatValueByPlaces, handleDataPrecision, toChinesNum } from './numbers'

// Halves go upward: 1.235 becomes 1.24 but -1.235 becomes -1.23. The unit is chosen before
// rounding, so 99,999,999 gives 10000万, not 1.00亿.
it.each([
  [9_999, 9_999],
  [10_000, '1.00万'],
  [12_350, '1.24万'],
  [-12_350, '-1.23万'],
  [-12_355, '-1.24万'],
  ['12345.67', '1.23万'],
  [1_234_567, '123.5万'],
  [12_345_678, '1235万'],
  [99_999_999, '10000万'],
  [100_000_000, '1.00亿'],
  [123_456_789_012, '1235亿'],
  ['--', '--'],
])('writes %s as %s', (value, text) => {
  expect(changeChineseUnit(value)).toBe(text)
})

// Digits are dropped, not rounded: six before the point leave two of .789. The smallest number
// prints as 1e-7 and must be expanded first.
it.each([
  [123_456.789, '123456.78'],
  [12_345_678.9, '12345678'],
  [0.123456789, '0.1234567'],
  [-12.5, '-12.5'],
  [0, '0'],
  [0.0000001, '0.0000001'],
  ['--', '--'],
  ['', ''],
])('cuts %s to %s', (value, text) => {
  expect(formatValueByPlaces(value)).toBe(text)
})

it('rounds halves upward, whatever the binary fraction says', () => {
  expect([2.5, -2.5].map((value) => handleDataPrecision(value, 0))).toEqual([3, -2])
  expect([1.005, 10.075, 1.0049].map((value) => handleDataPrecision(value, 2))).toEqual([
    1.01, 10.08, 1,
  ])
})

it.each([
  [10, '十'],
  [110, '一百一十'],
  [1_010, '一千零一十'],
  [100_010, '十万零一十'],
  [100_000_000, '一亿'],
  [0, 0],
  ['12', '12'],
])('numbers %s as %s', (value, text) => {
  expect(toChinesNum(value)).toBe(text)
})

it('writes sizes', () => {
  expect([undefined, NaN, 1_000, 1_024, 1_536, 1_234_567].map(byteConvert)).toEqual([
    '0KB',
    '0KB',
    '1000bytes',
    '1KB',
    '1.5KB',
    '1.18MB',
  ])
  expect([0, 1_000, 1_536].map(formatFileSize)).toEqual(['0 B', '1000.00 B', '1.50 KB'])
})
