// @vitest-environment happy-dom
import { flushPromises, mount } from '@vue/test-utils'
import { createPinia } from 'pinia'
import { expect, it, vi } from 'vitest'
import CommonDate from './CommonDate.vue'

/**
 * Hoisted because the mock factory uses them. asked keeps the resolver of each request in order,
 * so that a test can answer late or out of turn.
 */
const { asked, resets } = vi.hoisted(() => ({
  asked: [] as ((init_date: number | Promise<number>) => void)[],
  resets: new Set<(markets: string[]) => void>(),
}))
vi.mock('@/app_shell/zuf', () => {
  const getSummary = async ({ en_finance_mic: finance_mic }: { en_finance_mic: string }) => {
    const init_date = await new Promise((resolve) => asked.push(resolve))
    // The first type is a decoy: of "X.A.B" the market is X and the type A.B, so a match on "A"
    // would show 1999.
    const type_grp = [
      { hq_type_code: 'A', init_date: 19990101 },
      { hq_type_code: 'A.B', init_date },
    ]
    return { data: { finance_mic_grp: [{ finance_mic, type_grp }] } }
  }
  const channel = {
    subscribe: (_: string, listener: () => void) => resets.add(listener).size,
    // Drops all listeners, whichever one is given.
    unSubscribe: () => resets.clear(),
  }
  return {
    zuf: fakeZuf({ channel, api: { logger: { log: () => {} }, fin: { market: { getSummary } } } }),
  }
})

it("shows the date of its own type, never a late one, and reads it again with its market's new day", async () => {
  const label = mount(CommonDate, { global: { plugins: [createPinia()] } })
  const answer = async (request: number, date: number) => {
    asked[request]!(date)
    await flushPromises()
    return label.text()
  }
  expect([label.text(), asked.length]).toEqual(['交易日期:--', 0])

  await label.setProps({ currMarketCode: 'X.A.B' })
  await label.setProps({ currMarketCode: 'Y.A.B' })
  expect(await answer(1, 20260105)).toBe('交易日期:2026-01-05')
  // The request for X is answered after the one for Y and must not overwrite its date.
  expect(await answer(0, 20250101)).toBe('交易日期:2026-01-05')

  // Only the second message names market Y, so the two together cause one further request, the
  // third.
  for (const markets of [['X'], ['Z', 'Y']]) resets.forEach((listener) => listener(markets))
  expect(asked).toHaveLength(3)
  expect(await answer(2, 20260106)).toBe('交易日期:2026-01-06')
  label.unmount()
  expect(resets.size).toBe(0)
})

it('asks again by itself after a failure', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout'] })
  // The array outlives the first test, and the indexes below count from zero.
  asked.length = 0
  const label = mount(CommonDate, {
    props: { currMarketCode: 'X.A.B' },
    global: { plugins: [createPinia()] },
  })
  // Resolving with a rejected promise makes getSummary itself fail.
  asked[0]!(Promise.reject(new Error('no answer')))
  await flushPromises()
  // Fires the timer of the retry, which puts the second request into asked.
  await vi.runOnlyPendingTimersAsync()
  asked[1]!(20260105)
  await flushPromises()
  expect(label.text()).toBe('交易日期:2026-01-05')
  label.unmount()
  vi.useRealTimers()
})
