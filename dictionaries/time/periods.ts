import {
  barEnd,
  isPastMidnight,
  isTradingTime,
  minutesAtEnd,
  minutesBetween,
  minutesPassed,
  minutesToTime,
  shareSections,
  timeToMinutes,
  type TradeSection,
  type TradingDay,
  tradingDay,
} from './sessions'

/** The minute K-line periods by their codes, with the trading minutes of a bar. */
export const barMinutes: Readonly<Partial<Record<number, number>>> = {
  1: 1,
  2: 5,
  3: 15,
  4: 30,
  5: 60,
  13: 120,
  14: 240,
}

type Sections = readonly TradeSection[]

const shareDay = tradingDay(shareSections)
const wholeDay = tradingDay([{ open_time: 0, close_time: 2400 }])

/** HHMMSSmmm → HHMM */
export const timeOf = (timestamp: number) => Math.floor(timestamp / 100_000)

/** Without sections, share hours hold; outside of them, bars follow the clock. */
function dayAt(time: number, sections?: Sections): TradingDay {
  if (sections?.length) return tradingDay(sections)
  return isTradingTime(shareDay, time) ? shareDay : wholeDay
}

/** The end (HHMM) of the bar that holds a time (HHMMSSmmm); 0 for days and longer periods. */
export function getNextPeriodTimeStamp(timestamp: number, period: number, sections?: Sections) {
  const minutes = barMinutes[period]
  if (!minutes) return 0
  const time = timeOf(timestamp)
  return barEnd(dayAt(time, sections), time, minutes)
}

/** What a record does to a series: it updates the last bar, appends one, or changes nothing. */
export const BarChange = { Update: 0, Append: 1, Ignore: 2 } as const
export type BarChange = (typeof BarChange)[keyof typeof BarChange]

/** A date (YYYYMMDD), a date and a time (YYYYMMDDHHMM), or a time alone (HHMM). */
type BarTime = number | string | undefined

function parseBarTime(value: BarTime) {
  const number = Number(value)
  if (number > 99_999_999) return { date: Math.floor(number / 10_000), time: number % 10_000 }
  return number > 9_999 ? { date: number, time: 0 } : { date: 0, time: number }
}

function changeBy(difference: number): BarChange {
  if (difference === 0) return BarChange.Update
  return difference > 0 ? BarChange.Append : BarChange.Ignore
}

/**
 * Compares the time of the last bar with that of a new one. With sections, a record from outside of
 * them changes nothing, and times of one date count by their minute of the trading day, which may have
 * begun on the evening before.
 */
export function isUpdateLastData(
  lastTime: BarTime,
  newTime: BarTime,
  timestamp?: number,
  sections?: Sections,
): BarChange {
  const last = parseBarTime(lastTime)
  const next = parseBarTime(newTime)
  if (timestamp === undefined || !sections?.length) {
    return changeBy(next.date - last.date || next.time - last.time)
  }
  const day = tradingDay(sections)
  const time = timeOf(timestamp)
  if (!isTradingTime(day, time)) return BarChange.Ignore
  const isDayBar = next.date > 0 && next.time === 0
  if (isDayBar && next.date > last.date && isPastMidnight(day, time)) return BarChange.Update
  return changeBy(
    next.date - last.date || minutesAtEnd(day, next.time) - minutesAtEnd(day, last.time),
  )
}

/** Whether a section holds the time (HHMM). */
export const checkIsInTradeTime = (sections: Sections, time: number | string) =>
  isTradingTime(tradingDay(sections), Number(time))

/** The trading minutes from a time to the end of the day, or to another time. */
export function minuteToEndDiff(
  time: number | string | undefined,
  sections: Sections | undefined,
  end?: number | string,
): number {
  if (time === undefined || time === '' || !sections?.length) return 0
  const day = tradingDay(sections)
  const from = Number(time)
  // Where nothing is traded at midnight, 0 means that there is no time yet.
  if (from === 0 && !isTradingTime(day, 0)) return 0
  return end === undefined
    ? day.minutes - minutesPassed(day, from)
    : minutesBetween(day, from, Number(end))
}

const CHINA_OFFSET = 480
const DAY = 1440

/** Moves sections in place from Chinese time to an offset in minutes east of UTC. */
export function translateTimezone<Section extends TradeSection>(
  sections: Section[],
  isWanted: boolean,
  offset: number,
): Section[] {
  if (!isWanted) return sections
  const move = (minutes: number) => {
    const moved = minutes - CHINA_OFFSET + offset
    return moved < 0 ? moved + DAY : moved
  }
  for (const section of sections) {
    section.open_min = move(section.open_min ?? timeToMinutes(section.open_time))
    section.close_min = move(section.close_min ?? timeToMinutes(section.close_time))
    section.open_time = minutesToTime(section.open_min)
    section.close_time = minutesToTime(section.close_min)
  }
  return sections
}
