/*
 * Checks with fake timers that loads do not overlap, that requests made during one share a single
 * follow-up, and that a failed load is repeated unasked.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { keptLoaded } from './keptLoaded'

vi.mock('../utils/log', () => ({ log: vi.fn() }))
afterEach(() => vi.useRealTimers())

it('lets all who ask during a load share one more', async () => {
  vi.useFakeTimers()
  const load = vi.fn(() => new Promise((resolve) => setTimeout(resolve, 100)))
  const { reload } = keptLoaded('Lists', load)
  void reload()
  await vi.advanceTimersByTimeAsync(50)
  void reload()
  void reload()
  await vi.advanceTimersByTimeAsync(40)
  // After 90 ms the first load, which takes 100, is still running, so the later requests have
  // started nothing yet.
  expect(load).toHaveBeenCalledTimes(1)
  await vi.runAllTimersAsync()
  expect(load).toHaveBeenCalledTimes(2)
})

it('tries again by itself until it succeeds', async () => {
  vi.useFakeTimers()
  const load = vi.fn().mockRejectedValueOnce(new Error('down')).mockResolvedValue([])
  const { reload, state } = keptLoaded('Lists', load)
  await reload()
  expect(state.value).toBe('failed')
  await vi.runAllTimersAsync()
  expect([state.value, load.mock.calls.length]).toEqual(['ready', 2])
})
