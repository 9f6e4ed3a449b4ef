// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import type { KlineRequest } from '@/market_data/history/fetches'
import { latestHistory, lineUp, matchedHistory } from './histories'

vi.mock('@/app_shell/zuf', () => ({ zuf: {} }))
// Days 1 to 200; a dated page holds its own date.
vi.mock('@/market_data/history/fetches', () => ({
  // Both directions include the asked day: an older page ends with it and a newer one begins with
  // it, so the two pages of a match overlap by one day.
  async getKLineData({ symbol, date = 200, count = 0, search_direction }: KlineRequest) {
    const days = Array.from({ length: 200 }, (_, i) => [i + 1, 10])
    const day = Number(date)
    const page = search_direction === 2 ? days.slice(day - 1) : days.slice(0, day).slice(-count)
    return {
      data: { candle: { fields: ['min_time', 'close_px'], [symbol]: page.slice(0, count) } },
    }
  },
}))

const stock = { prod_code: '600000', finance_mic: 'XSHG', hq_type_code: 'ESA.M' }

// With a count of 30, a match ending on day 100 has 60 days up to its end and gets 60 + 30 = 90
// slots. One ending on day 40 has only 40, so the latest history is cut to days 161 to 200 and
// both get 40 + 30 = 70.
test.each([
  [100, 90, [141, 200], [41, 130]],
  [40, 70, [161, 200], [1, 70]],
])('a match that ends on day %i ends beside the latest day', async (endDate, slots, ...spans) => {
  const match = { stock, pearson: 90, startDate: endDate - 29, endDate }
  const histories = await Promise.all([latestHistory(stock, 30), matchedHistory(match, 30)])
  const lined = lineUp(histories, 30).map((each) => each!)
  expect(lined.map(({ bars }) => [bars[0]!.date, bars.at(-1)!.date])).toEqual(spans)
  expect(lined.map((each) => each.slots)).toEqual([slots, slots])
  expect(lined[1]!.bars).toHaveLength(slots)
  expect(lined[0]!.pattern).toEqual({ startDate: 171, endDate: 200 })
})
