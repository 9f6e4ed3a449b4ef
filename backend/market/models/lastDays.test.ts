import { expect, test } from 'vitest'
import { dateOfDay } from '../time/calendar'
import { monthOfDate } from '../time/months'
import { lastDayOfFuture, lastDayOfOption, thirdWednesday } from './lastDays'

const monthOf = (digits: number) => monthOfDate((2000_00 + digits) * 100 + 1)

test.each([
  // The 15th is a Friday.
  ['IF', 2701, 20270115],
  // The third Friday is the 19th; the holidays of the New Year are over by then.
  ['IM', 2702, 20270219],
  ['T', 2703, 20270312],
  ['CU', 2701, 20270115],
  // A Saturday is put off to Monday.
  ['RB', 2705, 20270517],
  ['SC', 2702, 20270129],
  ['M', 2701, 20270115],
  ['JD', 2701, 20270126],
])('%s%i is last traded on %i', (letters, digits, date) => {
  expect(dateOfDay(lastDayOfFuture(letters, monthOf(digits)))).toBe(date)
})

test.each([
  ['XSHO', 2701, 20270127],
  ['CCFX-O', 2701, 20270115],
  ['XSGE-O', 2702, 20270125],
  ['XINE-O', 2702, 20270113],
  ['XDCE-O', 2702, 20270119],
  ['XZCE-O', 2702, 20270113],
  ['XGFE-O', 2702, 20270108],
])('options of %s for %i end on %i', (market, digits, date) => {
  expect(dateOfDay(lastDayOfOption(market, monthOf(digits)))).toBe(date)
})

test('London delivers on the third Wednesday', () => {
  expect(dateOfDay(thirdWednesday(monthOf(2703)))).toBe(20270317)
})
