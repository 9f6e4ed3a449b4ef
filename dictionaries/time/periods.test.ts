/*
 * Checks bars and trading minutes against sessions with lunch breaks, nights past midnight and a
 * whole day round the clock. Times are HHMM; `at` lengthens them to the timestamps that the bar
 * functions take.
 */
import { describe, expect, it } from 'vitest'
import {
  checkIsInTradeTime,
  getNextPeriodTimeStamp,
  isUpdateLastData,
  minuteToEndDiff,
  translateTimezone,
} from './periods'

const sections = (...times: [number, number][]) =>
  times.map(([open_time, close_time]) => ({ open_time, close_time }))

const shares = sections([930, 1130], [1300, 1500])
const metals = sections([2100, 230], [900, 1015], [1030, 1130], [1330, 1500])
/**
 * 2630 is 0230 of the next morning, counted on past 2400.
 */
const overnight = sections([900, 1700], [2100, 2630])
const currencies = sections([0, 2400])

/** HHMM → HHMMSSmmm */
const at = (time: number) => time * 100_000

describe('the end of the bar that holds a record', () => {
  // Periods are codes, not minutes: 2 stands for 5 minutes, 13 for 120 and 14 for 240. A closing
  // time such as 1130 still belongs to the bar that ends there. Code 6 has no minutes, which gives
  // 0.
  it.each([
    [930, 2, 935],
    [958, 2, 1000],
    [1459, 5, 1500],
    [1130, 1, 1130],
    [1500, 4, 1500],
    [1000, 13, 1130],
    [1000, 14, 1500],
    // Outside of share hours, the clock decides.
    [929, 1, 930],
    [2214, 3, 2215],
    [2359, 1, 2400],
    [1000, 6, 0],
  ])('%d in period %d: %d', (time, period, end) => {
    expect(getNextPeriodTimeStamp(at(time), period)).toBe(end)
  })

  it('follows the sections of the security', () => {
    expect(getNextPeriodTimeStamp(at(2330), 5, metals)).toBe(2400)
    // The night fills 330 trading minutes, so the hourly bar that begins at 930 holds 45 of them
    // before the break at 1015 and its last 15 after 1030.
    expect(getNextPeriodTimeStamp(at(1010), 5, metals)).toBe(1045)
  })
})

describe('what a record does to a series', () => {
  // The last column is 0 for update, 1 for append and 2 for ignore. Rows without sections compare
  // the bar times alone, and their timestamp has no effect. An empty series gives NaN, which is
  // neither 0 nor above it and so ends as ignore. After midnight a new date only updates a day
  // bar, while a minute bar is still appended.
  it.each([
    ['the same minute', '0931', '0931', 930, undefined, 0],
    ['the next minute', '0931', '0932', 931, undefined, 1],
    ['an earlier minute', '0932', '0931', 930, undefined, 2],
    ['an empty series', undefined, '0931', 930, undefined, 2],
    ['a record in the lunch break', 20240105, 20240108, 1200, shares, 2],
    ['a new day', 20240105, 20240108, 930, shares, 1],
    ['the next date after midnight, same trading day', 20240105, 20240106, 30, overnight, 0],
    ['the same with a time part', 202401050000, 202401060000, 30, overnight, 0],
    ['a minute bar after midnight', 202401060030, 202401060031, 30, overnight, 1],
    ['the morning after the night session', 202401080230, 202401080901, 900, metals, 1],
    ['the first minute after midnight', '2400', '0001', 0, metals, 1],
    ['the last minute around the clock', '2359', '2400', 2359, currencies, 1],
  ])('%s', (_, last, next, time, sections, change) => {
    expect(isUpdateLastData(last, next, at(time), sections)).toBe(change)
  })
})

it('counts the trading minutes that are left', () => {
  expect(minuteToEndDiff(1400, shares)).toBe(60)
  expect(minuteToEndDiff('1030', shares, '1330')).toBe(90)
  expect(minuteToEndDiff(0, shares)).toBe(0)
  // Metals trade at midnight, so 0 is a real time here: 180 of 555 minutes have passed. For shares
  // it means that there is no time yet.
  expect(minuteToEndDiff(0, metals)).toBe(375)
  expect(minuteToEndDiff(2200, metals, 930)).toBe(300)
})

it('accepts times of a session on both sides of midnight', () => {
  for (const night of [sections([2100, 230]), sections([2100, 2630])]) {
    expect(['2130', '0100', '0230'].every((time) => checkIsInTradeTime(night, time))).toBe(true)
    expect(checkIsInTradeTime(night, '0231')).toBe(false)
  }
})

it('moves sections to another time zone', () => {
  const moved = sections([2130, 2300])
  // This must run before the move, which changes the same objects in place.
  expect(translateTimezone(moved, false, 540)).toEqual(sections([2130, 2300]))
  expect(translateTimezone(moved, true, 540)).toBe(moved)
  // 2300 moves to minute 1440 and stays 2400, because only results below 0 are wrapped.
  expect(moved).toEqual([{ open_time: 2230, close_time: 2400, open_min: 1350, close_min: 1440 }])
})
