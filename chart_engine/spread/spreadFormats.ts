/*
 * Writes the cursor's labels for both axes of a spread. The fields are filled first, then Operator
 * makes the text and answers whether there is a label; after false, Text still holds what it held
 * before.
 */
import { toFixed } from '@/dictionaries/format/numbers'
import { CursorValueFormat, type CursorTimeFormat } from '../cursor/formats'
import { FormatDateString, FormatTimeString } from '../format/times'
import { FormatValueString } from '../format/values'
import type { Subject } from '../data/subject'
import { SpreadChartType, type SpreadChart, type SpreadPoint } from './spreadChart'

/** The value axis: the spread in the first window, changes in percent in the second. */
export class SpreadCursorValueFormat extends CursorValueFormat {
  Operator({ Px_precision, LanguageID }: Pick<Subject, 'Px_precision' | 'LanguageID'>): boolean {
    // A string is passed on in any window. A number is written only in the second one, with the
    // decimals of the spread: 7 becomes 7.000 at three.
    this.RText = typeof this.RValue === 'string' ? this.RValue : null
    this.RExtendText = []
    // Zero gives no label, the same as null or NaN.
    if (!this.Value) return false
    const decimals = Px_precision ?? 2
    if (this.FrameID === 0) {
      this.Text = toFixed(this.Value, decimals)
    } else if (this.FrameID === 1) {
      this.Text = `${FormatValueString(this.Value, 2, LanguageID)}%`
      if (typeof this.RValue === 'number') this.RText = FormatValueString(this.RValue, decimals)
    } else this.Text = FormatValueString(this.Value, decimals)
    return true
  }
}

/** The time axis: the time of an intraday spread, the date of a daily one. */
export class SpreadCursorTimeFormat implements CursorTimeFormat {
  Value: number | null | undefined
  Text = ''

  constructor(
    private readonly chart: Pick<SpreadChart, 'ChartType' | 'viewport'> & {
      SpreadData: readonly Pick<SpreadPoint, 'Time'>[]
    },
  ) {}

  Operator(): boolean {
    if (this.Value === null || this.Value === undefined || isNaN(this.Value)) return false
    const { SpreadData: points, viewport, ChartType } = this.chart
    if (points.length === 0) return false
    // Value counts from the first visible slot, so the offset is added. Slots kept for minutes to
    // come lie past the last point and show its time.
    const index = Math.round(Math.abs(this.Value)) + viewport.offset
    const time = points[Math.min(index, points.length - 1)]!.Time
    // Intraday times carry their date in front.
    this.Text =
      ChartType === SpreadChartType.Minutes
        ? FormatTimeString(time % 10000)
        : FormatDateString(time)
    return true
  }
}
