/*
 * Tests the spread of two legs, from single points to pushes over a socket, and the search for
 * similar bars. Many expected figures are worked out afresh from quotes, candles or
 * simple-statistics. One market, stopped at 14:11 on 23 December 2026, is shared by the tests that
 * only read; a test that moves the clock or needs another date starts its own.
 */
import { mean, median, sampleCorrelation } from 'simple-statistics'
import { describe, expect, test } from 'vitest'
import type { PriceDiffPoint } from '@/contract/spreads'
import { stoppedMarket } from '../../testing/market'
import { spreadQuery } from '../../testing/spreads'
import { candles } from '../history'
import type { Connection } from '../socket'
import type { Alerts } from './alerts'
import { socketFunctions } from './functions'
import { similarPatterns } from './similarBars'
import { followSpread } from './spreads'

const start = () => stoppedMarket({ date: 20261223 })
const { source, read } = start()
const pointsOf = (...query: Parameters<typeof spreadQuery>) =>
  followSpread(source, spreadQuery(...query)).whole().trend_grp!
/**
 * Joins date and minute into one number that sorts by time: 20261223 and 1411 give 202612231411.
 * It suits minute points alone, since a point without data_timestamp would give NaN.
 */
const stamp = ({ date, data_timestamp }: PriceDiffPoint) => date * 10_000 + data_timestamp!

/** Bars as a chart gets them. */
function barsOf(prod_code: string, fields: string, of = source) {
  const params = { prod_code, fields, candle_mode: 1, candle_period: 6, data_count: 1000 }
  return candles(of, { ...params, get_type: 'offset' })[prod_code] as [number, number][]
}

describe('minutes', () => {
  test('of either leg fill the merged day, and the one that rests stands at its close', () => {
    const points = pointsOf('AU888.XSGE', '000300.XSHG')
    const times = points.map(stamp)
    expect([times[0], times.at(-1)]).toEqual([202612222100, 202612231411])
    // The opening, 21:00 to 2:30, 9:00 to 11:30, 13:00 to 14:11.
    expect(times).toHaveLength(1 + 330 + 150 + 71)
    // toSorted without a comparator compares as text, which agrees with the order of the numbers
    // here because each stamp has twelve digits.
    expect(times).toEqual(times.toSorted())
    expect(points[0]!.qsp_short_close_price).toBe(read('000300.XSHG', 'preclose_px'))
    expect(points.at(-1)!.qsp_value).toBeCloseTo(read('AU888.XSGE') - read('000300.XSHG'), 6)
  })

  test('of both legs are only those that they share, also across zones', () => {
    const both = { qsp_time_type: 1, qsp_period_value: 3 }
    const shares = pointsOf('AU888.XSGE', '000300.XSHG', both).map(stamp)
    expect(shares[0]).toBe(202612210930)
    // The future pauses from 10:15 to 10:30 while the stock index trades on, so 10:20 must not
    // appear.
    expect(shares.filter((time) => time % 10_000 === 1020)).toEqual([])

    const nights = pointsOf('AU888.XSGE', 'AAPL.XNAS', both).map(stamp)
    // New York opens at 22:30 Shanghai time in winter and gold ends its night at 2:30, which
    // bounds the overlap. The night of Friday the 18th is in, as it belongs to Monday's trading
    // day.
    expect([nights[0], nights.at(-1)]).toEqual([202612182230, 202612230230])
    expect(pointsOf('000300.XSHG', 'AAPL.XNAS', both)).toEqual([])
  })
})

test('days agree with the adjusted bars, or with the settlements', () => {
  const days = { qsp_query_type: 2, qsp_time_type: 1, qsp_short_price_type: 1 }
  const points = pointsOf('600519.XSHG', 'RB888.XSGE', days).slice(0, -1)
  const closes = new Map(barsOf('600519.XSHG', 'close_px'))
  const settlements = new Map(barsOf('RB888.XSGE', 'settlement'))
  // Without this an empty series would pass, as the loop would check nothing.
  expect(points.length).toBeGreaterThan(200)
  for (const { date, qsp_long_close_price, qsp_short_close_price } of points) {
    expect(qsp_long_close_price).toBeCloseTo(closes.get(date)!, 1)
    expect(qsp_short_close_price).toBe(settlements.get(date))
  }
})

test('minutes of days before a bonus agree with the adjusted bars, too', () => {
  const { source } = stoppedMarket({ date: 20260511 })
  const query = spreadQuery('600793.XSHG', '000300.XSHG', { qsp_period_value: 5 })
  const points = followSpread(source, query).whole().trend_grp!
  const ends = points.filter(({ data_timestamp }) => data_timestamp === 1500)
  const closes = new Map(barsOf('600793.XSHG', 'close_px', source))
  // Five trading days are asked for, but the fifth, 11 May, is stopped before 15:00 and has no
  // closing minute yet. The gap after 30 April is the Labour Day holiday.
  expect(ends.map(({ date }) => date)).toEqual([20260430, 20260506, 20260507, 20260508])
  for (const { date, qsp_long_close_price } of ends)
    expect(qsp_long_close_price).toBeCloseTo(closes.get(date)!, 2)
})

