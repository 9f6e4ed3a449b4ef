/*
 * Checks `BarSeries` against results worked out by hand. Small builders make bars whose prices
 * follow from one close, so an expected list can be read straight from the input. Live changes are
 * compared in the records and the columns; built periods, adjusted prices and overlays are
 * compared in the bars that those calls return.
 */
import { describe, expect, test } from 'vitest'
import type { ExrightsEntry, PriceBar } from '../types/bars'
import { BarSeries } from './barSeries'

/**
 * High and low stand one off the close, which tells a real bar from a flat one. With a Vol of 10
 * in each, a sum of volumes counts the bars in it.
 */
const day = (Date: number, Close: number, more: Partial<PriceBar> = {}): PriceBar => ({
  Date,
  YClose: Close,
  Open: Close,
  High: Close + 1,
  Low: Close - 1,
  Close,
  Vol: 10,
  Amount: 100,
  ...more,
})
const closes = (bars: readonly PriceBar[]) => bars.map(({ Date, Close }) => [Date, Close])

describe('records and columns change together', () => {
  // Cut at the series length: the arrays have spare room behind the last bar.
  const columnOf = (series: BarSeries) => [...series.columns.Close.subarray(0, series.length)]

  test('by live bars, more than there was room for', () => {
    const series = new BarSeries([day(1, 10)])
    series.ReplaceLast(day(1, 11))
    // One bar gets room for 66, so the columns grow three times on the way to 300, and earlier
    // values must survive each copy.
    for (let i = 2; i <= 300; i++) series.Append([day(i, i)])
    expect(columnOf(series)).toEqual(series.Data.map(({ Close }) => Close))
    expect(series.length).toBe(300)
  })

  test('by older bars, which change everything behind them', () => {
    const series = new BarSeries([day(5, 10), day(6, 11)])
    const { version, length } = series
    series.Append([day(7, 12)])
    // The bar that was newest then, index 1, may have been replaced since, so reading resumes
    // there and not at index 2.
    expect(series.ChangedSince(version, length)).toBe(1)
    series.Prepend([day(3, 8), day(4, 9)])
    expect(columnOf(series)).toEqual([8, 9, 10, 11, 12])
    expect(series.ChangedSince(version, length)).toBe(0)
  })

  test('by minutes that replace, follow or fall between', () => {
    const minute = (Time: number, Close: number) => day(1, Close, { Time })
    const series = new BarSeries([minute(931, 1), minute(932, 2), minute(934, 4)])
    // Equal figures leave the version alone, so readers need not start over.
    expect(series.MergeMinuteData([minute(932, 2)])).toBe(false)
    expect(series.MergeMinuteData([minute(933, 3), minute(934, 5), minute(935, 6)])).toBe(true)
    expect(columnOf(series)).toEqual([1, 2, 3, 5, 6])
  })
})

test.each([
  // 7 January was a Sunday: it belongs to the week before.
  ['weeks', 1, [20240107, 20240110, 20240201], [6, 3, 1]],
  ['months', 2, [20240110, 20240201], [9, 1]],
  ['quarters', 9, [20240201], [10]],
  ['years', 3, [20240201], [10]],
  ['four days', 40004, [20240104, 20240109, 20240201], [4, 4, 2]],
])('days are put together into %s', (_name, period, dates, counts) => {
  const days = [101, 102, 103, 104, 105, 107, 108, 109, 110, 201]
  const series = new BarSeries(days.map((date, i) => day(20240000 + date, i)))
  const built = series.GetPeriodData(period)
  expect(built.map(({ Date }) => Date)).toEqual(dates)
  expect(built.map(({ Vol }) => Vol! / 10)).toEqual(counts)
  // Closes count up from 0, so a first group of six closes at 5 and has its high at 6.
  expect(built[0]).toMatchObject({ Open: 0, Low: -1, High: counts[0]!, Close: counts[0]! - 1 })
})

test('minutes are put together by the clock, also where some are missing', () => {
  const times = [931, 932, 935, 936, 1130, 1301, 1305, 1306]
  const bars = times.map((Time, i) => day(20240102, i, { Time }))
  const built = new BarSeries(bars, { Period: 4 }).GetPeriodData(5)
  expect(built.map(({ Time, Vol }) => [Time, Vol])).toEqual([
    [935, 30],
    [940, 10],
    [1130, 10],
    [1305, 20],
    [1310, 10],
  ])
})

describe('ex-rights events', () => {
  // One new share for each on the 3rd, then 0.5 paid on the 5th.
  const Exrights: ExrightsEntry[] = [
    [3, 1, 0, 0, 0],
    [5, 0, 0, 0, 0.5],
  ]
  // Forward, the 2nd becomes 20 / 2 - 0.5 = 9.5. Backward, the 5th becomes (10.5 + 0.5) × 2 = 22:
  // the later event is undone first.
  const bars = [day(2, 20), day(3, 10), day(4, 11), day(5, 10.5)]
  const series = new BarSeries(bars, { Exrights })

  test.each([
    [0, [20, 10, 11, 10.5]],
    [1, [9.5, 9.5, 10.5, 10.5]],
    [2, [20, 20, 22, 22]],
  ])('adjustment %i', (right, expected) => {
    expect(series.GetRightDate(right).map(({ Close }) => Close)).toEqual(expected)
  })

  test('shares offered at a price', () => {
    // A quarter share at 5 for each one held: (10 + 0.25 × 5) / 1.25 = 9.
    const offered = new BarSeries([day(1, 10), day(2, 9)], { Exrights: [[2, 0, 0.25, 5, 0]] })
    expect(offered.GetRightDate(1).map(({ Close }) => Close)).toEqual([9, 9])
    // Adjusting works on copies, so the shared bars keep their prices.
    expect(bars[0]!.Close).toBe(20)
  })
})

describe("another security's rows get the dates of the main bars", () => {
  const main = new BarSeries([day(2, 0), day(3, 0), day(5, 0), day(8, 0)])

  test('a missing day is flat, a day of its own is dropped', () => {
    // The 2nd has no row at or before it and gets none. The 4th matches no main bar, yet its close
    // fills the 5th.
    const aligned = main.GetOverlayData([day(3, 30), day(4, 40), day(8, 80), day(9, 90)])
    expect(closes(aligned)).toEqual([
      [3, 30],
      [5, 40],
      [8, 80],
    ])
    expect(aligned[1]).toMatchObject({ Open: 40, High: 40, Low: 40, Vol: 0 })
  })

  test('a week may have ended on another day', () => {
    // The 4th lies after the main bar of the 3rd and not after the 5th, so it is taken whole, with
    // its high of 41.
    const aligned = main.GetOverlayData([day(3, 30), day(4, 40), day(7, 70)], true)
    expect(closes(aligned)).toEqual([
      [3, 30],
      [5, 40],
      [8, 70],
    ])
    expect(aligned[1]!.High).toBe(41)
  })

  test('a month may have ended on an earlier day than that of the other security', () => {
    const months = new BarSeries([day(20260529, 0), day(20260630, 0), day(20260724, 0)], {
      Period: 2,
    })
    // The row of 31 May is later than the main bar of 29 May. Only the shared month joins them; by
    // time alone May would be lost.
    const rows = [day(20260531, 5), day(20260630, 6), day(20260727, 7)]
    expect(closes(months.GetOverlayData(rows, true))).toEqual([
      [20260529, 5],
      [20260630, 6],
      [20260724, 7],
    ])
  })
})
