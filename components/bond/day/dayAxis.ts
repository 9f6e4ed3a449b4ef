import {
  minutesPassed,
  minutesToTime,
  timeAfter,
  timeToMinutes,
  type TradingDay,
} from '@/dictionaries/time/sessions'

/** A trading day from its first opening to its last close, in minutes along a plot. */
export interface DayAxis {
  min: number
  max: number
  /** Minutes between labels. */
  interval: number
  /** A minute has one point, its last. */
  isByMinute: boolean
  /** Where a time (HHMMSS) stands; nowhere outside of the day. */
  positionOf(time: number): number | undefined
  /** HHMM */
  timeAt(position: number): number
}

export const minuteOf = (time: number) => Math.floor(time / 100)

/** The clock runs on through the breaks. */
export function clockAxis({ spans }: TradingDay): DayAxis {
  const [min = 0, max = 0] = [spans[0]?.open, spans.at(-1)?.close]
  return {
    min,
    max,
    interval: 120,
    isByMinute: false,
    positionOf(time) {
      const minute = timeToMinutes(minuteOf(time))
      return min <= minute && minute <= max ? Math.min(minute + (time % 100) / 60, max) : undefined
    },
    timeAt: (position) => minutesToTime(Math.floor(position)),
  }
}

/** Trading minutes alone: the opening after a break shares its position with the close before it, and gives way. */
export const minuteAxis = (day: TradingDay): DayAxis => ({
  min: 0,
  max: day.minutes,
  interval: 60,
  isByMinute: true,
  positionOf(time) {
    const position = minutesPassed(day, minuteOf(time))
    return timeAfter(day, position) === minuteOf(time) ? position : undefined
  },
  timeAt: (position) => timeAfter(day, Math.round(position)),
})
