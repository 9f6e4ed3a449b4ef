import type { REDarorContainer } from '../container/redarorContainer'
import { PriceCursorFormat, type CursorTimeFormat } from '../cursor/formats'
import { FormatDateString, FormatTimeString } from '../format/times'
import { FormatValueString } from '../format/values'
import type { DaySubject } from './daySubject'
import { tradeStoodFor } from './minuteLines'
import { VolumeAxisSplitOperator } from './volumeAxis'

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

/** A price on the left and its change on the right, like the axis. */
export class MinuteCursorValueFormat extends PriceCursorFormat {
  override Operator(chart: REDarorContainer): boolean {
    this.RValue = typeof this.Value === 'number' ? this.rightText(this.Value, chart) : null
    return super.Operator(chart)
  }

  private rightText(value: number, { subject, Frame }: REDarorContainer): string | null {
    const { base } = subject
    const axis = Frame.SubFrame[this.FrameID]?.Frame.YSplitOperator
    if (axis instanceof VolumeAxisSplitOperator) return axis.rightTextOf(value)
    if (this.FrameID !== 0 || !base || this.RightTextFormat === 1) return null
    return `${FormatValueString(((value - base) / Math.abs(base)) * 100, 2)}%`
  }
}
