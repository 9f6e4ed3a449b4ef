/*
 * Compares the holidays reckoned for a region and year with written lists of the weekdays on which
 * its exchanges are closed.
 */
import { expect, it } from 'vitest'
import { calendarOf, dayOfDate, type Region } from './calendar'

/**
 * Day 0, 1970-01-01, was a Thursday; adding 3 makes Monday 0 and Friday 4.
 */
const isWeekday = (date: number) => (dayOfDate(date) + 3) % 7 < 5

it.each<[Region, year: number, closed: string]>([
  [
    'china',
    2026,
    '101 102 216 217 218 219 220 223 406 501 504 505 619 925 1001 1002 1005 1006 1007',
  ],
  ['china', 2027, '101 205 208 209 210 211 212 405 503 504 505 609 915 1001 1004 1005 1006 1007'],
  // The last year that there are holidays for.
  ['china', 2050, '124 125 126 127 128 404 502 503 504 505 623 624 930 1003 1004 1005 1006 1007'],
  ['hongKong', 2026, '101 217 218 219 403 406 407 501 525 619 701 1001 1019 1225'],
  ['hongKong', 2027, '101 208 209 326 329 405 513 609 701 916 1001 1008 1227'],
  ['london', 2026, '101 403 406 504 525 831 1225 1228'],
  ['london', 2027, '101 326 329 503 531 830 1227 1228'],
  ['america', 2026, '101 119 216 403 525 619 703 907 1126 1225'],
  ['america', 2027, '101 118 215 326 531 618 705 906 1125 1224'],
])('%s rests on the weekdays of %i that its exchanges name', (region, year, closed) => {
  // Reckoned holidays may fall on weekends, which the lists leave out.
  const weekdays = calendarOf(region).holidaysOf(year).filter(isWeekday)
  // Dropping the year turns 20260101 into 101. The joined text also fixes the order, oldest first.
  expect(weekdays.map((date) => date % 10_000).join(' ')).toBe(closed)
})
