/*
 * Drives useTrendDays without a real feed or engine, by calling the show and merge it hands to the
 * feed in the order load, quote, load, quote. Both kinds of chart must hold quotes back after one
 * empty load and accept them after the second.
 */
import { expect, test, vi } from 'vitest'
import { ref } from 'vue'
import type { SnapshotRecord } from '@/contract/security'
import { shareSections } from '@/dictionaries/time/sessions'
import type { EngineChart } from '../frame/useEngineChart'
import type { FeedSetup } from '../frame/useChartFeed'
import { Period } from '../hub/periods'
import { quote, samples } from '../samples'
import type { DayProps } from './props'
import { useTrendDays } from './useTrendDays'

vi.mock('@/app_shell/zuf', () => ({
  zuf: fakeZuf({ api: { fin: { cache: { getMarketSummary: () => undefined } } } }),
}))
/**
 * Keeps the setup so that the test can play the feed's part.
 */
let feed: FeedSetup<object>
vi.mock('../frame/useChartFeed', () => ({
  useChartFeed(setup: typeof feed) {
    feed = setup
    return { state: ref('shown'), restart() {} }
  },
}))

test.each([
  ['minute', Period.Minutes],
  ['trade', Period.Ticks],
])('by the %s, quotes begin a day whose history was asked for twice in vain', (_, currentType) => {
  const UpdateLastData = vi.fn()
  // Filling does nothing here, so UpdateLastData is the one engine call that can happen.
  const chart = { listen() {}, fillWith: () => () => {}, blank() {}, engine: { UpdateLastData } }
  const props = { stockCodeKey: samples.share, currentType } as DayProps
  useTrendDays(props, chart as unknown as EngineChart<'分钟走势图'>)

  const told = (data_timestamp: number, business_amount: number) =>
    quote({ data_timestamp, business_amount, business_balance: 10 * business_amount })
  const load = (first: SnapshotRecord) => {
    const history = { table: { fields: [] }, sections: shareSections }
    return feed.show(history, first, new AbortController().signal)
  }
  expect(load(told(93_300_000, 500))).toBe('behind')
  feed.merge([told(93_303_000, 600)])
  // One fruitless load is still within FRUITLESS_LOADS, so the quote is dropped.
  expect(UpdateLastData).not.toHaveBeenCalled()
  expect(load(told(93_305_000, 700))).toBe('behind')
  feed.merge([told(93_306_000, 800)])
  // The second empty load raises the count to 2, past the limit of 1.
  expect(UpdateLastData).toHaveBeenCalledOnce()
})
