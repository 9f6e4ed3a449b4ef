import { barEnd, shareSections, tradingDay, type TradeSection } from '@/dictionaries/time/sessions'
import { IsDayPeriod, IsMinutePeriod } from '../constants/periods'
import type { PriceBar } from '../types/bars'

const DAY_MS = 86_400_000

function dayNumber(date: number): number {
  return Date.UTC(Math.trunc(date / 10000), (Math.trunc(date / 100) % 100) - 1, date % 100) / DAY_MS
}

/** Weeks begin on Monday; 1 January 1970 was a Thursday. */
const weekOf = (date: number) => Math.floor((dayNumber(date) + 3) / 7)
const monthOf = (date: number) => Math.trunc(date / 100)
const yearOf = (date: number) => Math.trunc(date / 10000)

/** Bars with the same number belong together. */
const calendarPeriods: Record<number, (date: number) => number> = {
  1: weekOf,
  21: (date) => Math.floor(weekOf(date) / 2),
  2: monthOf,
  9: (date) => yearOf(date) * 4 + Math.floor(((monthOf(date) % 100) - 1) / 3),
  3: yearOf,
}

/** Whether two dates lie in the same week, month or another part of the calendar. Days and minutes are none. */
export function isSamePart(period: number, date: number, other: number): boolean {
  const partOf = calendarPeriods[period]
  return partOf !== undefined && partOf(date) === partOf(other)
}

/** Whether two dates lie in one bar. */
export const isSameBar = (period: number, date: number, other: number): boolean =>
  date === other || isSamePart(period, date, other)

const minuteLengths: Record<number, number> = { 5: 5, 6: 15, 7: 30, 8: 60, 11: 120, 12: 240 }

const CUSTOM_MINUTES = 20000
const CUSTOM_DAYS = 40000

/** Puts day bars or one-minute bars together into a longer period; other periods change nothing. */
export function buildPeriod(
  bars: readonly PriceBar[],
  period: number,
  sections: readonly TradeSection[] = shareSections,
): PriceBar[] {
  const calendar = calendarPeriods[period]
  if (calendar) return group(bars, (bar) => calendar(bar.Date))
  if (IsDayPeriod(period, false)) {
    const length = period - CUSTOM_DAYS
    return group(bars, (_, index) => Math.floor(index / length))
  }
  if (!IsMinutePeriod(period, false)) return [...bars]
  const length = minuteLengths[period] ?? period - CUSTOM_MINUTES
  const day = tradingDay(sections)
  // A minute bar carries the time at its end: the minute that it stands for began one before.
  const endOf = (bar: PriceBar) => barEnd(day, minuteBefore(bar.Time ?? 0), length)
  return group(bars, (bar) => bar.Date * 10000 + endOf(bar), endOf)
}

const minuteBefore = (time: number) => (time % 100 === 0 ? time - 41 : time - 1)

function group(
  bars: readonly PriceBar[],
  keyOf: (bar: PriceBar, index: number) => number,
  timeOf?: (bar: PriceBar) => number,
): PriceBar[] {
  const groups: PriceBar[] = []
  let lastKey = NaN
  bars.forEach((bar, index) => {
    const key = keyOf(bar, index)
    if (key === lastKey) merge(groups.at(-1)!, bar)
    else groups.push({ ...bar, ...(timeOf && { Time: timeOf(bar) }) })
    lastKey = key
  })
  return groups
}

const isPrice = (value: number | null | undefined): value is number =>
  value !== null && value !== undefined

const sum = (a: number | null | undefined, b: number | null | undefined) =>
  isPrice(a) || isPrice(b) ? (a ?? 0) + (b ?? 0) : a

/** Adds the next bar to the one that stands for all before it. */
function merge(whole: PriceBar, bar: PriceBar) {
  if (!isPrice(whole.Open)) whole.Open = bar.Open
  if (isPrice(bar.High)) whole.High = Math.max(whole.High ?? bar.High, bar.High)
  if (isPrice(bar.Low)) whole.Low = Math.min(whole.Low ?? bar.Low, bar.Low)
  if (isPrice(bar.Close)) whole.Close = bar.Close
  whole.Vol = sum(whole.Vol, bar.Vol)
  whole.Amount = sum(whole.Amount, bar.Amount)
  whole.turnoverRatio = sum(whole.turnoverRatio, bar.turnoverRatio)
  whole.Date = bar.Date
  whole.Position = bar.Position
  whole.Settlement = bar.Settlement
  // The change was that of a part.
  delete whole.Px_change
  delete whole.Increase
}
