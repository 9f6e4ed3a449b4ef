/*
 * Loads past trading days through loadPastDays while the fetches answer from tables in memory. One
 * list of dates makes the daily bars, and the minutes of a day throw while its date is in the
 * failing set. The first test empties that set, and the second one relies on it being empty.
 */
import { expect, test, vi } from 'vitest'
import { samples } from '../samples'

const KEY = '600000.XSHG'
const dates = [20261222, 20261223, 20261224]
const failing = new Set([20261223])
const table = (fields: string[], rows: number[][]) => ({ fields, [KEY]: rows })

vi.mock('@/market_data/history/fetches', () => ({
  getKLineData: async () => ({
    data: {
      candle: table(
        ['min_time', 'close_px'],
        dates.map((date) => [date, 10]),
      ),
    },
  }),
  async getTrendData({ date }: { date: number }) {
    if (failing.has(date)) throw new Error('no answer')
    return {
      trendData: { data: { trend: table(['min_time', 'last_px'], [[date * 10_000 + 930, 10]]) } },
    }
  },
}))
const { loadPastDays } = await import('./dayList')

test('a day that fails leaves the others, and can be asked for alone', async () => {
  const { days, missing } = await loadPastDays(KEY, samples.share, { count: 3, before: 20261225 })
  expect(days.map(({ date }) => date)).toEqual([20261224, 20261222])
  // The kept loader asks again for its own day, which now answers.
  failing.clear()
  expect(await Promise.all(missing.map((ask) => ask()))).toMatchObject([{ date: 20261223 }])
})

test('beside another security, the days begin with its first one', async () => {
  // Without since, the count of 9 would let 20261222 in as well.
  const range = { count: 9, before: 20261225, since: 20261223 }
  const { days } = await loadPastDays(KEY, samples.share, range)
  expect(days.map(({ date }) => date)).toEqual([20261224, 20261223])
})
