import { hairline } from '../paint/strokes'
import { ChartStyleResource as style } from '../style/resource'
import type { BarSeries, ChartPainter, Pen, PriceBar, SlotRange, ValueRange } from '../types'
import type { MinuteFrame } from './minuteFrame'

/** The volume of each point, coloured by the price against the one before. */
export class ChartMinuteVolumBar implements ChartPainter {
  readonly ClassName = 'ChartMinuteVolumBar'
  Name = 'Minute-Vol-Bar'
  Data: BarSeries | null = null
  YClose?: number
  IsShow = true
  drawType: 'Vol' | 'Amt' = 'Vol'

  constructor(public ChartFrame: MinuteFrame) {}

  private quantityOf(point: PriceBar): number {
    const { Vol, Amount } = point.Before ?? point
    return (this.drawType === 'Vol' ? Vol : Amount) ?? 0
  }

  Draw(pen: Pen, slots: SlotRange): void {
    const points = this.Data?.Data ?? []
    const { offset } = this.ChartFrame.viewport
    const start = Math.max(0, offset + slots.from)
    let lastPrice = priceBefore(points, start) ?? this.YClose ?? 0
    for (let i = start; i < Math.min(points.length, offset + slots.to); i++) {
      const point = points[i]!
      const price = (point.Before ?? point).Close ?? lastPrice
      this.drawPoint(pen, point, i - offset, price - lastPrice)
      lastPrice = price
    }
  }

  private drawPoint(pen: Pen, point: PriceBar, slot: number, change: number) {
    const frame = this.ChartFrame
    const width = point.Before ? hairline() : frame.layout().width
    const left = Math.round(frame.GetXFromIndex(slot) - width / 2)
    const bar = (value: number, until: number, color: string) => {
      const [y, end] = [value, until].map((v) => Math.round(frame.GetYFromData(v)))
      pen.fillStyle = color
      pen.fillRect(left, y!, width, Math.max(1, end! - y!))
    }
    const quantity = this.quantityOf(point)
    const unmatched = point.Before?.NoMatch ?? 0
    if (quantity) bar(quantity, 0, colorOf(unmatched || change))
    // What found no counterpart hangs from the top.
    if (unmatched) {
      const isUp = quantity !== 0 || change >= 0
      const top = frame.HorizontalMax
      bar(top, top - Math.abs(unmatched), isUp ? style.UpBarColor : style.DownBarColor)
    }
  }

  GetMaxMin(): ValueRange | null {
    const { offset, count } = this.ChartFrame.viewport
    const points = this.Data?.Data ?? []
    let Max = 0
    for (let i = offset; i < Math.min(points.length, offset + count); i++)
      Max = Math.max(Max, this.quantityOf(points[i]!))
    return Max > 0 ? { Max, Min: 0 } : null
  }
}

function colorOf(change: number): string {
  if (change > 0) return style.UpBarColor
  return change < 0 ? style.DownBarColor : style.UnchagneBarColor
}

function priceBefore(points: readonly PriceBar[], index: number): number | undefined {
  const point = points[index - 1]
  return (point?.Before ?? point)?.Close ?? undefined
}

/** The background of the call auction in every window. */
export class CallAuctionArea {
  constructor(private readonly frames: () => readonly MinuteFrame[]) {}

  Draw(pen: Pen): void {
    for (const { ChartBorder: border, IsBeforeData, BeforeDataWidth } of this.frames()) {
      if (!IsBeforeData) continue
      const top = border.GetTopTitle()
      pen.fillStyle = style.Minute.BeforeBGColor
      pen.fillRect(border.GetLeft(), top, BeforeDataWidth, border.GetBottom() - top)
    }
  }
}
