/*
 * Checks how a range of dates is split into requests and joined again, with `getKLineData`
 * replaced by a mock. The mock answers from lists of days and minute stamps, which also give the
 * expected results. Fetches go through one helper that returns bare stamps, so a hole, a duplicate
 * or a wrong order fails the comparison.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { enumerateToolbarCompactDates as daysOf, rangeLabel } from '@/dictionaries/time/ranges'
import { getKLineData, type KlineReply, type KlineRequest } from '@/market_data/history/fetches'
import {
  buildToolbarDayRangeChunks,
  fetchToolbarRangeKLineData,
  type RangeLoad,
} from './rangeFetch'

vi.mock('@/market_data/history/fetches', () => ({ getKLineData: vi.fn<typeof getKLineData>() }))
const server = vi.mocked(getKLineData)

const days = daysOf({ startDate: 20000101, endDate: 20241231 })
/**
 * Times as HHMM numbers: i = 61 gives 101, and i = 1439 gives 2359.
 */
const clock = Array.from({ length: 1440 }, (_, i) => Math.trunc(i / 60) * 100 + (i % 60))
const minutes = days.slice(-8).flatMap((day) => clock.map((time) => day * 10_000 + time))

/** Answers as a server that stops at 2,000 bars, and takes a time of 0 for none. */
function answer({ start_date, end_date, date, minTime, count }: KlineRequest) {
  const stamps = start_date
    ? days.filter((day) => day >= +start_date && day <= +end_date!).slice(-2_000)
    : minutes.filter((stamp) => stamp <= +date! * 10_000 + Number(minTime || 2359)).slice(-count!)
  const candle = { fields: ['min_time'], X: stamps.map((stamp) => [stamp]) }
  return Promise.resolve({ data: { candle } } as unknown as KlineReply)
}
// `void` matters, as Vitest would call a returned function, here the mock itself, as cleanup. The
// reset also clears the call count that two tests read.
beforeEach(() => void server.mockReset().mockImplementation(answer))

async function fetched(
  period: number,
  startDate: number,
  endDate: number,
  more?: Partial<RangeLoad>,
) {
  const load = { startDate, endDate, isCurrent: false, isOutdated: () => false, ...more }
  return ((await fetchToolbarRangeKLineData({ symbol: 'X', period }, load)).X as number[][]).flat()
}

test.each([
  [20200101, ['20200101-20241231']],
  [20191231, ['20191231-20241231']],
  [20141231, ['20141231-20191231', '20200101-20241231']],
  [20041231, ['20041231-20091231', '20100101-20141231', '20150101-20191231', '20200101-20241231']],
])('the chunks from %i', (startDate, chunks) => {
  expect(buildToolbarDayRangeChunks({ startDate, endDate: 20241231 }).map(rangeLabel)).toEqual(
    chunks,
  )
})

// The oldest chunk, 20050601-20141231, has 3,501 days. Its first answer holds the newest 2,000 and
// a second request gets the other 1,501; with one request for each of the two later chunks that
// makes four.
test('a chunk that comes back full is continued backwards', async () => {
  expect(await fetched(6, 20050601, 20241231)).toEqual(days.filter((day) => day >= 20050601))
  expect(server).toHaveBeenCalledTimes(4)
})

test('a failed chunk is asked for once more, and then fails them all', async () => {
  server.mockRejectedValueOnce(new Error('busy'))
  expect(await fetched(6, 20141231, 20241231)).toEqual(days.filter((day) => day >= 20141231))
  // This rejects the older chunk on the retry too, so `Promise.all` rejects although the newer
  // chunk arrives.
  server.mockImplementation((request) =>
    request.end_date === 20191231 ? Promise.reject(new Error('down')) : answer(request),
  )
  await expect(fetched(6, 20141231, 20241231)).rejects.toThrow('down')
})

test.each([
  { isCurrent: false, last: 202412292359 },
  { isCurrent: true, last: 202412302359 },
])('minutes go on past midnight: $isCurrent', async ({ isCurrent, last }) => {
  const wanted = minutes.filter((stamp) => stamp >= 202412260000 && stamp <= last)
  expect(await fetched(1, 20241226, 20241229, { isCurrent })).toEqual(wanted)
})

test('a walk that nobody wants any more stops between its pages', async () => {
  // Eight days need eight pages. The check before the third throws, and so does the one in its
  // retry, so the server sees only two calls.
  const isOutdated = () => server.mock.calls.length >= 2
  await expect(fetched(1, 20241224, 20241231, { isOutdated })).rejects.toThrow('no longer wanted')
  expect(server).toHaveBeenCalledTimes(2)
})
