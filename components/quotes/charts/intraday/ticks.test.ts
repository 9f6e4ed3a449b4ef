/*
 * Tests how a day's trades are loaded and turned into chart points. The paging tests queue answers
 * on one shared request mock and look at the positions asked for; the average tests hand tables
 * straight to readTicks, so no request is involved.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { samples } from '../samples'

const getTickData = vi.fn()
vi.mock('@/market_data/history/fetches', () => ({ getTickData, getInterbankRepoTickData: vi.fn() }))
vi.mock('@/app_shell/utils/log', () => ({ log: vi.fn() }))
/**
 * Imported here because the mock's factory reads getTickData, which a static import would reach
 * before it is initialised.
 */
const { loadTicks, readTicks } = await import('./ticks')

const fields = ['business_time', 'hq_px', 'business_amount', 'business_balance']
/**
 * Must equal the loader's page size: exactly this many rows make it ask for another page.
 */
const PAGE = 9_000
/** An answer with so many ticks, each 10 traded at 10. */
const page = (count: number, start = 0) => ({
  tickData: {
    data: {
      tick: {
        fields,
        key: Array.from({ length: count }, (_, i) => [20261225093000 + start + i, 10, 10, 100]),
      },
    },
  },
})

// Without void the hook would return the mock, a function, which Vitest would call as a cleanup.
beforeEach(() => void getTickData.mockReset())
const ask = () => loadTicks({ key: 'key', security: samples.share })
const load = async () => {
  const { table } = await ask()
  return readTicks(table, 'key', { security: samples.share, YClose: 9, multiplier: 1, unit: 1 })
}
const starts = () => getTickData.mock.calls.map(([{ start_pos }]) => start_pos)

test('pages are asked for from the newest one back, and stand oldest first', async () => {
  getTickData.mockResolvedValueOnce(page(PAGE, 50)).mockResolvedValueOnce(page(50))
  const ticks = await load()
  expect(starts()).toEqual([0, PAGE])
  // The 50 older ticks come first, so index 50 is the first of the newer page, at 093000 + 50.
  expect([ticks.length, ticks[0]!.time, ticks[50]!.time]).toEqual([9050, '093000', '093050'])
  expect(ticks.at(-1)).toMatchObject({ vol: 10, allVol: 90_500, allAmount: 905_000, avprice: 10 })
})

test('a page that fails is asked for again; then the newer ones stay', async () => {
  const lost = new Error('no answer')
  getTickData
    .mockResolvedValueOnce(page(PAGE, 50))
    .mockRejectedValueOnce(lost)
    .mockResolvedValueOnce(page(50))
  expect(await load()).toHaveLength(9050)
  // Every request after the first fails, so the older page is lost twice and the flag is set.
  getTickData.mockReset().mockResolvedValueOnce(page(PAGE)).mockRejectedValue(lost)
  const { table, isPartial } = await ask()
  expect([table.key!.length, isPartial]).toEqual([PAGE, true])
  // The newest page has no second try: its failure rejects the whole load.
  getTickData.mockReset().mockRejectedValue(lost)
  await expect(load()).rejects.toThrow('no answer')
})

test('an answer that lacks the security has no ticks', async () => {
  getTickData.mockResolvedValueOnce({ tickData: { data: { tick: { fields } } } })
  expect(await load()).toEqual([])
})

// Copper divides its turnover by the multiplier: 500 / 5 / 10 = 10. From sugarCall to bondForward
// the turnover is ignored and price times volume is summed: 10 * 10 / 10.
test.each<[keyof typeof samples, turnover: number, average: number | undefined]>([
  ['share', 100, 10],
  ['copper', 500, 10],
  ['sugarCall', 1_000_000, 10],
  ['ratio', 17, 10],
  ['exchangeRepo', 10_000, 10],
  ['interbankBond', 1, 10],
  ['bondForward', 1, 10],
  ['index', 100, undefined],
])('10 of %s, traded at 10 for %d, have the average %s', (name, turnover, average) => {
  const table = { fields, key: [[20261225093000, 10, 10, turnover]] }
  const context = { security: samples[name], YClose: 9, multiplier: 5, unit: 1 }
  expect(readTicks(table, 'key', context)[0]!.avprice).toBe(average)
})

test('an index of bonds has no average, which its members’ turnover would put near 0', () => {
  // The unit makes the volume 10 * 100 = 1000, so dividing the turnover of 100 by it would give
  // 0.1.
  const context = { security: samples.bondIndex, YClose: 9, multiplier: 1, unit: 100 }
  const [tick] = readTicks(page(1).tickData.data.tick, 'key', context)
  expect(tick).toMatchObject({ vol: 1000, avprice: undefined })
})

// The futures index has its volume and turnover zeroed by a unit of 0; the share would otherwise
// divide 0 by 0.
test.each([
  ['futuresIndex', 10],
  ['share', 0],
] as const)('a tick of a %s with the volume %d counts nothing, and has no average', (name, vol) => {
  const table = { fields, key: [[20261225093000, 10, vol, 10 * vol]] }
  const [tick] = readTicks(table, 'key', {
    security: samples[name],
    YClose: 9,
    multiplier: 1,
    unit: 1,
  })
  expect(tick).toMatchObject({ allVol: 0, allAmount: 0, avprice: undefined })
})
