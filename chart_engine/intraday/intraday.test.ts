/*
 * Checks the calculations behind an intraday chart without opening a chart: zooming and placing a
 * view of trades, the time axis below them, price limits, jumps through a call auction, and the
 * choice between volume and turnover. The points and sections are built by hand, so each expected
 * number can be worked out from its input. The axis tests share one pair of sections and the
 * coordinate made from them.
 */
import { describe, expect, test } from 'vitest'
import type { PriceBar } from '../types'
import { BuildMinuteCoordinate } from './minuteCoordinate'
import { nextAuctionTrade, tradeStoodFor, volumeKind } from './minuteLines'
import { CaclutateLimitPrice } from './priceLimits'
import { tickAxis } from './tickAxis'
import { zoomTicks } from './tickZoom'

describe('the view of a tick chart', () => {
  // `zoomTicks` changes the view it is given, so one view goes through all steps and its count is
  // read after each.
  const zoomed = (count: number, all: number, direction: 'in' | 'out', steps: number) => {
    const view = { offset: 0, count, rightGap: 0 }
    return Array.from({ length: steps }, () => {
      zoomTicks(view, all, direction, null)
      return view.count
    })
  }

  test('halves down to 16 trades and doubles up to all', () => {
    // Half of 25 would fall below 16, so the third step stops there and the fourth changes
    // nothing.
    expect(zoomed(100, 300, 'in', 4)).toEqual([50, 25, 16, 16])
    expect(zoomed(16, 300, 'out', 5)).toEqual([32, 64, 128, 256, 300])
  })

  test.each([
    ['in the middle', 50, 100, 160, 147],
    ['at the first trades', 30, 3, 5, 0],
    ['at the last ones', 30, 270, 298, 284],
  ])('holds on to the trade under the cursor %s', (_name, count, offset, cursor, expected) => {
    const view = { offset, count, rightGap: 0 }
    zoomTicks(view, 300, 'in', cursor)
    // 50 trades become 25, and half of them before trade 160 gives 147. 30 become 16, which can't
    // start behind 300 - 16 = 284.
    expect(view.offset).toBe(expected)
  })
})

describe('times below the trades of a day', () => {
  const sections = [
    { open_time: 930, close_time: 1130 },
    { open_time: 1300, close_time: 1500 },
  ]
  const coordinate = BuildMinuteCoordinate(sections)
  const axis = (times: number[], more = {}) =>
    tickAxis({ coordinate, sections, times, hasAfterHours: false, isOver: false, ...more })
  // Turns the labels round, so that a time gives the index at which it stands.
  const read = ({ labels }: ReturnType<typeof axis>) =>
    Object.fromEntries(labels.map(([index, , , text]) => [text, index]))

  test('the past stands at its first trade, the future a minute a point behind the last one', () => {
    // 200 trades until 13:00; the morning had none in the minute of 11:00.
    const times = Array.from({ length: 200 }, (_, i) => (i < 100 ? 93000 + (i % 60) : 103000))
    times[199] = 130000
    const result = axis(times)
    // 200 trades and the 120 minutes left after 13:00 make 320 points. 13:30 stands at 200 + 30,
    // and 15:00 takes the last index, 319.
    expect(result.count).toBe(320)
    expect(read(result)).toEqual({
      '09:30': 0,
      '10:30': 100,
      '13:00': 200,
      '13:30': 230,
      '14:00': 260,
      '14:30': 290,
      '15:00': 319,
    })
  })

  test('a day that is over ends with its last trade, unless it had hardly any', () => {
    const trades = (length: number) => Array.from({ length }, () => 93000)
    expect(axis(trades(17), { isOver: true }).count).toBe(17)
    // With 16 trades the 240 minutes are kept behind them: 16 + 240 = 256.
    expect(axis(trades(16), { isOver: true }).count).toBe(256)
    expect(axis([]).count).toBe(240)
  })

  test('a day around the clock ends with the time at which it began', () => {
    const clock = [{ open_time: 800, close_time: 800 }]
    const day = { sections: clock, coordinate: BuildMinuteCoordinate(clock) }
    const { labels, count } = axis([80000, 84000], day)
    // 1400 of the 1440 minutes remain after 08:40, and the two trades come on top.
    expect(count).toBe(1402)
    expect(labels.at(-1)).toEqual([1401, 0, '', '08:00'])
  })
})

test.each([
  ['600000.XSHG', '浦发银行', 10, {}, { Max: 11, Min: 9 }],
  ['600000.XSHG', '*ST浦发', 10, {}, { Max: 10.5, Min: 9.5 }],
  ['688001.XSHG', '华兴源创', 10, {}, { Max: 12, Min: 8 }],
  ['600000.XSHG', '浦发银行', 0, {}, null],
  ['00700.XHKG', '腾讯控股', 10, {}, null],
  ['00700.XHKG', '腾讯控股', 10, { max: 12, min: 7 }, { Max: 12, Min: 7 }],
])('price limits of %s %s at %d', (Symbol, Name, base, limits, expected) => {
  // A base of 10 gives 10% either way, 5% with ST in the name and 20% for 688001; limits that are
  // handed in are taken as they are.
  expect(CaclutateLimitPrice({ Symbol, Name }, base, limits)).toEqual(expected)
})

test('keys jump between the trades of a call auction', () => {
  const points = Array.from({ length: 700 }, (_, i): PriceBar => {
    const Vol = [10, 11, 40].includes(i) ? 1 : 0
    const Before = { Close: 1, Vol, Amount: 0, NoMatch: 0 }
    return i < 600 ? { Date: 1, Before } : { Date: 1 }
  })
  const path = (start: number, step: 1 | -1, jumps: number) => {
    let at = start
    return Array.from({ length: jumps }, () => (at = nextAuctionTrade(points, at, step)))
  }
  // Behind the last trade the way leads to 600, the first point after the auction.
  expect(path(10, 1, 3)).toEqual([11, 40, 600])
  // Before the first trade there is nowhere to go, so the last jump stays at 10.
  expect(path(600, -1, 4)).toEqual([40, 11, 10, 10])
})

test.each([
  ['its own trade', [3], 3, 3],
  ['the last one before it', [3, 9], 5, 3],
  ['the next one when there was none before', [9], 5, 9],
  ['nobody’s when there was none at all', [], 5, 5],
])('the time of a second in a call auction is that of %s', (_name, traded, second, expected) => {
  const points = Array.from({ length: 600 }, (_, i): PriceBar => {
    const Before = { Close: 1, Vol: traded.includes(i) ? 1 : 0, Amount: 0, NoMatch: 0 }
    return { Date: 1, Before }
  })
  expect(tradeStoodFor(points, second)).toBe(expected)
})

test('the volume window shows what the security has', () => {
  const point = (Vol: number, Amount: number): PriceBar => ({ Date: 1, Vol, Amount })
  expect(volumeKind([point(0, 0), point(1, 1)], false)).toBe('Vol')
  // An index shows turnover even where its points have volume.
  expect(volumeKind([point(1, 1)], true)).toBe('Amt')
  expect(volumeKind([point(0, 1)], false)).toBe('Amt')
  expect(volumeKind([point(0, 0)], false)).toBeNull()
})
