/*
 * Checks that ranges and days reckoned from today move on when midnight passes while they are in
 * use, with fake timers driving both the clock and the interval that looks at it.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { effectScope } from 'vue'
import { useChosenDay, useTimeRange } from './useTimeRange'

afterEach(() => vi.useRealTimers())

it.each([
  [{ timeRangeValue: 0 }, { startDate: 20260311, endDate: 20260611, hasToday: true }],
  [
    { timeRangeValue: 5, startDate: 20260101, endDate: 20260610 },
    { startDate: 20260101, endDate: 20260610, hasToday: false },
  ],
])('after midnight the choice %o is %o', (choice, expected) => {
  vi.useFakeTimers({ now: new Date(2026, 5, 10, 23, 58) })
  const range = effectScope().run(() => useTimeRange(() => choice))!
  expect(range.value).toMatchObject({ endDate: 20260610, hasToday: true })
  // The looks fall at 23:59, 00:00 and 00:01, so the new day is noticed.
  vi.advanceTimersByTime(3 * 60_000)
  expect(range.value).toMatchObject(expected)
})

it('a day stays the present one until another is chosen', () => {
  vi.useFakeTimers({ now: new Date(2026, 11, 31, 23, 58) })
  const [followed, chosen] = effectScope().run(() => [useChosenDay(), useChosenDay()])!
  // Setting the present day clears the choice, so this one follows; the other date is stored and
  // stays.
  followed!.value = '2026-12-31'
  chosen!.value = '2026-12-30'
  vi.advanceTimersByTime(3 * 60_000)
  expect([followed!.value, chosen!.value]).toEqual(['2027-01-01', '2026-12-30'])
})
