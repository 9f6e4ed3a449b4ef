/*
 * Checks which month labels find room below a chart at three widths.
 */
import { expect, test } from 'vitest'
import { namedTicks } from './legendLines'

/** The 20 trading days of each of 14 months, from November on. */
const points = Array.from({ length: 280 }, (_, day) => {
  const month = (10 + Math.floor(day / 20)) % 12
  const text = String(month + 1).padStart(2, '0')
  const isYear = day === 0 || month === 0
  return {
    text: String(day),
    tick: day % 20 ? undefined : isYear ? `${day ? 2027 : 2026}-${text}` : text,
  }
})

test.each([
  [1200, '2026-11 12 2027-01 02 03 04 05 06 07 08 09 10 11 12'],
  [500, '2026-11 2027-01 03 04 05 06 07 08 09 10 11 12'],
  [300, '2027-01 04 06 08 10 12'],
])('in %i px the months beside a year give way', (width, expected) => {
  // The set is in order of priority, hence the sort. At 300 px months lie about 21.5 px apart and
  // two short labels need 22, so every other one goes.
  const named = [...namedTicks(points, width)].sort((a, b) => a - b)
  expect(named.map((index) => points[index]!.tick).join(' ')).toBe(expected)
})
