/*
 * Checks month and year steps that land in a month too short for the day.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { addMonthsKeepDay, todayYmd, yearsAgoYmd } from './dates'

afterEach(() => vi.useRealTimers())

it.each([
  ['2024-01-31', 1, '2024-02-29'],
  ['2023-03-31', -1, '2023-02-28'],
  ['2023-12-31', 2, '2024-02-29'],
  ['2024-05-15', -17, '2022-12-15'],
])('%s and %i months is %s, at the same time of day', (from, months, to) => {
  const date = new Date(`${from}T09:30`)
  expect(addMonthsKeepDay(date, months)).toEqual(new Date(`${to}T09:30`))
  // The date passed in must stay as it was, since the move is made on a copy.
  expect(date).toEqual(new Date(`${from}T09:30`))
})

it('counts years back from a leap day', () => {
  // This mocks the clock until the hook above restores it.
  vi.setSystemTime(new Date(2024, 1, 29))
  const dates = [todayYmd(), yearsAgoYmd(1), yearsAgoYmd(20)]
  expect(dates).toEqual(['2024-02-29', '2023-03-01', '2004-02-29'])
})
