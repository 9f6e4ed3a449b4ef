import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { watchWake } from './wake'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

it('tells once of each sleep, and of no busy moment', () => {
  const onWake = vi.fn()
  watchWake(onWake)
  const passes = (sleep: number) => {
    vi.advanceTimersByTime(60_000)
    vi.setSystemTime(Date.now() + sleep)
    vi.advanceTimersByTime(60_000)
    return onWake.mock.calls.length
  }
  expect([5_000, 60_000, 0, 12 * 3_600_000].map(passes)).toEqual([0, 1, 1, 2])
})
