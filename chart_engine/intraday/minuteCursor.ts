import type { CursorTimeFormat } from '../cursor/formats'
import { FormatDateString, FormatTimeString } from '../format/times'
import type { DaySubject } from './daySubject'
import { tradeStoodFor } from './minuteLines'

/** "09:31", on tick charts with seconds, beside other days with the date. */
export class MinuteCursorTimeFormat implements CursorTimeFormat {
  Value: number | null | undefined
  Text = ''

  constructor(private readonly subject: DaySubject) {}

  Operator(): boolean {
    const { Value, subject } = this
    const { series } = subject
    if (!series?.length || Value === null || Value === undefined) return false
    // Right of the newest point there is none yet: the cursor then speaks of that one.
    const index = Math.min(series.viewport.offset + Math.floor(Value), series.length - 1)
    const point = series.Data[tradeStoodFor(series.Data, index)]!
    const hasSeconds = subject.IsTick || point.isBeforeData
    const time = FormatTimeString(point.Time, hasSeconds ? 'HH:MM:SS' : 'HH:MM')
    this.Text = subject.hasDates ? `${FormatDateString(point.Date)} ${time}` : time
    return true
  }
}
