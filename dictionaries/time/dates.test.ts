/*
 * Checks how dates and times of day, given as numbers, texts or `Date` objects, are turned into
 * text and minutes, and that the present time is Beijing's in any of the tested time zones.
 */
import { afterEach, describe, expect, it, vi } from 'vitest'
import {
  formatDate,
  formatDateTwo,
  formatNumberTime,
  formatTime,
  hourToMinute,
  minuteDiff,
  nowText,
  todayYmd,
} from './dates'

describe('date texts', () => {
  it.each([
    [20240105, 'yyyy-MM-dd', '2024-01-05'],
    [202401050930, 'yyyy-MM-dd hh:mm', '2024-01-05 09:30'],
    [202401050930, 'MM-dd HH:mm', '01-05 09:30'],
    [20240105, 'yyyy/MM/dd', undefined],
  ])('%d by %s', (value, pattern, text) => {
    expect(formatNumberTime(value, pattern)).toBe(text)
  })

  it('fills a pattern', () => {
    const date = new Date(2024, 0, 5, 9, 3, 7)
    expect(formatDate(date, 'yyyy-MM-dd hh:mm:ss')).toBe('2024-01-05 09:03:07')
    // A single letter writes the number without a leading zero, and `yy` keeps the last two digits
    // of the year.
    expect(formatDate(date, 'yy年M月d日')).toBe('24年1月5日')
  })

  it('moves UTC to Chinese time across the end of a year', () => {
    expect(formatDateTwo('2023-12-31T16:30:05.000+0000')).toBe('2024-01-01 00:30:05')
  })
})

describe('now', () => {
  afterEach(() => {
    vi.useRealTimers()
    vi.unstubAllEnvs()
  })

  it.each(['America/New_York', 'Asia/Shanghai', 'Pacific/Kiritimati'])(
    'is that of Beijing in a browser of %s',
    (zone) => {
      // New York is still in the old year at this moment and Kiritimati is hours further into the
      // new one, so reading the browser's own clock would fail.
      vi.stubEnv('TZ', zone)
      vi.setSystemTime('2026-12-31T16:30:05Z')
      expect([todayYmd(), nowText()]).toEqual(['2027-01-01', '2027-01-01 00:30:05'])
    },
  )
})

it('reads times of day', () => {
  expect(formatTime(500000)).toBe('000500000')
  expect(minuteDiff('30', '0')).toBe(30)
  // 5 has one digit, and only three or four are read as a time of day.
  expect(['930', '0930', 1500, 5].map(hourToMinute)).toEqual([570, 570, 900, undefined])
})
