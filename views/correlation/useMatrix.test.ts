/*
 * Runs a matrix of two rows in fake time, one whose bars fail and one whose bars are refused. The
 * test changes `answers` on the way, which decides what the mocked fetch does at its next call.
 */
import { expect, it, onTestFinished, vi } from 'vitest'
import { effectScope, reactive } from 'vue'
import { Refused } from '@/market_data/requests/refused'
import { useMatrix } from './useMatrix'

const common = reactive({ networkStatus: 'ONLINE' })
vi.mock('@/app_shell/store/common', () => ({ useCommonStore: () => common }))
vi.mock('@/components/common/viewActivity', () => ({
  useViewActivity: () => ({ isActive: true }),
}))
/**
 * vi.mock is moved above the imports, so a function that its factory hands out directly must be
 * hoisted as well.
 */
const getKLineDataByDateRange = vi.hoisted(() => vi.fn())
vi.mock('@/market_data/history/fetches', () => ({ getKLineDataByDateRange }))

it('asks for what failed again by itself, but not for what is refused', async () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  // Frames become fake timers, so that advancing the time also paints. This has to follow
  // useFakeTimers, or the real setTimeout would be taken.
  vi.stubGlobal('requestAnimationFrame', setTimeout)
  vi.stubGlobal('cancelAnimationFrame', clearTimeout)
  // Ten bars are just enough for a coefficient, and equal closes on both sides make it 1.
  const rows = Array.from({ length: 10 }, (_, day) => [day, 0, 0, 0, 0, day])
  const answers: Record<string, unknown> = { lost: new Error('down'), closed: new Refused() }
  getKLineDataByDateRange.mockImplementation(async ({ symbol }: { symbol: string }) => {
    if (answers[symbol] instanceof Error) throw answers[symbol]
    return rows
  })
  const subject = { rows: ['lost', 'closed'], columns: ['a'], period: 6, startDate: 1, endDate: 2 }
  // The watchers and the clean-up of useMatrix belong to this scope and end with it.
  const scope = effectScope()
  onTestFinished(() => scope.stop())
  const { cells, hasFailed } = scope.run(() => useMatrix(() => subject))!
  const told = () => cells.value.map(([cell]) => cell!.tip || cell!.value)

  await vi.advanceTimersByTimeAsync(1000)
  expect([hasFailed.value, ...told()]).toEqual([true, '行情未能加载', '无权限访问此行情'])
  delete answers.lost
  await vi.advanceTimersByTimeAsync(65_000)
  expect([hasFailed.value, ...told()]).toEqual([false, '1.00', '无权限访问此行情'])
  const calls = getKLineDataByDateRange.mock.calls.length
  // Only the refusal is left, which does not count as failed, so the number of calls stays the
  // same.
  await vi.advanceTimersByTimeAsync(130_000)
  expect(getKLineDataByDateRange).toHaveBeenCalledTimes(calls)
})
