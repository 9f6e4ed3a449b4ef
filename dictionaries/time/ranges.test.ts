/*
 * Pins how a range's value becomes dates, and how dates are read and written. The end date is
 * passed in as a fixed number, so no result depends on the day of the run.
 */
import { expect, test } from 'vitest'
import {
  dateRangeOf,
  datesOfValue,
  enumerateToolbarCompactDates,
  FormatRangeDateText,
} from './ranges'

// Months keep their day where they can: a month before 31 March 2024 is 29 February, the last day
// there is.
test.each([
  ['1m', 20240331, 20240229],
  ['3m', 20240331, 20231231],
  ['1y', 20240229, 20230228],
  ['ytd', 20240615, 20240101],
  ['ytd', 20240101, 20240101],
  ['listing', 20240615, 20040615],
  ['10d', 20240305, 20240224],
  ['20d', 20240110, 20231221],
])('%s before %i begins on %i', (value, endDate, startDate) => {
  expect(datesOfValue(value, endDate)).toEqual({ startDate, endDate })
})

test("a range of the user's has its own dates, and other values have none", () => {
  const datesOf = (value: string) => datesOfValue(value, 20250101)
  expect(datesOf('custom-range-20240101-20240630')).toEqual({
    startDate: 20240101,
    endDate: 20240630,
  })
  // The third value has the right shape but starts behind its end; the fourth lacks the eight
  // digits that each date needs.
  for (const value of ['custom', '', 'custom-range-20240630-20240101', 'custom-range-2024-2025'])
    expect(datesOf(value)).toBeUndefined()
})

test('dates are read from their digits, and written with hyphens', () => {
  expect(dateRangeOf('2024-03-05', '2024-03-05 10:00')).toEqual({
    startDate: 20240305,
    endDate: 20240305,
  })
  // Without its slashes this is 202435, six digits where a date takes eight.
  expect(dateRangeOf('2024/3/5', 20240306)).toBeUndefined()
  expect([20240305, 2024035, undefined].map((date) => FormatRangeDateText(date))).toEqual([
    '2024-03-05',
    '2024035',
    '',
  ])
})

test('the days of a range pass the end of a month', () => {
  const days = enumerateToolbarCompactDates({ startDate: 20240228, endDate: 20240301 })
  expect(days).toEqual([20240228, 20240229, 20240301])
})
