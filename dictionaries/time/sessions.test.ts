/*
 * Checks the session clock against trading days of different shape: with a midday break, with a
 * section past midnight, and around the whole clock. The days are built once from pairs of opening
 * and close, and all tests share them, since the functions under test only read them. Expected
 * indexes count trading minutes from 0, so a day of 240 minutes ends at index 239.
 */
import { describe, expect, it } from 'vitest'
import {
  barEnd,
  isTradingTime,
  minuteIndex,
  minutesBetween,
  timeAfter,
  tradingDay,
  type TradingDay,
} from './sessions'

const day = (...sections: [number, number][]) =>
  tradingDay(sections.map(([open_time, close_time]) => ({ open_time, close_time })))

const shares = day([930, 1130], [1300, 1500])
const hongKong = day([930, 1200], [1300, 1600])
/**
 * The evening section gives 330 minutes, the others 75, 60 and 90: 555 in all, with the last index
 * 554. On the line of minutes 2100–230 is 1260–1590, and 900 moves a day on to 1980, so that it
 * lies behind the night.
 */
const metals = day([2100, 230], [900, 1015], [1030, 1130], [1330, 1500])
const metalsPast2400 = day([2100, 2630], [900, 1015], [1030, 1130], [1330, 1500])
const overnight = day([930, 1530], [2000, 2630])
const newYorkInBeijing = day([2130, 400])
const currencies = day([0, 2400])
/**
 * Equal opening and close make a section of 1440 minutes, not an empty one.
 */
const fromEightToEight = day([800, 800])

describe('the index of a time', () => {
  it.each([
    [shares, 930, 0],
    [shares, 1129, 119],
    [shares, 1130, 119],
    [shares, 1215, 119],
    [shares, 1300, 120],
    [shares, 1500, 239],
    // The auction sets the first minute, a late record is the last one.
    [shares, 915, 0],
    [shares, 1503, 239],
    [metals, 2055, 0],
    [metals, 0, 180],
    [metals, 229, 329],
    [metals, 855, 330],
    [metals, 1500, 554],
    [newYorkInBeijing, 359, 389],
    [currencies, 0, 0],
    [currencies, 2359, 1439],
    [fromEightToEight, 759, 1439],
  ])('case %#', (sections, time, index) => {
    expect(minuteIndex(sections, time)).toBe(index)
  })

  // A close of 230 is not after 2100 and gets a day added, 150 + 1440 = 1590; 2630 is 1590
  // already. Both days must therefore answer alike at any hour.
  it('does not depend on how a section past midnight is written', () => {
    for (let hour = 0; hour < 24; hour++) {
      for (const time of [hour * 100, hour * 100 + 29]) {
        expect(minuteIndex(metalsPast2400, time)).toBe(minuteIndex(metals, time))
        expect(isTradingTime(metalsPast2400, time)).toBe(isTradingTime(metals, time))
      }
    }
  })
})

it('knows trading times on both sides of midnight', () => {
  const inside = [2100, 2359, 0, 230, 1015, 1500]
  const outside = [231, 859, 1020, 1501, 2059]
  expect(inside.filter((time) => !isTradingTime(metals, time))).toEqual([])
  expect(outside.filter((time) => isTradingTime(metals, time))).toEqual([])
  expect(isTradingTime(overnight, 130)).toBe(true)
  // 1700 lies between the two sections, while 130 above is moved a day on, into the evening one.
  expect(isTradingTime(overnight, 1700)).toBe(false)
})

describe('bar ends', () => {
  /** The bar ends of all minutes of a day, each once. */
  const barEnds = (day: TradingDay, length: number) => [
    ...new Set(
      Array.from({ length: day.minutes }, (_, i) => barEnd(day, timeAfter(day, i), length)),
    ),
  ]

  // Bars count trading minutes, so one may span a break: the third Hong Kong hour is 1130–1200 and
  // 1300–1330. The last bar is cut at the day's end, as in the metals' final 15 minutes from 1445.
  it.each([
    [shares, 60, [1030, 1130, 1400, 1500]],
    [shares, 120, [1130, 1500]],
    [shares, 240, [1500]],
    [hongKong, 60, [1030, 1130, 1330, 1430, 1530, 1600]],
    [newYorkInBeijing, 60, [2230, 2330, 30, 130, 230, 330, 400]],
    [metals, 60, [2200, 2300, 2400, 100, 200, 930, 1045, 1345, 1445, 1500]],
    [metals, 240, [100, 1345, 1500]],
  ])('of a whole day, case %#', (sections, length, ends) => {
    expect(barEnds(sections, length)).toEqual(ends)
  })

  it('of a market that never closes', () => {
    expect(barEnds(fromEightToEight, 480)).toEqual([1600, 2400, 800])
    expect(barEnd(fromEightToEight, 2345, 60)).toBe(2400)
  })

  it('a time lies in the bar that ends after it; a close ends its own bar', () => {
    expect(barEnd(shares, 930, 5)).toBe(935)
    expect(barEnd(shares, 935, 5)).toBe(940)
    // The index of a close is held at the section's last minute, here 119, so the bar ends at
    // minute 120, which is 1130 again and not 1305.
    expect(barEnd(shares, 1130, 5)).toBe(1130)
    expect(barEnd(metals, 1010, 30)).toBe(1045)
    expect(barEnd(metals, 2359, 1)).toBe(2400)
    expect(barEnd(metals, 0, 1)).toBe(1)
  })
})

it('counts trading minutes through breaks and midnight', () => {
  expect(minutesBetween(shares, 1100, 1330)).toBe(60)
  expect(minutesBetween(metals, 2330, 905)).toBe(185)
  // As an end, 0 counts as all 1440 minutes of this day, less the 1380 passed at 2300. Taken as
  // the opening it would give 0.
  expect(minutesBetween(currencies, 2300, 0)).toBe(60)
  expect(timeAfter(metals, 0)).toBe(2100)
  // Minute 330 still falls on the night's close, 230; one more is the first minute after 900.
  expect(timeAfter(metals, 331)).toBe(901)
})
