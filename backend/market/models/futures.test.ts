/*
 * Checks which months listingOf gives, and which is the main one, on and just after last trading
 * days.
 */
import { expect, it } from 'vitest'
import { dayOfDate } from '../time/calendar'
import { monthDigits } from '../time/months'
import { listingOf } from './futures'

// IF 2701 ends on Friday the 15th, so on Monday 2709 joins; T 2703 still trades on 12 March,
// though 2706 leads.
it.each([
  ['IF', 20270104, '2701 2702 2703 2706', 2701],
  ['IF', 20270115, '2701 2702 2703 2706', 2701],
  ['IF', 20270118, '2702 2703 2706 2709', 2702],
  ['T', 20270312, '2703 2706 2709', 2706],
  ['T', 20270315, '2706 2709 2712', 2706],
  ['SR', 20270115, '2701 2703 2705 2707 2709 2711', 2705],
  ['SR', 20270118, '2703 2705 2707 2709 2711 2801', 2705],
])('%s has each contract until its last day: on %i %s', (letters, date, months, main) => {
  const listing = listingOf(letters, dayOfDate(date))
  expect(listing.months.map(({ month }) => monthDigits(month)).join(' ')).toBe(months)
  expect(monthDigits(listing.main.month)).toBe(String(main))
})
