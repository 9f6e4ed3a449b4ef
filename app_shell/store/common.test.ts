/*
 * Drives the store's choice of a security on fake timers, with the type lookup and both ways of
 * publishing mocked. Each test makes choices, moves the clock past the 200 ms of settling, and
 * then looks at the security followed or the topics published.
 */
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import type { StockCodeKey } from '@/contract/security'

const published: string[] = []
const getHqTypeCode = vi.fn(async () => 'ESA.M')
vi.mock('../zuf', () => ({
  zuf: fakeZuf({
    api: {
      fin: { cache: { getHqTypeCode } },
      platform: { publish: async (topic: string) => void published.push(topic) },
    },
    channel: { publish: (topic: string) => void published.push(topic) },
  }),
}))

/**
 * Loaded only here, because the mock's factory reads `getHqTypeCode`, which a static import would
 * reach before it is set.
 */
const { nextSecurity } = await import('../jumps/nextSecurity')
const { useCommonStore } = await import('./common')

/**
 * The empty type makes a choice go through the lookup.
 */
const security = (prod_code: string): StockCodeKey => ({
  prod_code,
  finance_mic: 'XSHG',
  hq_type_code: '',
  prod_name: prod_code,
})

beforeEach(() => {
  setActivePinia(createPinia())
  vi.useFakeTimers()
  published.length = 0
})
afterEach(() => vi.useRealTimers())

it('follows only the last of several quick choices, and completes its type', async () => {
  const store = useCommonStore()
  const choices = ['600001', '600002', '600003'].map((code) =>
    store.updateStockCodeKey(security(code)),
  )
  await vi.advanceTimersByTimeAsync(200)
  await Promise.all(choices)
  expect(nextSecurity.isComing()).toBe(false)
  expect(store.stockCodeKey).toMatchObject({ prod_code: '600003', hq_type_code: 'ESA.M' })
  expect(published).toEqual(['vyr/main/tab/create', 'quote/relatedPlate'])
})

it('follows a choice at once when its user goes on with it', async () => {
  const store = useCommonStore()
  const choice = store.updateStockCodeKey({ ...security('600001'), hq_type_code: 'ESA.M' })
  // With its type given, the choice awaits nothing before the commit, so the store has changed
  // without the clock moving.
  void nextSecurity.arrived()
  expect(store.stockCodeKey.prod_code).toBe('600001')
  await choice
  expect(await nextSecurity.arrived()).toBe(true)
  await vi.advanceTimersByTimeAsync(200)
  expect(published).toEqual(['vyr/main/tab/create', 'quote/relatedPlate'])
})

it('does not go back to a choice whose type comes late', async () => {
  // The answer is due at 1500 ms from here. The first choice asks at 200, the second comes at 300,
  // so the late type finds its choice outdated and commits nothing.
  getHqTypeCode.mockReturnValueOnce(new Promise((resolve) => setTimeout(resolve, 1_500, 'O.ETF')))
  const store = useCommonStore()
  void store.updateStockCodeKey(security('10006001'))
  await vi.advanceTimersByTimeAsync(300)
  void store.updateStockCodeKey(security('600519'))
  await vi.advanceTimersByTimeAsync(2_000)
  expect(store.stockCodeKey.prod_code).toBe('600519')
})

it('keeps the security when its type cannot be found, and lets nobody wait', async () => {
  const failures: unknown[] = []
  const keep = (reason: unknown) => void failures.push(reason)
  // The failed lookup surfaces as an unhandled rejection while `choice` still resolves; the
  // listener collects it to be counted.
  process.on('unhandledRejection', keep)
  getHqTypeCode.mockRejectedValueOnce(new Error('no quotes'))
  const store = useCommonStore()
  const before = store.stockCodeKey
  const choice = store.updateStockCodeKey(security('600001'))
  await vi.advanceTimersByTimeAsync(200)
  await choice
  vi.useRealTimers()
  await vi.waitFor(() => expect(failures).toHaveLength(1))
  process.off('unhandledRejection', keep)
  expect(store.stockCodeKey).toEqual(before)
})
