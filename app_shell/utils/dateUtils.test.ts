/*
 * Checks the date helpers against a faked clock, which each test that depends on the time sets for
 * itself.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import {
  getCurrentDate,
  getCurrentTime,
  getDatePreOrAfter,
  getSeasonalCycleTimeRange,
  getZoneTime,
} from './dateUtils'

beforeEach(() => vi.useFakeTimers())
afterEach(() => vi.useRealTimers())

it('tells the current date and time', () => {
  // Months count from 0, so this is February of a leap year, and two days later is March 1.
  vi.setSystemTime(new Date(2024, 1, 28, 9, 5))
  expect([getCurrentDate(), getCurrentDate(2), getCurrentTime()]).toEqual([
    '2024-02-28',
    '2024-03-01',
    '09-05',
  ])
})

it('tells the time in other zones, with their summer time', () => {
  vi.setSystemTime(Date.UTC(2024, 6, 1, 2, 30))
  expect(['Asia/Shanghai', 'America/New_York', 'Europe/London'].map(getZoneTime)).toEqual([
    '07/01 10:30:00',
    '06/30 22:30:00',
    '07/01 03:30:00',
  ])
})

it('moves a date, and leaves it alone for 0 days', () => {
  expect(getDatePreOrAfter('2024-03-01', -1)).toBe('2024-02-29')
  expect(getDatePreOrAfter('2024-12-31', 1)).toBe('2025-01-01')
  expect(getDatePreOrAfter(20240301, 0)).toBe(20240301)
})

// Type 2 in February runs from March 2019 to February 29, 2024; in December the start rolls over
// into January 2020.
it.each([
  [1, new Date(2024, 4, 10), ['20200101', '20241231']],
  [2, new Date(2024, 1, 10), ['20190301', '20240229']],
  [2, new Date(2024, 11, 10), ['20200101', '20241231']],
])('ranges of whole years, type %d', (type, now, range) => {
  vi.setSystemTime(now)
  expect(getSeasonalCycleTimeRange(2020, 2024, type)).toEqual(range)
})
