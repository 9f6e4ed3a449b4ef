import { minuteToEndDiff } from '@/dictionaries/time/periods'
import {
  minutesAtEnd,
  minutesPassed,
  tradingDay,
  type TradeSection,
} from '@/dictionaries/time/sessions'
import type { MinuteCoordinate, MinuteLabel } from './minuteCoordinate'

interface TickDay {
  coordinate: MinuteCoordinate
  sections: readonly TradeSection[]
  /** HHMMSS of each trade. */
  times: ArrayLike<number>
  /** The share is traded at the closing price after the close. */
  hasAfterHours: boolean
  /** No more trades will come today. */
  isOver: boolean
}

export interface TickAxis {
  labels: MinuteLabel[]
  /** The trades, and one empty point for each minute still to come. */
  count: number
}

/** A day with fewer trades keeps its empty minutes, also when it is over. */
const LEAST_TICKS = 16

const toMinute = (time: number) => Math.trunc(time / 100)
const readTime = (text: string) => Number(text.replace(':', ''))

/**
 * The time axis of a chart with one point a trade: past times stand at their first trade, future ones
 * where they would stand if there was one trade a minute.
 */
export function tickAxis(day: TickDay): TickAxis {
  const { coordinate, sections, times } = day
  const rows = coordinate.Data
  const ticks = times.length
  const labelTimes = rows.map(([, , , text]) => readTime(text))
  const now = ticks > 0 ? toMinute(times[ticks - 1]!) : labelTimes[0]
  const end = labelTimes.at(-1) ?? 0
  const toEnd = minuteToEndDiff(now, sections)
  const dayPoints = rows.at(-1)?.[0] ?? 0
  const trading = tradingDay(sections)
  const passed = minutesPassed(trading, now ?? 0)
  const isAfterHours = day.hasAfterHours && (now ?? 0) >= end

  const positionOf = (time: number, row: MinuteLabel): number => {
    // Around the clock, the last label has the time of the first one.
    if (isAfterHours || minutesAtEnd(trading, time) < passed) return firstTickOf(times, time)
    const expected = ticks + minuteToEndDiff(now, sections, time)
    return ticks + toEnd < dayPoints ? Math.min(expected, row[0]) : Math.max(expected, row[0])
  }
  const isComplete = day.isOver && ticks > LEAST_TICKS
  const count = ticks + (isComplete ? 0 : toEnd)
  const labels = rows
    .map((row, i): MinuteLabel => {
      const index = i === 0 ? 0 : positionOf(labelTimes[i]!, row)
      return [Math.min(index, count - 1), 0, '', row[3]]
    })
    .filter(([index]) => index >= 0)
  return { labels, count }
}

/** The first trade within a minute, -1 when it had none. */
function firstTickOf(times: ArrayLike<number>, minute: number): number {
  // Every new trade asks for the first one of a minute, over the whole day.
  const [from, end] = [minute * 100, (minute + 1) * 100]
  for (let i = 0; i < times.length; i++) if (times[i]! >= from && times[i]! < end) return i
  return -1
}
