import type { REDarorContainer } from '../container/redarorContainer'
import { IsMinutePeriod, IsSecondPeriod } from '../constants/periods'
import { FormatDateString, FormatTimeString } from '../format/times'
import type { Subject } from '../data/subject'

/** Turns what the cursor points at into the label on the time axis. */
export interface CursorTimeFormat {
  /** The cursor's position in slots. */
  Value: number | null | undefined
  Text: string
  /** False where there is nothing to write. */
  Operator(): boolean
}

/** Turns what the cursor points at into the labels on the value axes. */
export abstract class CursorValueFormat {
  Value: number | null | undefined
  Text = ''
  /** The window in which the cursor is. */
  FrameID = 0
  /** The right axis: a value, or a text that is written as it is. */
  RValue: number | string | null = null
  RText: string | null = null
  /** 1 writes the value on the right axis too, instead of its change. */
  RightTextFormat = 0
  RExtendText: string[] = []

  abstract Operator(container: REDarorContainer): boolean
}

/** Writes what the axis beside the cursor would. */
export class AxisCursorFormat extends CursorValueFormat {
  Operator({ Frame }: Pick<REDarorContainer, 'Frame'>): boolean {
    const axis = Frame.SubFrame[this.FrameID]?.Frame.YSplitOperator
    if (!axis || typeof this.Value !== 'number' || isNaN(this.Value)) return false
    const [text, right = null] = axis.textsAt(this.Value)
    this.Text = text
    this.RText = this.FrameID === 0 && this.RightTextFormat === 1 ? null : right
    return true
  }
}

/** "2024-03-15", in minute periods with the time. */
export class KLineCursorTimeFormat implements CursorTimeFormat {
  Value: number | null | undefined
  Text = ''

  constructor(private readonly subject: Pick<Subject, 'series'>) {}

  Operator(): boolean {
    const { series } = this.subject
    if (!series?.length || this.Value === null || this.Value === undefined) return false
    const index = series.viewport.offset + Math.floor(this.Value)
    const bar = series.Data[Math.min(Math.max(0, index), series.length - 1)]!
    this.Text = barTimeText(bar, series.Period)
    return true
  }
}

export function barTimeText(bar: { Date: number; Time?: number }, period: number): string {
  const date = FormatDateString(bar.Date)
  if (IsSecondPeriod(period)) return `${date} ${FormatTimeString(bar.Time, 'HH:MM:SS')}`
  return IsMinutePeriod(period, true) ? `${date} ${FormatTimeString(bar.Time, 'HH:MM')}` : date
}
