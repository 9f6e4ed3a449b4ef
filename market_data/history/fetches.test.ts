/*
 * Runs the history requests against faked quote functions and real market tables. The fakes are
 * made before the dynamic import, because the mock factory reads them as soon as fetches is
 * loaded. Nothing here resets them between tests: a Once answer is used up first, then the last
 * standing implementation answers again.
 */
import { expect, test, vi } from 'vitest'
import type { FieldValue } from '@/contract/security'

const getKline = vi.fn()
const getTick = vi.fn()
const getRealTrend = vi.fn()
vi.mock('../requests/quote', () => ({
  quote: { getKline, getTick, getRealTrend },
  queryInBody: vi.fn(),
}))
vi.mock('@/app_shell/zuf', () => ({ zuf: fakeZuf({ api: { logger: { log: () => undefined } } }) }))

const { getInterbankRepoTickData, getKLineData, getKLineDataByDateRange, getTrendData } =
  await import('./fetches')
const { mergeDetails, mergeSummaries } = await import('../caches/marketTables')

const reply = (rows: FieldValue[][]) => ({ data: { candle: { fields: ['min_time'], A: rows } } })

/** 900 bars a day; one answer holds the last 2,000 of them. */
const bars = [20260105, 20260106, 20260107, 20260108, 20260109].flatMap((date) =>
  Array.from({ length: 900 }, (_, i) => [date * 10_000 + i]),
)

test('a range of bars is whole, also where a page begins in the middle of a day', async () => {
  // This takes three requests. The first page begins at 202601070700, so the next ends on 20260107
  // again and brings 200 bars twice, which are dropped by their time. It begins at 202601050700,
  // and the last page, up to 20260105, has 900 bars, fewer than 2,000, which ends the loop.
  getKline.mockImplementation(async ({ end_date }: { end_date: number }) =>
    reply(bars.filter(([time]) => time! < (end_date + 1) * 10_000).slice(-2_000)),
  )
  const range = { symbol: 'A', period: 1, startDate: 20260105, endDate: 20260109 }
  expect(await getKLineDataByDateRange(range)).toEqual(bars)
})

test('a page that fails is no end of the data', async () => {
  // This page must be full, or the second request, the one that fails, would not be made.
  getKline.mockResolvedValueOnce(reply(bars.slice(-2_000)))
  getKline.mockRejectedValueOnce(new Error('lost'))
  const range = { symbol: 'A', period: 1, startDate: 20260105, endDate: 20260109 }
  await expect(getKLineDataByDateRange(range)).rejects.toThrow('lost')
  getKline.mockResolvedValueOnce({ error: 'busy', error_no: 3 })
  await expect(getKLineData({ symbol: 'A', period: 6 })).rejects.toThrow('busy')
  for (const data of [{}, [], 'busy', { candle: null }]) {
    getKline.mockResolvedValueOnce({ data })
    await expect(getKLineData({ symbol: 'A', period: 6 })).rejects.toThrow()
  }
})

test('the trades of a repo get the averages of the same moments', async () => {
  const tick = (fields: string, rows: FieldValue[][]) => ({
    data: { tick: { fields: [fields], A: rows } },
  })
  getTick.mockImplementation(async ({ business_type }: { business_type: number }) =>
    business_type === 1
      ? tick('hq_px', [[1], [2], [2], [3]])
      : // Answered a moment later, it knows one trade more.
        tick('', [
          [2, 1.5],
          [3, 2.5],
          [4, 3.5],
        ]),
  )
  const { tickData } = await getInterbankRepoTickData({ prod_code: 'A' })
  // The trade at 1 precedes the first average and stays without one. Both trades at 2 get 1.5, and
  // the average at 4 meets no trade and is dropped.
  expect(tickData.data.tick).toEqual({
    fields: ['hq_px', 'avg_px'],
    A: [[1], [2, 1.5], [2, 1.5], [3, 2.5]],
  })
})

test.each([
  ['of the day before', [202612251459, 202612251500], 0],
  ['of this day', [202612280930, 202612280931], 2],
  ['of a night that was begun on Friday', [202612252101, 202612280901], 2],
])(
  'an answer about today holds what is of the market’s day: minutes %s',
  async (_, minutes, kept) => {
    const market_date = 20261228
    // With no entry in type_grp, the day of a type falls back to the market_date of the summary.
    mergeSummaries({ XSGE: { finance_mic: 'XSGE', market_date, type_grp: {} } } as never)
    const nights = [
      { open_time: 2100, close_time: 230 },
      { open_time: 900, close_time: 1500 },
    ]
    const product = {
      prod_code: 'CU888',
      finance_mic: 'XSGE',
      hq_type_code: 'FC',
      trade_time_rule: 1,
    }
    // Periods are looked up by the product's rule twice over, so trade_time_rule 1 leads to
    // [1][1].
    const trade_section_biz_grp = { 1: { 1: nights } }
    mergeDetails({ XSGE: { products: [product], trade_section_biz_grp } } as never)
    const rows = minutes.map((minute) => [minute, 10])
    getRealTrend.mockResolvedValue({
      data: { trend: { fields: ['min_time'], 'CU888.XSGE': rows } },
    })
    const { trendData } = await getTrendData({ symbol: 'CU888.XSGE' })
    expect(trendData.data.trend['CU888.XSGE']).toHaveLength(kept)
  },
)
