/*
 * Runs the five-minute refresh on a fake clock with a reactive store, and counts the reloads while
 * the range's end and the network status change.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { effectScope, reactive } from 'vue'
import { useRangeRefresh } from './useRangeRefresh'

const common = reactive({ networkStatus: 'ONLINE' })
vi.mock('@/app_shell/store/common', () => ({ useCommonStore: () => common }))
afterEach(() => vi.useRealTimers())

it('refreshes only a range that holds today, and makes up once for the turns off line', async () => {
  vi.useFakeTimers({ now: new Date(2026, 5, 10, 10) })
  const range = reactive({ period: 6, startDate: 20260101, endDate: 20260609 })
  const reload = vi.fn()
  effectScope().run(() => useRangeRefresh(() => range, reload))
  async function callsAfter(minutes: number) {
    await vi.advanceTimersByTimeAsync(minutes * 60_000)
    return reload.mock.calls.length
  }

  expect(await callsAfter(6)).toBe(0)
  // A changed subject restarts the five minutes, so this turn falls at minute 11.
  range.endDate = 20260610
  expect(await callsAfter(6)).toBe(1)
  common.networkStatus = 'OFFLINE'
  expect(await callsAfter(10)).toBe(1)
  common.networkStatus = 'ONLINE'
  // The turns at minutes 16 and 21 only set the same flag, so being back on line loads once; the
  // turn at 26 brings the third call.
  expect(await callsAfter(1)).toBe(2)
  expect(await callsAfter(5)).toBe(3)
})
