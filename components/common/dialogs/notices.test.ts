/*
 * Checks that waits with the same text share one notice, using a counting fake of ElMessage so
 * that nothing is drawn.
 */
import { expect, it, vi } from 'vitest'

const close = vi.fn()
const ElMessage = vi.fn(() => ({ close }))
vi.mock('element-plus', () => ({ ElMessage }))
const { telling } = await import('./notices')

it('says once what several things wait for, until the last has ended', async () => {
  vi.useFakeTimers()
  const ends: (() => void)[] = []
  const wait = () => telling('正在保存…', () => new Promise<void>((end) => ends.push(end)))
  const all = [wait(), wait()]
  await vi.advanceTimersByTimeAsync(1_000)
  expect(ElMessage).toHaveBeenCalledOnce()
  ends[0]!()
  await all[0]
  expect(close).not.toHaveBeenCalled()
  ends[1]!()
  await all[1]
  expect(close).toHaveBeenCalledOnce()

  // The last end deleted the shared entry, so the same text needs a new notice.
  void wait()
  await vi.advanceTimersByTimeAsync(1_000)
  expect(ElMessage).toHaveBeenCalledTimes(2)
})
