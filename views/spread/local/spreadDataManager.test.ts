// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import type { SpreadDataPacket } from '@/chart_engine'
import { plainWeights } from '@/dictionaries/series/spread'
import { SpreadDataManager, type SpreadOptions } from './spreadDataManager'

/**
 * `vi.mock` factories are lifted above the imports, so the mocks they use have to be created in
 * `vi.hoisted`.
 */
const { trend, bars, factor } = vi.hoisted(() => ({
  trend: vi.fn(),
  bars: vi.fn(),
  factor: vi.fn(),
}))
vi.mock('@/market_data/history/fetches', () => ({ getSpreadTrendData: trend, getKLineData: bars }))
vi.mock('@/market_data/currencies', () => ({
  getCrossCurrencyFactor: factor,
  FactorMode: { Latest: 1, Daily: 2 },
}))
vi.mock('@/app_shell/zuf', () => {
  const cache = {
    // EAST is an hour ahead of HOME, so its night session from 2200 to 0101 is the same stretch as
    // HOME's from 2100 to 0001.
    getAllMarketSummary: () => ({ HOME: { timezone: 480 }, EAST: { timezone: 540 } }),
    getTradeSectionGroup: (_code: string, market: string) => [
      market === 'HOME' ? { open_time: 2100, close_time: 1 } : { open_time: 2200, close_time: 101 },
      { open_time: 1000, close_time: 1100 },
    ],
  }
  return { zuf: fakeZuf({ api: { fin: { cache } } }) }
})

const rows: Record<string, { minutes: string; days: string }> = {
  'A.HOME': {
    minutes: '202612242357,10 202612242359,12',
    days: '20261222,10,9 20261223,11,0 20261224,12,13',
  },
  'B.EAST': { minutes: '202612242200,1 202612250058,2', days: '20261223,2,0 20261224,3,0' },
}
const table = (symbol: string, kind: 'minutes' | 'days') => ({
  fields: ['min_time', 'close_px', 'settlement'],
  [symbol]: rows[symbol]![kind].split(' ').map((row) => row.split(',').map(Number)),
})

// The reset also takes the implementations away, so the replies are set anew and a rejection from
// one test does not reach the next.
beforeEach(() => {
  vi.resetAllMocks()
  trend.mockImplementation(async ({ symbol }) => ({
    trendData: { data: { trend: table(symbol, 'minutes') } },
  }))
  bars.mockImplementation(async ({ symbol }) => ({ data: { candle: table(symbol, 'days') } }))
})

const plain = { ...plainWeights, calculateType: 1, multiPriceType: 0, shortPriceType: 0 }
const options: SpreadOptions = {
  symbol1: 'A.HOME',
  symbol2: 'B.EAST',
  type: 1,
  dayCount: 1,
  timelineType: 0,
  calculateParams: { ...plain, CNYType: false },
  stockName1: '甲',
  stockName2: '乙',
  precision: 2,
  symbol1Precision: 2,
  symbol2Precision: 2,
}
/**
 * The remainder leaves DDHHMM of a minute's stamp and YYMMDD of a day.
 */
const lines = ({ data }: SpreadDataPacket) =>
  data![0]!.dataArray.map(({ Time, priceStr }) => `${Time % 1_000_000} ${priceStr}`)

test('minutes of two zones lie on one clock, and quotes carry them past midnight', async () => {
  const manager = new SpreadDataManager()
  const loading = manager.getData(options)
  // Sent while the load is running, so it waits. 23:59:30 counts for the minute ending at 00:00,
  // and 13 - 2 gives the 11.00 at 250000.
  manager.updateDataBySnapShort({ last_px: 13, data_timestamp: 235_930_000 }, 1)
  const loaded = ['242100 9.00', '242357 9.00', '242358 8.00', '242359 10.00', '250000 11.00']
  expect(lines((await loading).data)).toEqual(loaded)

  // An old quote, and one outside the sessions.
  manager.updateDataBySnapShort({ last_px: 99, data_timestamp: 235_000_000 }, 1)
  // The quote of 23:50 above would lie 1431 minutes after the last row at 00:00 and is dropped.
  // The one of 03:00 is added to the short leg, but lies at 02:01 on the long leg's clock, outside
  // the sessions.
  manager.updateDataBySnapShort({ last_px: 99, data_timestamp: 30_000_000 }, 2)
  expect(lines(manager.getFormatData())).toEqual(loaded)
  // On one clock the legs have no minute in common, and this type leaves no points.
  expect(lines((await manager.updateTimelineType(1)).data)).toEqual([])
  expect(factor).not.toHaveBeenCalled()
})

test('fewer days are not asked for, and a failure leaves the series', async () => {
  const manager = new SpreadDataManager()
  await manager.getData({ ...options, dayCount: 3 })
  trend.mockRejectedValue(new Error('gone'))
  // Two of the three days held are enough, so the rejecting request is not made.
  expect((await manager.updateDayCount(2)).data).toHaveLength(2)
  await expect(manager.updateDayCount(5)).rejects.toThrow('gone')
  await expect(manager.getData(options)).rejects.toThrow('gone')
  expect(manager.getFormatData().data).toHaveLength(2)
})

test('days begin with the later leg, are settled where they can be, and converted by one load of rates', async () => {
  const manager = new SpreadDataManager()
  await manager.getData({ ...options, type: 2 })
  factor.mockResolvedValue([[20261223, 2]])
  const params = { ...plain, multiPriceType: 1, CNYType: true }
  await manager.updateCalculateParams(params)
  // On the 23rd the settlement is 0, so the close counts: 11 - 2 * 2 = 7. On the 24th it is 13 - 3
  // * 2 = 7, with the rate of the 23rd carried on.
  expect(lines(await manager.updateCalculateParams(params))).toEqual(['261223 7.00', '261224 7.00'])
  expect(factor).toHaveBeenCalledOnce()

  // The quote replaces the settlement of the last day too: 20 - 3 * 2 = 14.
  manager.updateDataBySnapShort({ last_px: 20 }, 1)
  expect(lines(manager.getFormatData()).at(-1)).toBe('261224 14.00')
})
