import type { FlowItem } from '@/chart_engine'
import {
  minuteIndex,
  minutesPassed,
  timeAfter,
  tradingDay,
  type TradeSection,
  type TradingDay,
} from '@/dictionaries/time/sessions'

/** The net value of a channel (0 or 1) at a time of day (HHMM). */
export interface ChannelValue {
  channel: number
  time: number
  value: number
}

/** The flows of both channels through a day: a point for the opening, and one for the end of each minute. */
export class FlowDay {
  readonly points: FlowItem[] = []
  private readonly day: TradingDay
  /** Nothing has flowed through a channel before its first value. */
  private latest = [0, 0]

  /** In the history a time is the end of its minute. */
  constructor(sections: readonly TradeSection[], history: readonly ChannelValue[]) {
    this.day = tradingDay(sections)
    const byMinute = history.map((each) => [minutesPassed(this.day, each.time), each] as const)
    for (const [minute, each] of byMinute.sort(([a], [b]) => a - b)) this.put(minute, each)
  }

  /** Before anything has flowed, the day stands at its opening. */
  open() {
    if (!this.points.length) this.put(0, { channel: 0, value: 0 })
  }

  /** Takes over what quotes have told another picture of the same day since the history's end. */
  continue({ points }: FlowDay) {
    this.points.push(...points.slice(this.points.length))
    const { onePrice = 0, twoPrice = 0 } = this.points.at(-1) ?? {}
    this.latest = [onePrice, twoPrice]
  }

  /** Whether whole minutes are missing before a time. */
  isBehind = (time: number) => minuteIndex(this.day, time) + 1 > Math.max(1, this.points.length)

  /** A quote belongs to the minute that is going on; at a close, to the last one before. */
  push(quoted: ChannelValue) {
    this.put(minuteIndex(this.day, quoted.time) + 1, quoted)
  }

  private put(minute: number, { channel, value }: Omit<ChannelValue, 'time'>) {
    const { points, latest } = this
    if (minute < points.length - 1) return
    // Minutes without news keep the values before them.
    while (points.length < minute)
      points.push({ ...points.at(-1), time: this.timeAt(points.length) })
    latest[channel] = value
    const [onePrice = 0, twoPrice = 0] = latest
    points[minute] = {
      time: this.timeAt(minute),
      onePrice,
      twoPrice,
      allPrice: onePrice + twoPrice,
    }
  }

  private timeAt(minute: number) {
    return String(timeAfter(this.day, minute)).padStart(4, '0')
  }
}
