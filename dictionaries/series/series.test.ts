/*
 * Runs the joining and counting of series on small inputs with results worked out by hand:
 * sessions of two securities merged, points parted into days, prices aligned, pages flattened,
 * legs weighed into a spread and values spread over classes. Sessions are written as short texts,
 * which `sections` turns into objects for `mergeSessions` and `splitDays`; the merged ones are
 * turned back into text, so that a failing case reads as clock times. No state passes from one
 * test to the next.
 */
import { describe, expect, test } from 'vitest'
import { alignDays, alignSeries, Timeline, type TimedPrice } from './align'
import { classCount, histogram } from './histogram'
import { joinPages } from './joinPages'
import { mergeSessions, splitDays } from './mergeSessions'
import { plainWeights, priceOfDay, rateAt, spreadValue } from './spread'

const sections = (text: string) =>
  text.split(' ').map((each) => {
    const [open_time, close_time] = each.split('-').map(Number) as [number, number]
    return { open_time, close_time }
  })

const METALS = '2100-230 900-1015 1030-1130 1330-1500'
const BEANS = '2100-2300 900-1015 1030-1130 1330-1500'
const SHARES = '930-1130 1300-1500'

// A row holds both session texts, the minutes by which the second clock is ahead, then the
// expected union and intersection. At 60 minutes ahead, 900-1130 becomes 800-1030 and 1230-1500
// becomes 1130-1400. The ends that touch at 1130 fuse into 800-1500 in the union but add nothing
// to the intersection.
test.each([
  [METALS, SHARES, 0, '2100-230 900-1130 1300-1500', '930-1015 1030-1130 1330-1500'],
  [METALS, BEANS, 0, METALS, BEANS],
  [`${SHARES} 1505-1530`, SHARES, 0, SHARES, SHARES],
  [SHARES, '900-1130 1230-1500', 60, '800-1500', '930-1030 1300-1400'],
  // The night of another zone keeps its close behind its opening.
  [BEANS, '30-300 1000-1200', 60, '2100-2300 2330-200 900-1130 1330-1500', '900-1015 1030-1100'],
  [METALS, '930-1600', -780, '2100-500 900-1015 1030-1130 1330-1500', '2230-230'],
  [METALS, '600-500', 0, '2100-500 600-2100', METALS],
  [SHARES, '930-1600', -780, `${SHARES} 2230-500`, ''],
])('sessions %s with %s, %i minutes ahead', (first, second, ahead, union, intersection) => {
  const merged = (timeline: number) =>
    mergeSessions(sections(first), sections(second), timeline, ahead)
      .map(({ open_time, close_time }) => `${open_time}-${close_time}`)
      .join(' ')
  // Sessions come in trading order, not clock order. 930-1600 at -780 is 2230-500: beside metals,
  // whose day ends at 2100, it folds back into the night before, while beside shares it stays
  // behind the afternoon. No common session gives an empty text.
  expect([merged(Timeline.Union), merged(Timeline.Intersection)]).toEqual([union, intersection])
})

test('a day without its night session is a day of its own', () => {
  // The step from 2359 to 0 splits nothing, as the minute of the trading day goes on growing
  // through midnight. 901 after 1500 falls from 555 to 331 and opens the second day.
  const days = [
    [2101, 2359, 0, 230, 901, 1500],
    [901, 1500],
    [2100, 2101],
  ]
  expect(splitDays(days.flat(), sections(METALS), (time) => time)).toEqual(days)
})

