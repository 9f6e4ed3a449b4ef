import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { createClock } from './market/time/clock'
import { keepMarketTime, marketTimeOf } from './marketTime'
import { openStorage } from './storage'

// A Sunday.
beforeEach(() => void vi.useFakeTimers({ now: new Date(2026, 11, 27, 15) }))
afterEach(() => void vi.useRealTimers())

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
  expect(minutesInto(createClock({ goesOnAt }).now())).toBe(675)
  expect(minutesInto(createClock({ goesOnAt, clock: '14:00' }).now())).toBe(840)
  vi.setSystemTime(new Date(2026, 11, 28, 6))
  expect(marketTimeOf(storage)).toBeUndefined()
})
