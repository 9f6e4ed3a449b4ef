// @vitest-environment happy-dom
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, it, onTestFinished, vi } from 'vitest'
import { effectScope, ref, type EffectScope } from 'vue'

/**
 * Shared by both kinds of box, so a count of closings covers the question and the slow notice
 * together.
 */
const close = vi.fn()
const showConfirmBox = vi.fn((_: { message: string; onOk: () => void }) => ({ close }))
const pause = (time: number) => new Promise((resolve) => setTimeout(resolve, time))
/**
 * Unless a test overrides it, each start reports one missing part after 1 ms.
 */
const startMarketData = vi.fn(async (onMissing: (names: string[]) => void) => {
  await pause(1)
  onMissing(['自选股'])
})
const showMessageBox = vi.fn(() => ({ close }))
vi.mock('@/components/common/dialogs/boxes', () => ({ showConfirmBox, showMessageBox }))
/**
 * A ref, because useStart watches missingParts() and must notice the change.
 */
const missing = ref<string[]>([])
vi.mock('@/market_data/startup', () => ({ startMarketData, missingParts: () => missing.value }))
/**
 * Imported only here: the mock factories read the constants above when this module loads.
 */
const { useStart } = await import('./useStart')

const settled = () => pause(10)
let scope: EffectScope

beforeEach(() => {
  vi.clearAllMocks()
  setActivePinia(createPinia())
  scope = effectScope()
  scope.run(useStart)
})
afterEach(() => scope.stop())

it('says what is missing, and tries again when the user wants it', async () => {
  await settled()
  expect(showConfirmBox.mock.lastCall![0].message).toContain('自选股未能加载')
  // The second run resolves without naming a missing part, hence two starts but one question.
  startMarketData.mockResolvedValueOnce()
  showConfirmBox.mock.lastCall![0].onOk()
  await settled()
  expect([startMarketData, showConfirmBox].map(({ mock }) => mock.calls.length)).toEqual([2, 1])
})

it('asks no longer once all has come by itself', async () => {
  // The watcher reacts to changes only, so the list has to fill before its emptying can close the
  // question.
  missing.value = ['自选股']
  await settled()
  expect(close).not.toHaveBeenCalled()
  missing.value = []
  await settled()
  expect(close).toHaveBeenCalledOnce()
})

it('leaves nothing over the page that comes next', async () => {
  await settled()
  scope.stop()
  expect(close).toHaveBeenCalledOnce()
})

it('is silent when its page was left before it ended', async () => {
  // The scope ends before the 1 ms are over, so offerRetry finds isLeft set.
  scope.stop()
  await settled()
  expect(showConfirmBox).not.toHaveBeenCalled()
})

it('calls the servers slow only until they have answered', async () => {
  // The scope from beforeEach began on real timers and must not add to the counts.
  scope.stop()
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  // Loading takes 25 s against a patience of 20 s: at 24 s the notice stands, at 26 s it has been
  // closed.
  startMarketData.mockImplementationOnce(() => pause(25_000) as Promise<void>)
  scope = effectScope()
  scope.run(useStart)
  await vi.advanceTimersByTimeAsync(24_000)
  expect([showMessageBox, close].map(({ mock }) => mock.calls.length)).toEqual([1, 0])
  await vi.advanceTimersByTimeAsync(2_000)
  expect(close).toHaveBeenCalledOnce()
})
