import { CursorValueFormat, type CursorTimeFormat } from '../cursor/formats'
import { FormatDateString, FormatTimeString } from '../format/times'
import { FormatValueString } from '../format/values'
import type { REDarorContainer } from '../container/redarorContainer'
import type { SpreadPoint } from './spreadChart'

/** The value axis: the spread in the first window, changes in percent in the second. */
export class SpreadCursorValueFormat extends CursorValueFormat {
  Operator({ Px_precision }: Pick<REDarorContainer, 'Px_precision'>): boolean {
    this.RText = typeof this.RValue === 'string' ? this.RValue : null
    this.RExtendText = []
    if (!this.Value) return false
    const decimals = Px_precision ?? 2
    if (this.FrameID === 0) {
      this.Text = this.Value.toFixed(decimals)
    } else if (this.FrameID === 1) {
      this.Text = `${FormatValueString(this.Value, 2, this.LanguageID)}%`
      if (typeof this.RValue === 'number') this.RText = FormatValueString(this.RValue, decimals)
    } else this.Text = FormatValueString(this.Value, decimals)
    return true
  }
}

/** The time axis: the time of an intraday spread, the date of a daily one. */
export class SpreadCursorTimeFormat implements CursorTimeFormat {
  Value: number | null | undefined
  Text = ''
  Data: readonly Pick<SpreadPoint, 'Time'>[] = []
  DataOffset = 0
  /** 1 intraday, else daily. */
  ChartType = 1

  Operator(): boolean {
    if (this.Value === null || this.Value === undefined || isNaN(this.Value)) return false
    if (this.Data.length === 0) return false
    const index = Math.round(Math.abs(this.Value)) + this.DataOffset
    const time = this.Data[Math.min(index, this.Data.length - 1)]!.Time
    // Intraday times carry their date in front.
    this.Text = this.ChartType === 1 ? FormatTimeString(time % 10000) : FormatDateString(time)
    return true
  }
}
