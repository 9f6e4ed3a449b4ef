/*
 * Drives the count of unsaved changes by hand and watches what the service makes of it: a
 * cancelled beforeunload in a browser, and a message once saving takes too long. A bare
 * EventTarget serves as window, and each test stops its scope, so that no listener or watcher
 * reaches into the next.
 */
import { expect, it, onTestFinished, vi } from 'vitest'
import { effectScope, nextTick } from 'vue'
import { unsavedChanges } from '@/app_shell/records/recordsOf'
import { useSavingNotice } from './useSavingNotice'

const page = new EventTarget()
vi.stubGlobal('window', page)
vi.mock('@/app_shell/flags', async (flags) => ({ ...(await flags()), isWeb: true }))
const { ElMessage } = vi.hoisted(() => ({ ElMessage: vi.fn() }))
vi.mock('element-plus', () => ({ ElMessage }))
vi.mock('@/app_shell/zuf', () => ({ zuf: fakeZuf({}) }))

it('has a browser ask whoever closes the tab before a change is saved', () => {
  const scope = effectScope()
  onTestFinished(() => scope.stop())
  scope.run(useSavingNotice)
  const isAsked = [0, 1, 0].map((count) => {
    unsavedChanges.value = count
    // dispatchEvent returns false once a listener has called preventDefault, so the negation means
    // that the browser would ask.
    return !page.dispatchEvent(new Event('beforeunload', { cancelable: true }))
  })
  expect(isAsked).toEqual([false, true, false])
})

it('speaks of a change that hangs, not of each one on a line of 300 ms', async () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const close = vi.fn()
  ElMessage.mockReturnValue({ close })
  const scope = effectScope()
  onTestFinished(() => scope.stop())
  scope.run(useSavingNotice)
  async function save(time: number) {
    unsavedChanges.value++
    await vi.advanceTimersByTimeAsync(time)
    const told = ElMessage.mock.calls.length
    unsavedChanges.value--
    await nextTick()
    await vi.advanceTimersByTimeAsync(0)
    return told
  }
  for (let change = 0; change < 3; change++) expect(await save(700)).toBe(0)
  // Each 700 ms ended below the limit of 1,000 ms and was not added to the next; 2,000 ms exceeds
  // it.
  expect(await save(2_000)).toBe(1)
  expect(close).toHaveBeenCalledOnce()
})
