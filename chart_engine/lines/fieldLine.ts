import type { KLineFrame } from '../frame/klineFrame'
import { barGeometry } from '../paint/barGeometry'
import { drawLine } from '../paint/line'
import { rangeOf, visibleSpan } from '../paint/range'
import { GetDevicePixelRatio } from '../pixel'
import { ChartStyleResource as style } from '../style/resource'
import type { ChartPainter, Pen, PriceBar, SlotRange, ValueRange, ValueSeries } from '../types'

/** A day with the value of each line under the line's own name. */
export type LineBar = PriceBar & { [line: string]: unknown }

/** A day without a value lies on the way between its neighbours: a rarely quoted price is still a line. */
function bridgedValues(bars: readonly LineBar[], field: string): Float64Array {
  const values = new Float64Array(bars.length).fill(NaN)
  let known = -1
  bars.forEach((bar, i) => {
    const value = bar[field]
    if (typeof value !== 'number') return
    values[i] = value
    for (let gap = known + 1; known >= 0 && gap < i; gap++)
      values[gap] = values[known]! + ((value - values[known]!) * (gap - known)) / (i - known)
    known = i
  })
  return values
}

/** One field of the bars, as a line. */
export class FieldLine implements ChartPainter {
  readonly ClassName = 'ChartFieldLine'
  Name = 'Field-Line'
  Data: ValueSeries | null = null
  IsShow = true
  /** A colour, or a style variable. */
  Color = ''
  /** The newest value bends the line back to the last one before it, however far away that is. */
  private bend: number | undefined

  constructor(
    public ChartFrame: KLineFrame,
    readonly LineName: string,
  ) {}

  bind(bars: readonly LineBar[]): void {
    const { viewport } = this.ChartFrame
    const Data = bridgedValues(bars, this.LineName)
    this.bend = Data[bars.length - 2]
    this.Data = {
      Data,
      get DataOffset() {
        return viewport.offset
      },
    }
  }

  Draw(pen: Pen, slots: SlotRange): void {
    if (!this.Data) return
    const values = this.Data.Data
    const geometry = barGeometry(this.ChartFrame, values.length, slots)
    const color = this.Color.startsWith('--') ? style.ColorOf(this.Color) : this.Color
    drawLine(pen, values, geometry, color, GetDevicePixelRatio())
  }

  RestKey(): string {
    return String(this.bend)
  }

  GetMaxMin(): ValueRange | null {
    const values = this.Data?.Data ?? []
    return rangeOf(...visibleSpan(this.ChartFrame.viewport, values.length), values)
  }
}