describe('two series on one line', () => {
  const series = (times: number[], base: number) =>
    times.map((time, i): TimedPrice => [time, base + i])

  test.each([
    ['within a morning', [931, 932, 933, 934]],
    ['across midnight', [202612242358, 202612242359, 202612250000, 202612250001]],
  ])('%s', (_name, times) => {
    // The first leg lacks `c` and the second lacks `b`. In the union each carries its last price
    // over its gap: 20 still holds at `b`, and 11 at `c`.
    const [a, b, c, d] = times as [number, number, number, number]
    const legs = [series([a, b, d], 10), series([a, c, d], 20)] as const
    const union = [
      [a, 10, 20],
      [b, 11, 20],
      [c, 11, 21],
      [d, 12, 22],
    ]
    expect(alignSeries(...legs, Timeline.Union)).toEqual(union)
    expect(alignSeries(...legs, Timeline.Intersection)).toEqual([union[0], union[3]])
  })

  test('one that begins later stands at its first price by minutes, and has no days before', () => {
    const legs = [series([1, 2], 10), series([2], 20)] as const
    expect(alignSeries(...legs, Timeline.Union)[0]).toEqual([1, 10, 20])
    expect(alignDays(...legs, Timeline.Union)).toEqual([[2, 11, 20]])
  })

  test('there are no pairs with a series that is empty', () => {
    expect(alignSeries(series([1], 10), [], Timeline.Union)).toEqual([])
  })
})

test('pages that share a date hold it once', () => {
  const pages = [
    ['2b', '3b'],
    ['1a', '2a'],
  ]
  // The number is the time and the letter names the page. `2a` replaces `2b` because its page
  // stands later in the list, not because of its letter.
  expect(joinPages(pages, (bar) => parseInt(bar))).toEqual(['1a', '2a', '3b'])
})

test('the formula weighs both legs, and divides by 1 in place of 0', () => {
  const weights = { multiW: 2, multiC: 10, shortW: 3, shortC: -20 }
  // The long leg is 100 * 2 + 10 = 210 and the short one 30 * 3 - 20 = 70, hence 140 as a
  // difference and 3 as a ratio.
  expect(spreadValue({ ...weights, calculateType: 1 }, 100, 30)).toBe(140)
  expect(spreadValue({ ...weights, calculateType: 2 }, 100, 30)).toBe(3)
  expect(spreadValue({ ...plainWeights, calculateType: 2 }, 100, 0)).toBe(100)
  // A settlement of 0 counts as none, so the last case falls back to the close.
  expect([priceOfDay(0, 5, 6), priceOfDay(1, 5, 6), priceOfDay(1, 5, 0)]).toEqual([5, 6, 5])
})

test('a date without a rate takes the nearest earlier one', () => {
  const rates: TimedPrice[] = [
    [10, 7.1],
    [13, 7.3],
  ]
  expect([9, 10, 12, 14].map((date) => rateAt(rates, date))).toEqual([7.1, 7.1, 7.1, 7.3])
  expect(rateAt([], 10)).toBe(1)
})

describe('histogram', () => {
  test('counts of classes let both ends be written', () => {
    expect([0, 2, 5, 6, 9, 10].map(classCount)).toEqual([5, 5, 5, 9, 9, 13])
  })

  test('a value counts in the highest class that does not begin above it', () => {
    // 40 steps of 0.01 would be 1.25 pixels thick, so 50 / (8 + 2) = 5 classes of width 0.1 are
    // taken. (0.3 - 0.1) / 0.1 comes out just below 2 in floating point; without the small
    // addition in `histogram`, 0.3 would drop into the class of 0.20.
    const classes = histogram([0.1, 0.19, 0.3, 0.3, 0.5], 2, 50)
    expect(classes.map(({ bound, count }) => [bound.toFixed(2), count])).toEqual([
      ['0.10', 2],
      ['0.20', 0],
      ['0.30', 2],
      ['0.40', 0],
      ['0.50', 1],
    ])
  })

  test('equal values fall into one class, with room around it where there is some', () => {
    // Room for 156 / 26 = 6 classes gives a margin of three steps on both sides, hence the start
    // at 49.97. `classCount` raises 6 to 9, and the value lands in the middle one.
    const classes = histogram([50, 50], 2, 6 * 26)
    expect(classes.map(({ count }) => count)).toEqual([0, 0, 0, 0, 2, 0, 0, 0, 0])
    expect(classes[0]!.bound).toBeCloseTo(49.97)
    // Negative room counts as 0 and leaves no margin, so the width is 0 and the single class is
    // returned before anything is divided by it.
    expect(histogram([50, 50], 2, -10)).toEqual([{ bound: 50, count: 2 }])
  })
})
