import { expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import type { MarketSummaries } from '@/contract/services/fin'
import type { FeedSetup } from '../../frame/useChartFeed'
import { quote, samples } from '../../samples'
import type { HistoryTickChartProps } from '../props'
import type { TickRow } from '../tickRows'

/**
 * Assigned when `useHistoryTicks` calls the mocked `useChartRange`, so it can be read only after
 * that.
 */
let feed: Pick<FeedSetup<{ rows: TickRow[] }>, 'show' | 'merge'> & {
  request: (range: undefined, first: object) => Promise<{ rows: TickRow[] }>
}
vi.mock('../../range/useChartRange', () => ({
  useChartRange: (_: unknown, setup: typeof feed) => ((feed = setup), {}),
}))
vi.mock('@/components/common/useTopic', () => ({ useTopic: () => {} }))
vi.mock('../../../detail/security', async (original) => ({
  ...(await original<object>()),
  priceDecimals: () => 4,
  sectionsOf: async () => [{ open_time: 930, close_time: 2330 }],
}))
const { mergeSummaries } = await import('@/market_data/caches/marketTables')
const { QuoteForeignHistoryTickChart } = await import('./sources')
const { useHistoryTicks } = await import('./useHistoryTicks')

const today = 20261225
const row = (time: string, date = today): TickRow => ({ date, time, dealPrice: 7 })

test('a history that is behind is asked for again, and keeps what quotes have told', async () => {
  const { finance_mic } = samples.currency
  const summary = { finance_mic, market_date: today, type_grp: {} }
  mergeSummaries({ [finance_mic]: summary } as unknown as MarketSummaries)
  // The present day stays at 10:00:00 here until rows are pushed for the third load.
  const served = new Map([
    [today - 1, [row('233000', today - 1)]],
    [today, [row('100000')]],
  ])
  const askDay = async (_: unknown, date: number) => [...(served.get(date) ?? [])]
  const props = {
    stockCodeKey: samples.currency,
    dataOptions: [{ id: 'dealPrice', isShow: true }],
    source: { ...QuoteForeignHistoryTickChart, askDay },
  } as unknown as HistoryTickChartProps
  const chart = { fillWith: () => () => {} } as never
  const { rows } = effectScope().run(() => useHistoryTicks(props, chart))!

  async function load(data_timestamp: number) {
    const first = quote({ prod_code: 'USDCNY.T', last_px: 7, data_timestamp })
    const reach = feed.show(await feed.request(undefined, first), first, AbortSignal.any([]))
    feed.merge([first])
    return [reach, rows().map(({ time }) => time)]
  }
  // From 100000 to 100500 are 300 seconds, more than the usual lag.
  expect(await load(100_500_000)).toEqual(['behind', ['233000', '100000', '100500']])
  // The quote at 100500 is only 6 seconds back, but the history still ends at 100000, so the old
  // hole remains.
  expect(await load(100_506_000)).toEqual(['behind', ['233000', '100000', '100500', '100506']])
  // The history now reaches over 100500, and its copies of told rows replace them without doubles.
  served.get(today)!.push(row('100459'), row('100500'), row('100506'))
  expect(await load(100_512_000)).toEqual([
    undefined,
    ['233000', '100000', '100459', '100500', '100506', '100512'],
  ])
})
