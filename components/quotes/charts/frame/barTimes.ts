import { AddDays, weekdayBefore } from '@/dictionaries/time/ranges'
import {
  isNightMinute,
  minuteIndex,
  minutesAtEnd,
  minutesToTime,
  tradingDay,
  type TradeSection,
  type TradingDay,
} from '@/dictionaries/time/sessions'

const DAY = 1440
const dateOf = (minute: number) => Math.floor(minute / DAY)

/** Tells the parts of a trading day when they end: by the calendar and the clock, as servers write it. */
export class BarTimes {
  readonly day: TradingDay

  constructor(
    sections: readonly TradeSection[],
    /** Trading minutes of a part. */
    private readonly length: number,
  ) {
    this.day = tradingDay(sections)
  }

  /** How many whole parts lie between two that end at these times, of one day or over the night between two. */
  partsBetween(end: number, later: number): number {
    const { day, length } = this
    const [from, to] = [end, later].map((time) => Math.ceil(minutesAtEnd(day, time) / length))
    const all = Math.ceil(day.minutes / length)
    return (to! - from! - 1 + all) % all
  }

  /** The end of the part that holds a time. */
  endOf(time: number, tradingDate: number) {
    return this.endAt(minuteIndex(this.day, time), tradingDate)
  }

  /** The end of the part that holds a trading minute, counted from 0. */
  endAt(index: number, tradingDate: number) {
    const { day, length } = this
    const passed = Math.min((Math.floor(index / length) + 1) * length, day.minutes)
    const span = day.spans.findLast(({ before }) => before < passed)!
    const end = span.open + passed - span.before
    // No night leads over a holiday, only over a weekend.
    const [first, from] = isNightMinute(day, passed - 1)
      ? [weekdayBefore(tradingDate), span.open]
      : [tradingDate, day.spans.at(-1)!.open]
    return { date: AddDays(first, dateOf(end) - dateOf(from)), time: minutesToTime(end % DAY) }
  }
}
