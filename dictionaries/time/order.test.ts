/*
 * Checks which of two quotes is older, above all around midnight, where a trading day's evening
 * and afternoon may bear the same date.
 */
import { expect, it } from 'vitest'
import { isOlder } from './order'

const at = (date: number, time: number) => ({ market_date: date, data_timestamp: time * 1_000 })
const today = 20261225

// Within one date, a quote is older if it is less than four hours behind on the clock. 235959 is
// 15 minutes and 1 second behind 001500, so it is older; 90000 would be 12 hours and 5 minutes
// behind 210500, so it counts as newer.
it.each<[string, boolean, [number, number], [number, number]]>([
  ['seconds behind', true, [today, 102_959], [today, 103_003]],
  ['the same moment', false, [today, 103_003], [today, 103_003]],
  ['yesterday', true, [today - 1, 150_000], [today, 93_000]],
  ['before midnight', true, [today, 235_959], [today, 1_500]],
  ['the morning after a night', false, [today, 90_000], [today, 210_500]],
  ['the afternoon after a night', false, [today, 145_900], [today, 210_500]],
  ['an evening that bears the date of its afternoon', false, [today, 210_000], [today, 145_900]],
  ['without a time', false, [today, 0], [today, 103_003]],
  ['after one without a time', false, [today, 93_000], [today, 0]],
])('%s', (_, expected, quote, than) => {
  expect(isOlder(at(...quote), at(...than))).toBe(expected)
})
