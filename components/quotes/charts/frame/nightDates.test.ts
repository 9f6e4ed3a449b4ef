/*
 * Runs dateNights over the same bar ends dated once by the calendar and once by the trading day,
 * and expects the calendar's dates both times, since each table entry pairs the two.
 */
import { expect, test } from 'vitest'
import { dateNights, type DatedEnd } from './nightDates'

const night = [
  { open_time: 2100, close_time: 230 },
  { open_time: 900, close_time: 1500 },
]
const aroundTheClock = [{ open_time: 600, close_time: 500 }]

/** The ends of a Thursday, a Friday and a Monday by the calendar, and the trading days that they belong to. */
const nights: [stamp: number, tradingDate: number][] = [
  [202612232130, 20261224],
  [202612240000, 20261224],
  [202612240130, 20261224],
  [202612241000, 20261224],
  [202612241500, 20261224],
  [202612242130, 20261225],
  [202612250130, 20261225],
  [202612251000, 20261225],
  [202612252130, 20261228],
  [202612260130, 20261228],
  [202612281000, 20261228],
]
/**
 * Here the hours after midnight still count for the date before: 01:00 on the 25th belongs to
 * 20261224.
 */
const longDays: typeof nights = [
  [202612242300, 20261224],
  [202612250100, 20261224],
  [202612250700, 20261225],
  [202612260100, 20261225],
  [202612280700, 20261228],
]

test.each([
  ['nights', night, nights],
  ['a day of 23 hours', aroundTheClock, longDays],
  ['an evening and its day', night, nights.slice(0, 5)],
  ['a day and the evening behind it', night, nights.slice(3, 7)],
  ['a Friday evening and its Monday', night, nights.slice(8)],
  ['days without a deal', night, [nights[3]!, nights[5]!, nights[7]!, nights[8]!, nights[10]!]],
])('%s ascend, whichever way they were dated', (_, sections, ends) => {
  // A stamp is YYYYMMDDHHMM: 202612232130 splits into the date 20261223 and the time 2130.
  const byCalendar = ends.map(([stamp]) => Math.floor(stamp / 10_000))
  const byTradingDay = ends.map(([, date]) => date)
  for (const dates of [byCalendar, byTradingDay]) {
    const bars: DatedEnd[] = ends.map(([stamp], i) => ({ date: dates[i]!, time: stamp % 10_000 }))
    dateNights(bars, sections)
    expect(bars.map(({ date }) => date)).toEqual(byCalendar)
    // A servedDate is set only on a bar whose date changed, so the fallback gives back the dates
    // that went in.
    expect(bars.map(({ date, servedDate }) => servedDate ?? date)).toEqual(dates)
  }
})
