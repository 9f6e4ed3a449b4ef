/*
 * Plays the loading and renewing of market tables against a mocked main process, with fake timers
 * in place of real waiting. The modules under test are imported once and keep their summaries,
 * tables and pending retries from test to test, so the order of the tests matters: later ones
 * build on the markets and dates that earlier ones loaded. Replies queued with the `Once` mocks
 * are used up in the order of the calls.
 */
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import type { MarketProduct } from '@/contract/services/fin'
import { dividePieces } from '@/dictionaries/market/tablePieces'

const summary = (finance_mic: string, market_date = 20261224) => ({
  [finance_mic]: { finance_mic, finance_name: '', market_date, type_grp: {} },
})
/**
 * Each piece gets its own mock, so a test can count how often it was read.
 */
const table = (prod_code: string) =>
  dividePieces({ products: [{ prod_code } as MarketProduct] }).map((piece) =>
    vi.fn(async () => piece),
  )

const cache = {
  getSummaries: async () => ({ ...summary('XSHG'), ...summary('XSHE') }),
  initCacheDetail: vi.fn(),
  updateCache: vi.fn(),
  initMarketSummary: vi.fn(),
}
vi.mock('@/app_shell/zuf', () => ({ zuf: fakeZuf({ api: { pluginFin: { cache } } }) }))
vi.mock('@/app_shell/utils/log', () => ({ log: () => undefined }))
const getReal = vi.hoisted(() => vi.fn())
vi.mock('../requests/real', () => ({ getReal }))

/**
 * Imported only now because the mock of `zuf` reads `cache`, which a static import would reach
 * before it is set.
 */
const { initMarketDetailCache } = await import('./loadTables')
const { findProduct, mergeSummaries } = await import('./marketTables')
const { findNewDays } = await import('./newDays')
const { isTableRefused, updateMarketData } = await import('./renewTables')
const { getTradeSectionGroup } = await import('./tradePeriods')

beforeAll(() => void vi.useFakeTimers())
afterAll(() => void vi.useRealTimers())

test('a start without some table fails, and the next one reads only that', async () => {
  const XSHG = table('600000')
  // An empty list means that the table has not come, which fails the start; `null`, as for XLME
  // below, means that servers have none, which does not.
  cache.initCacheDetail.mockResolvedValueOnce([{ XSHG }, { XSHE: [] }])
  await expect(initMarketDetailCache()).rejects.toThrow('XSHE')
  cache.initCacheDetail.mockResolvedValueOnce([{ XSHG }, { XSHE: table('000001') }])
  await initMarketDetailCache()
  expect(findProduct('000001', 'XSHE')).toBeDefined()
  // The second start is offered XSHG again but finds its table in place, so its piece is not read
  // twice.
  expect(XSHG[0]).toHaveBeenCalledOnce()
})

test('a market of which servers have no table is asked for without a word, and slows down no other', async () => {
  const [XSHG, XSHE] = [table('600000'), table('000001')]
  cache.initCacheDetail.mockResolvedValueOnce([{ XSHG }, { XSHE }, { XLME: null }])
  const answer = { marketDetail: {}, marketSummary: {} }
  // Every market asked for is reported as failed again, which keeps the retries going for as long
  // as the test needs them.
  cache.updateCache.mockImplementation(async (failed: string[]) => ({ ...answer, failed }))
  await initMarketDetailCache()
  await vi.advanceTimersByTimeAsync(3_600_000)
  expect(cache.updateCache).toHaveBeenCalledWith(['XLME'])

  cache.updateCache.mockClear()
  void updateMarketData('XSHG')
  await vi.advanceTimersByTimeAsync(1_000 + 2_000)
  // XSHG is first asked for alone, without XLME; only the retry joins the two.
  expect(cache.updateCache.mock.calls.flat()).toEqual([['XSHG'], ['XLME', 'XSHG']])

  // An answer without failures ends the retries, and clearing the calls lets the next test count
  // from zero.
  cache.updateCache.mockReset().mockResolvedValueOnce({ ...answer, failed: [] })
  await vi.advanceTimersByTimeAsync(5_000)
  cache.updateCache.mockClear()
})

