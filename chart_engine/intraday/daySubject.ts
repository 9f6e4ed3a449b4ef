import { Subject } from '../data/subject'
import type { ValueRange } from '../types'
import { MinuteCoordinateStore } from './minuteCoordinate'
import type { TickAxis } from './tickAxis'

/** One day of a chart with several. */
export interface ShownDay {
  date: number | string
  /** Points that the day takes. */
  count: number
}

/** The subject of an intraday chart: one trading day, or several side by side. */
export class DaySubject extends Subject {
  /** The sections of a day, and its time axis. */
  readonly coordinate = new MinuteCoordinateStore()
  /** The call auction stands before the first minute. */
  IsBeforeData = false
  /** The days on screen, the oldest one first. */
  days: readonly ShownDay[] = []
  /** The time axis of a chart in which each point is a trade. */
  ticks: TickAxis | null = null
  /** The highest and the lowest price of the days, also where the points don't show them. */
  range: ValueRange | null = null
  /** The range that the price may not leave. */
  LimitPrice: ValueRange | null = null

  /** Times are told with their dates. */
  hasDates = false

  constructor(known: Partial<Pick<DaySubject, 'IsTick' | 'hasDates'>> = {}) {
    super()
    Object.assign(this, known)
  }
}
