/*
 * Checks on which bar GetExrightsArray puts an event: a result has one slot a bar, and a slot
 * without events stays undefined.
 */
import { expect, test } from 'vitest'
import { GetExrightsArray } from './exrightsByBar'

/**
 * Weekly bars leave gaps, so 20240115 lies behind 20240112 and goes to the next bar, 20240119, at
 * index 2.
 */
const bars = [20240105, 20240112, 20240119].map((date) => ({ Date: date }))

test.each([
  ['on a bar’s date', [20240112], [undefined, [[20240112]], undefined]],
  ['between two bars', [20240115], [undefined, undefined, [[20240115]]]],
  ['on the first date', [20240105], [[[20240105]], undefined, undefined]],
  [
    'before the first or after the last bar',
    [20240104, 20240120],
    [undefined, undefined, undefined],
  ],
  ['two on one bar', [20240111, 20240112], [undefined, [[20240111], [20240112]], undefined]],
])('ex-rights events %s', (_name, dates, slots) => {
  expect(
    GetExrightsArray(
      bars,
      dates.map((date) => [date]),
    ),
  ).toEqual(slots)
})

test('nothing to place', () => {
  expect(GetExrightsArray([], [[20240105]])).toEqual([])
  expect(GetExrightsArray(bars, undefined)).toEqual([])
})