test('a new day begins soon while the table server is silent, and gets its tables later', async () => {
  const silence = { marketDetail: {}, marketSummary: {}, failed: ['XSHG'] }
  // The first answer takes 33 seconds and brings nothing; the second brings the table. After 6
  // seconds the first is still pending, yet `begun` must have been called.
  cache.updateCache
    .mockReturnValueOnce(new Promise((resolve) => setTimeout(resolve, 33_000, silence)))
    .mockResolvedValueOnce({ ...silence, marketDetail: { XSHG: table('600001') }, failed: [] })
  const begun = vi.fn()
  void updateMarketData('XSHG', begun)
  await vi.advanceTimersByTimeAsync(6_000)
  expect(begun).toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(600_000)
  expect(findProduct('600001', 'XSHG')).toBeDefined()
  expect(cache.updateCache).toHaveBeenCalledTimes(2)
})

test('a table that neither came nor failed is kept from the user', async () => {
  // XSES has a summary and no pieces, and is not among the failed: it is refused. XTKS failed, so
  // it may still come.
  const answer = { marketDetail: { XSES: [] }, marketSummary: summary('XSES'), failed: ['XTKS'] }
  cache.updateCache.mockResolvedValueOnce(answer)
  void updateMarketData(['XSES', 'XTKS'])
  await vi.advanceTimersByTimeAsync(1_500)
  expect(['XSES', 'XTKS'].filter(isTableRefused)).toEqual(['XSES'])
})

test('markets are found whose day has moved on, or is not known', async () => {
  // XSHG answers without a summary and is silent. XSHE is a day past the 20261224 known from the
  // start. Any other market gets its old date again, and so appears in neither list.
  const answers: Record<string, object> = { XSHG: {}, XSHE: summary('XSHE', 20261225) }
  cache.initMarketSummary.mockImplementation(
    async ([market]: [string]) => answers[market] ?? summary(market),
  )
  expect(await findNewDays()).toEqual({ begun: ['XSHE'], silent: ['XSHG'] })
  expect(await findNewDays(['XSHG'])).toEqual({ begun: [], silent: ['XSHG'] })
})

test('what no table lists has the trading hours of each day', async () => {
  const closeOf = async () => (await getTradeSectionGroup('GGTSH', 'XHKG-SOTU')).at(-1)?.close_time
  for (const trade_section_grp of ['930,1200', '930,1200,1300,1600'])
    getReal.mockResolvedValueOnce({ 'GGTSH.XHKG-SOTU': { trade_section_grp } })
  // The calls run one after the other. The second still gives 1200, so the queued answer with 1600
  // is left for the call after the update.
  expect([await closeOf(), await closeOf()]).toEqual([1200, 1200])
  cache.updateCache.mockResolvedValueOnce(undefined)
  void updateMarketData('XHKG-M')
  expect(await closeOf()).toBe(1600)
})

test('the trading hours that a record of an earlier day tells hold until the next one', async () => {
  const closeOf = async () => (await getTradeSectionGroup('HGT', 'XHKG-NOTU')).at(-1)?.close_time
  // The market's day is now 20261228. The record of 20261224 is used once and asked for again;
  // that of 20261228 is kept, as the third call has no reply queued.
  mergeSummaries(summary('ML2HK', 20261228))
  for (const [market_date, trade_section_grp] of [
    [20261224, '930,1200'],
    [20261228, '930,1130,1300,1500'],
  ])
    getReal.mockResolvedValueOnce({ 'HGT.XHKG-NOTU': { market_date, trade_section_grp } })
  expect([await closeOf(), await closeOf(), await closeOf()]).toEqual([1200, 1500, 1500])
})
