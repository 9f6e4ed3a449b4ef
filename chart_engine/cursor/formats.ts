import { KLinePriceAxisSplitOperator } from '../axis/klinePriceAxis'
import { ValueAxisSplitOperator } from '../axis/valueAxis'
import type { REDarorContainer } from '../container/redarorContainer'
import { IsMinutePeriod, IsSecondPeriod } from '../constants/periods'
import { GetfloatPrecision } from '../format/precision'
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

/** The same for the value axis. */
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

/** Prices in the main window, shortened values in the others: as the axis beside the cursor has them. */
export class PriceCursorFormat extends CursorValueFormat {
  Operator(container: REDarorContainer): boolean {
    if (this.Value === null || this.Value === undefined || isNaN(this.Value)) return false
    this.Text = this.textOf(this.Value, container)
    this.RText = typeof this.RValue === 'string' ? this.RValue : null
    return true
  }

  private textOf(value: number, container: REDarorContainer): string {
    const decimals = GetfloatPrecision(container, container.Symbol)
    const axis = container.Frame.SubFrame[this.FrameID]?.Frame.YSplitOperator
    if (axis instanceof KLinePriceAxisSplitOperator) return axis.textOf(value, decimals)
    return axis instanceof ValueAxisSplitOperator ? axis.textOf(value) : value.toFixed(decimals)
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
