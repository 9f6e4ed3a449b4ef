/*
 * Checks how a market's time is noted and taken up again, against a storage of its own in each
 * test. Fake timers let hours and nights pass without waiting, and each test starts from the same
 * Sunday afternoon and moves on from there.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { createClock, dateAt } from './market/time/clock'
import { keepMarketTime, marketTimeOf } from './marketTime'
import { openStorage } from './storage'

// A Sunday.
beforeEach(() => void vi.useFakeTimers({ now: new Date('2026-12-27T15:00+08:00') }))
afterEach(() => void vi.useRealTimers())

/**
 * A market time counts Beijing's wall clock as if it were UTC, so a plain remainder gives the
 * minute of the day: 630 is 10:30.
 */
const minutesInto = (time: number) => Math.floor(time / 60_000) % 1440

it('goes on where the market was on the same day, and begins anew on the next', () => {
  const storage = openStorage()
  const first = createClock({ goesOnAt: marketTimeOf(storage) })
  const stop = keepMarketTime(storage, first)
  expect(minutesInto(first.now())).toBe(630)
  vi.advanceTimersByTime(45 * 60_000)
  stop()
  vi.advanceTimersByTime(3_600_000)
  const goesOnAt = marketTimeOf(storage)
  // The 45 minutes before the stop count, the hour after it does not: 630 + 45 = 675, which is
  // 11:15.
  expect(minutesInto(createClock({ goesOnAt }).now())).toBe(675)
  expect(minutesInto(createClock({ goesOnAt, clock: '14:00' }).now())).toBe(840)
  vi.setSystemTime(new Date('2026-12-28T06:00+08:00'))
  expect(marketTimeOf(storage)).toBeUndefined()
})

it('begins anew in the morning after a night that a market was left on', () => {
  const storage = openStorage()
  const stop = keepMarketTime(storage, createClock({}))
  // This moves the date without firing the interval, so the note comes from stop, under the Sunday
  // on which the keeping began.
  vi.setSystemTime(new Date('2026-12-28T08:50+08:00'))
  stop()
  const monday = createClock({ goesOnAt: marketTimeOf(storage) })
  expect(dateAt(monday.now())).toBe(20261225)
  expect(minutesInto(monday.now())).toBe(630)
})

it('does not go on with the day before once a day has opened, nor with a time that was set ahead', () => {
  vi.setSystemTime(new Date('2026-12-28T12:00+08:00'))
  const real = Date.now() + 8 * 3_600_000
  // One time lies a day back, the other an hour ahead of now; both are passed over for the usual
  // 10:30.
  for (const goesOnAt of [real - 86_400_000, real + 3_600_000])
    expect(minutesInto(createClock({ goesOnAt }).now())).toBe(630)
})

it('outlives a disk that takes nothing', () => {
  const storage = openStorage()
  const stop = keepMarketTime(storage, createClock({}))
  // From here on the connection refuses writes, and the minute below spans two notes, one every 30
  // seconds.
  storage.pragma('query_only = ON')
  vi.spyOn(console, 'error').mockImplementation(() => {})
  expect(() => vi.advanceTimersByTime(60_000)).not.toThrow()
  expect(stop).not.toThrow()
})