test('the short leg is converted before it is weighed', () => {
  // Coefficients come in thousandths, so 2000 weighs the short leg by 2, and this model gives long
  // / (2 * short).
  const query = { qsp_currency_unit: 1, qsp_calc_model: 2, qsp_short_coefficient: 2000 }
  const last = pointsOf('600519.XSHG', 'AAPL.XNAS', query).at(-1)!
  const rate = last.qsp_short_close_price! / read('AAPL.XNAS')
  expect(rate).toBeCloseTo(read('USDCNY.T.FXCFES'), 1)
  expect(last.qsp_value).toBeCloseTo(read('600519.XSHG') / (2 * last.qsp_short_close_price!), 5)
})

// The third value is the length of the second step in minutes. After the first step of 3 the clock
// reads 14:14; 8 hours more lead to 22:14, in the night session that counts to the next trading
// day, and 24 hours to 14:14 on the day after.
test.each([
  ['minutes', {}, 8 * 60],
  ['days', { qsp_query_type: 2 }, 24 * 60],
])('pushes of %s bring all that changed, into the next day', (_name, kind, minutes) => {
  const moving = start()
  const query = spreadQuery('AU888.XSGE', '000300.XSHG', kind)
  const spread = followSpread(moving.source, query)
  const keyOf = (point: PriceDiffPoint) => `${point.date} ${point.data_timestamp}`
  const known = new Map(spread.whole().trend_grp!.map((point) => [keyOf(point), point]))
  expect(spread.changes()).toBeUndefined()

  for (const step of [3, minutes]) {
    moving.market.clock.set(moving.market.clock.now() + step * 60_000)
    const pushed = spread.changes()!
    // A changed point replaces the old one under its key and keeps its place in the Map, while new
    // ones go to the end, so the values stay in order of time for the last comparison.
    for (const point of pushed.trend_grp!) known.set(keyOf(point), point)
    const values = [...known.values()].map(({ qsp_value }) => qsp_value)
    expect(pushed.qsp_avg_value).toBeCloseTo(mean(values), 6)
    // Despite its name, the field carries the median.
    expect(pushed.qsp_min_value).toBe(median(values))
  }
  // The clock has passed into the next trading day, so a fresh series of minutes needs a period of
  // 2 to reach back to the first known point.
  const fresh = followSpread(moving.source, { ...query, qsp_period_value: 2 }).whole()
  expect([...known.values()]).toEqual(fresh.trend_grp)
})

test('a late query is not answered behind a newer one, which is answered under the bare id', () => {
  const answers: (() => unknown)[] = []
  const functions = socketFunctions(source, {} as Alerts, (_call, answer) => answers.push(answer))
  const sent: string[] = []
  const connection: Connection = { userId: '', send: (_id, data) => sent.push(data), onClose() {} }
  for (const long of ['AU888.XSGE', 'IF888.CCFX'])
    functions.qsp_price_diff_query!(connection, spreadQuery(long, '000300.XSHG'))
  // The newer query is answered first; the older one is then out of date and must send nothing.
  for (const answer of answers.reverse()) answer()

  const trend_grp = pointsOf('IF888.CCFX', '000300.XSHG')
  // toMatchObject also compares the lengths of arrays, so a second message would fail here.
  expect(sent.map((data) => JSON.parse(data))).toMatchObject([
    { qsp_price_diff: [{ prod_code: '1', trend_grp }] },
  ])
})

test('similar bars are found on both exchanges and their growth boards, as alike as their charts, with bars to follow', async () => {
  const params = { prod_code: '600036', hq_type_code: 'XSHG', similar_kline_num: 100 }
  const reply = (await similarPatterns(source, { ...params, kline_count: 60 })) as {
    data: { similar_kline_grp: Record<string, number>[] }
  }
  const matches = reply.data.similar_kline_grp
  const boards = new Set(matches.map(({ prod_code }) => `${prod_code}`.slice(0, 3)))
  expect([...boards]).toEqual(expect.arrayContaining(['600', '688', '000', '300']))
  const closes = (bars: [number, number][]) => bars.map(([, close]) => close)
  const pattern = closes(barsOf('600036.XSHG', 'close_px').slice(-60))
  for (const { prod_code, hq_type_code, pearson, begin_date, end_date } of matches.slice(0, 20)) {
    const bars = barsOf(`${prod_code}.${hq_type_code}`, 'close_px')
    const stretch = bars.filter(([date]) => date >= begin_date! && date <= end_date!)
    // pearson is in per cent, and a precision of 0 decimals allows a difference of up to 0.5.
    expect(100 * sampleCorrelation(pattern, closes(stretch))).toBeCloseTo(pearson!, 0)
    expect(bars.filter(([date]) => date > end_date!).length).toBeGreaterThanOrEqual(60)
  }
})
