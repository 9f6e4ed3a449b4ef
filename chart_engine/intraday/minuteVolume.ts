/*
 * Paints the volume or amount of an intraday chart as bars, and the background behind the call
 * auction. Draw walks the visible points from left to right and carries the last price along,
 * because a bar's colour depends on the price before it. GetMaxMin supplies the range of the same
 * quantities for the visible points.
 */
import { hairline } from '../paint/strokes'
import { ChartStyleResource as style } from '../style/resource'
import type { BarSeries, ChartPainter, Pen, PriceBar, SlotRange, ValueRange } from '../types'
import type { MinuteFrame } from './minuteFrame'

/** The volume of each point, coloured by the price against the one before. */
export class ChartMinuteVolumBar implements ChartPainter {
  readonly ClassName = 'ChartMinuteVolumBar'
  Name = 'Minute-Vol-Bar'
  IsShow = true
  drawType: 'Vol' | 'Amt' = 'Vol'

  constructor(public ChartFrame: MinuteFrame) {}

  get Data(): BarSeries | null {
    return this.ChartFrame.Data
  }

  private quantityOf(point: PriceBar): number {
    const { Vol, Amount } = point.Before ?? point
    return (this.drawType === 'Vol' ? Vol : Amount) ?? 0
  }

  Draw(pen: Pen, slots: SlotRange): void {
    const points = this.Data?.Data ?? []
    const frame = this.ChartFrame
    const { offset } = frame.viewport
    // perUnit is negative, as y grows downwards: with zero at 200 and perUnit at -0.1, a quantity
    // of 300 is 30 high and starts at 170.
    const { zero, perUnit } = frame.valueScale()
    const xOf = frame.placer()
    const minuteWidth = frame.layout().width
    const start = Math.max(0, offset + slots.from)
    const base = Math.round(zero)
    const ceiling = Math.round(zero + frame.HorizontalMax * perUnit)

    // The first visible bar is compared with the point just out of view, or with the previous
    // close at the start of the data.
    let lastPrice = priceBefore(points, start) ?? frame.subject.base ?? 0
    let column = NaN
    let tallest = 0
    for (let i = start; i < Math.min(points.length, offset + slots.to); i++) {
      const point = points[i]!
      // A point without a price repeats the last one, so it counts as unchanged and the next
      // comparison still has a price.
      const price = (point.Before ?? point).Close ?? lastPrice
      const change = price - lastPrice
      lastPrice = price
      const width = point.Before ? hairline() : minuteWidth
      const left = Math.round(xOf(i - offset) - width / 2)
      const quantity = this.quantityOf(point)
      const unmatched = point.Before?.NoMatch ?? 0
      // Quantities of 5, 8 and 3 in one column paint 5, then 8 over it, and skip 3. The starting
      // NaN equals no column, so the first bar begins afresh.
      if (left !== column) tallest = 0
      column = left
      // Only the tallest of the points that share a pixel column can be seen.
      if (quantity > tallest) {
        tallest = quantity
        const height = Math.max(1, Math.round(-quantity * perUnit))
        // An unmatched quantity other than 0 decides the colour by its sign, ahead of the price
        // change.
        pen.fillStyle = colorOf(unmatched || change)
        pen.fillRect(left, base - height, width, height)
      }
      // What found no counterpart hangs from the top.
      if (unmatched) {
        pen.fillStyle = colorOf(unmatched)
        pen.fillRect(left, ceiling, width, Math.max(1, Math.round(-Math.abs(unmatched) * perUnit)))
      }
    }
  }

  GetMaxMin(): ValueRange | null {
    const { offset, count } = this.ChartFrame.viewport
    const points = this.Data?.Data ?? []
    let Max = 0
    for (let i = offset; i < Math.min(points.length, offset + count); i++)
      Max = Math.max(Max, this.quantityOf(points[i]!))
    // Without any quantity there is no range to offer, so the answer is null instead of a range
    // from 0 to 0.
    return Max > 0 ? { Max, Min: 0 } : null
  }
}

function colorOf(change: number): string {
  if (change > 0) return style.UpBarColor
  return change < 0 ? style.DownBarColor : style.UnchagneBarColor
}

function priceBefore(points: readonly PriceBar[], index: number): number | undefined {
  // At index 0 this reads before the array and finds undefined, which lets the caller fall back to
  // the base.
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
