/**
 * The session clock: where a time of day stands on a security's trading day.
 *
 * A trading day is a list of sections in the order in which they are traded. It may begin on the
 * evening before, and a section may run past midnight, written as 2100–230 or as 2100–2630.
 * Everything here counts trading minutes: breaks take no time.
 */

/** Times are HHMM numbers: half past nine is 930. */
export interface TradeSection {
  open_time: number
  close_time: number
  /** Opening and close as minutes after midnight. */
  open_min?: number
  close_min?: number
}

interface Span {
  /** Minutes after the midnight before the day's first opening. */
  open: number
  close: number
  /** Trading minutes of the sections before this one. */
  before: number
  /** Times from here on belong to this section; an auction belongs to the opening that it sets. */
  from: number
}

export interface TradingDay {
  readonly spans: readonly Span[]
  /** Trading minutes of the whole day. */
  readonly minutes: number
}

const DAY = 1440
/** Nothing is quoted in a shorter break; in a longer one, the next opening has its own auction. */
const LONGEST_MIDDAY_BREAK = 240

export const shareSections: readonly TradeSection[] = [
  { open_time: 930, close_time: 1130, open_min: 570, close_min: 690 },
  { open_time: 1300, close_time: 1500, open_min: 780, close_min: 900 },
]

/** 930 → 570, 2630 → 1590. */
export const timeToMinutes = (time: number) => Math.floor(time / 100) * 60 + (time % 100)

/** 570 → 930, 1590 → 2630. */
export const minutesToTime = (minutes: number) => Math.floor(minutes / 60) * 100 + (minutes % 60)

/** Lays the sections out on one line of minutes, each behind the one before. */
export function tradingDay(sections: readonly TradeSection[]): TradingDay {
  const spans: Span[] = []
  let minutes = 0
  let end = 0
  for (const section of sections) {
    let open = timeToMinutes(section.open_time)
    let close = timeToMinutes(section.close_time)
    // 800–800 is the whole clock, from eight to eight.
    if (close <= open) close += DAY
    while (open < end) {
      open += DAY
      close += DAY
    }
    const pause = open - end
    const from = pause > LONGEST_MIDDAY_BREAK ? open - Math.floor(pause / 2) : open
    spans.push({ open, close, before: minutes, from })
    minutes += close - open
    end = close
  }
  const first = spans[0]
  if (first) first.from = first.open - Math.max(0, Math.floor((first.open + DAY - end) / 2))
  return { spans, minutes }
}

/** Brings a time of day onto the day's line of minutes. */
function onDay(day: TradingDay, time: number): number {
  const start = day.spans[0]?.from ?? 0
  const minutes = (timeToMinutes(time) - start) % DAY
  return start + (minutes < 0 ? minutes + DAY : minutes)
}

function spanOf(day: TradingDay, minute: number): Span | undefined {
  for (let i = day.spans.length - 1; i > 0; i--) {
    if (day.spans[i]!.from <= minute) return day.spans[i]
  }
  return day.spans[0]
}

/** Whether a section holds the time; opening and closing minute both count. */
export function isTradingTime(day: TradingDay, time: number): boolean {
  const minute = onDay(day, time)
  return day.spans.some(({ open, close }) => open <= minute && minute <= close)
}

/**
 * The index of a time among the day's trading minutes, from 0 for the first one. A time on a close
 * or in the break behind it belongs to the last minute before; an auction to the first one after.
 */
export function minuteIndex(day: TradingDay, time: number): number {
  const minute = onDay(day, time)
  const span = spanOf(day, minute)
  if (!span) return 0
  const last = span.close - span.open - 1
  return span.before + Math.max(0, Math.min(minute - span.open, last))
}

/**
 * The time of day at which so many trading minutes have passed; 0 gives the opening. Where a
 * break follows, it is the close before it. Midnight as an end is 2400, so it sorts behind 2359.
 */
export function timeAfter(day: TradingDay, minutes: number): number {
  let span = day.spans[0]
  if (!span) return 0
  for (const next of day.spans) {
    if (next.before >= minutes) break
    span = next
  }
  const minute = Math.min(span.open + Math.max(0, minutes - span.before), span.close)
  return minutesToTime(minutes > 0 && minute % DAY === 0 ? DAY : minute % DAY)
}

/** The trading minutes that have passed at a time: 0 at the opening, all of them at the close. */
export function minutesPassed(day: TradingDay, time: number): number {
  const minute = onDay(day, time)
  const span = spanOf(day, minute)
  if (!span) return 0
  return span.before + Math.max(0, Math.min(minute, span.close) - span.open)
}

/** As `minutesPassed`, for a time that ends something: around the clock, the opening is also the close. */
export function minutesAtEnd(day: TradingDay, time: number): number {
  const passed = minutesPassed(day, time)
  return passed === 0 && day.minutes === DAY ? DAY : passed
}

/** The trading minutes between two times of one day, 0 when the second is not the later one. */
export const minutesBetween = (day: TradingDay, from: number, to: number) =>
  Math.max(0, minutesAtEnd(day, to) - minutesPassed(day, from))

/** Whether a trading minute, counted from 0, is of a section that was opened on the evening before. */
export function isNightMinute({ spans }: TradingDay, index: number): boolean {
  const span = spans.findLast(({ before }) => before <= index)
  return span !== undefined && Math.floor(span.open / DAY) < Math.floor(spans.at(-1)!.open / DAY)
}

/** Whether a section that holds the minute was opened on the date before. */
const runsPastMidnight = ({ open, close }: Span, minute: number) =>
  Math.floor(open / DAY) < Math.floor(minute / DAY) && minute <= close

/** Whether the time belongs to a session of the evening before. */
export function isNightTrading(day: TradingDay, time: number): boolean {
  const minute = onDay(day, time)
  return day.spans.some((span) => runsPastMidnight(span, minute))
}

/** Whether the day ends past midnight and the time lies there, on the next date. */
export function isPastMidnight(day: TradingDay, time: number): boolean {
  const last = day.spans.at(-1)
  return last !== undefined && runsPastMidnight(last, onDay(day, time))
}

/**
 * The end of the bar that holds a time. Bars of any length follow one another from the day's
 * opening on, through all breaks; the last one ends with the day.
 */
export function barEnd(day: TradingDay, time: number, length: number): number {
  const bar = Math.floor(minuteIndex(day, time) / length) + 1
  return timeAfter(day, Math.min(bar * length, day.minutes))
}
