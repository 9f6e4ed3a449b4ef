// @vitest-environment happy-dom
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, it, onTestFinished, vi } from 'vitest'
import { effectScope, ref } from 'vue'
import { useCommonStore } from '@/app_shell/store/common'
import { useBaseData } from './useBaseData'
import { useUnmatchedOrders } from './useUnmatchedOrders'

/**
 * Vitest lifts vi.mock above the imports, so the functions its factories use have to be created in
 * vi.hoisted to exist by then.
 */
const { getBondUnmatch, indicatorRows } = vi.hoisted(() => ({
  getBondUnmatch: vi.fn(),
  indicatorRows: vi.fn(),
}))
vi.mock('@/app_shell/zuf', () => ({
  zuf: fakeZuf({ api: { fin: { cache: { getBondUnmatch } }, logger: { log: vi.fn() } } }),
}))
vi.mock('@/market_data/requests/dataBrowser', () => ({ indicatorRows }))
vi.mock('@/components/common/viewActivity', () => ({ useViewActivity: () => ({ isActive: true }) }))

// At 8:30 the next hour of news is 9, which the count of requests in the last test builds on.
beforeEach(() => {
  setActivePinia(createPinia())
  vi.useFakeTimers({ now: new Date('2026-12-25T08:30') })
})
afterEach(() => void vi.useRealTimers())

/**
 * The async variant also lets promises settle between timers, so even pass(0) brings an answer
 * just given into the refs.
 */
const pass = (seconds: number) => vi.advanceTimersByTimeAsync(seconds * 1000)

/**
 * Outside a component the composables need a scope of their own; stopping it ends their effects
 * with the test.
 */
function inScope<T>(use: () => T) {
  const scope = effectScope()
  onTestFinished(() => scope.stop())
  return scope.run(use)!
}

it('takes every answer that is newer than the orders shown, and none of another bond', async () => {
  // Requests are kept in the order they were sent, so the test can answer them out of turn.
  const polls: { answer(price: number): void; fail(): void }[] = []
  getBondUnmatch.mockImplementation(
    ({ prod_code }) =>
      new Promise((resolve, reject) =>
        polls.push({
          answer: (price) =>
            resolve({ data: { order: { fields: ['hq_px'], [prod_code]: [null, [price]] } } }),
          fail: () => reject(new Error('down')),
        }),
      ),
  )
  const key = ref('149001.XSHE')
  const { orders, state } = inScope(() => useUnmatchedOrders(() => key.value))
  async function after(step: () => void) {
    step()
    await pass(0)
    return [state.value, orders.value[0]?.hq_px]
  }

  // One request at once and one every three seconds make five by now, polls[0] to polls[4].
  await pass(12)
  expect(await after(() => polls[1]!.answer(101))).toEqual(['ready', 101])
  // The first request is answered after the second, so its 100 is older than the 101 shown and is
  // dropped.
  expect(await after(() => polls[0]!.answer(100))).toEqual(['ready', 101])
  // A failed poll leaves the orders shown in place.
  expect(await after(() => polls[2]!.fail())).toEqual(['ready', 101])
  expect(await after(() => (key.value = '149002.XSHE'))).toEqual(['loading', undefined])
  // polls[4] was sent for the former bond; polls[5] is the first for the new one.
  expect(await after(() => polls[4]!.answer(104))).toEqual(['loading', undefined])
  // Here nothing is shown yet, so the failure does reach the state.
  expect(await after(() => polls[5]!.fail())).toEqual(['failed', undefined])
  // Polling goes on after a failure, which gives polls[6].
  await pass(3)
  expect(await after(() => polls[6]!.answer(99))).toEqual(['ready', 99])
})

it('asks for the terms again a minute after a failure, and then at the hours of news', async () => {
  indicatorRows.mockRejectedValueOnce(new Error('down')).mockResolvedValue([{ 33031: '甲' }])
  const bond = { prod_code: 'CN240011.Q', finance_mic: 'BONDCFES', hq_type_code: 'FBCR' }
  const { state } = inScope(() => useBaseData(() => bond))
  // One second before the retry the failure still stands; two more seconds carry the clock past
  // the minute.
  await pass(59)
  expect(state.value).toBe('failed')
  await pass(2)
  expect(state.value).toBe('ready')
  // The code is asked for in another form: CN240011.Q goes out as 240011.IB.
  expect(indicatorRows).toHaveBeenLastCalledWith(['240011.IB'], expect.anything())

  // From 8:31 to 12:31. The failed request, its retry and two hours of news make four.
  await pass(4 * 3600)
  // At nine and at twelve.
  expect(indicatorRows).toHaveBeenCalledTimes(4)

  // Timers stand still while the computer sleeps, and the network is gone when it wakes.
  vi.setSystemTime(new Date('2026-12-26T11:50'))
  useCommonStore().changeNetworkStatus('SUSPEND')
  await pass(5)
  useCommonStore().changeNetworkStatus('ONLINE')
  await pass(5)
  // The hour that was due passed during the sleep, so the return of the network brings a request
  // at once, without waiting for noon.
  expect(indicatorRows).toHaveBeenCalledTimes(5)
  // Ten minutes from about 11:50 reach past noon, so the hours are kept again on the new day.
  await pass(600)
  expect(indicatorRows).toHaveBeenCalledTimes(6)
})
