import { minutesAtEnd, type TradeSection } from '@/dictionaries/time/sessions'
import { BarTimes } from './barTimes'

/** The end of some minutes. */
export interface DatedEnd {
  /** YYYYMMDD */
  date: number
  /** HHMM */
  time: number
  /** The date under which its server knows it, where that is not the calendar's. */
  servedDate?: number
}

/** A Wednesday: a night before it and one behind it lie on the next dates. */
const MIDWEEK = 20260107

/**
 * Whether minutes bear the date of their trading day also where that is not the calendar's. Neighbours on both sides of
 * such a night tell: on one date, the evening comes after its day by the calendar, and before it by the trading day.
 */
function areDatedByTradingDay(bars: readonly DatedEnd[], times: BarTimes): boolean {
  let isLikely: boolean | undefined
  const placeOf = ({ time }: DatedEnd) => minutesAtEnd(times.day, time) - 1
  const dateOf = (place: number) => times.endAt(place, MIDWEEK).date
  for (let i = bars.length - 1; i > 0; i--) {
    const [from, to] = [placeOf(bars[i - 1]!), placeOf(bars[i]!)]
    if (dateOf(from) === dateOf(to)) continue
    if (bars[i - 1]!.date === bars[i]!.date) return from < to
    // Days without a deal may lie between two dates.
    isLikely ??= from > to
  }
  return isLikely ?? false
}

/** Dates the minutes of nights by the calendar, in which they ascend. Some servers do so, others go by the trading day. */
export function dateNights(bars: readonly DatedEnd[], sections: readonly TradeSection[]): void {
  const times = new BarTimes(sections, 1)
  const { day } = times
  if (!day.minutes) return
  const [opening, close] = [0, day.minutes - 1].map((place) => times.endAt(place, MIDWEEK).date)
  if (opening === close || !areDatedByTradingDay(bars, times)) return
  for (const bar of bars) {
    const { date } = times.endAt(minutesAtEnd(day, bar.time) - 1, bar.date)
    if (date !== bar.date) Object.assign(bar, { date, servedDate: bar.date })
  }
}
