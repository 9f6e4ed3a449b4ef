/*
 * Shows a history with all its bars on screen and shades a range of dates in it. The container
 * hands the dates to its mask paint and redraws; the paint looks up their positions, fills the
 * area and fires an event with both edges. Until dates are set, nothing is shaded and no event is
 * fired.
 */
import { GetDevicePixelRatio } from '../pixel'
import { ChartStyleResource as style } from '../style/resource'
import {
  REDAROR_EVENT_ID as EVENT,
  type KLineDataPacket,
  type Pen,
  type SelectRectData,
} from '../types'
import type { KLineChartContainer } from '../kline/klineChartContainer'
import { FitAllChartContainer } from './fitAllChartContainer'

/** YYYYMMDD */
interface DateRange {
  startDate: number
  endDate: number
}

/** Shades the bars between two dates, and tells where that is. */
export class SimilarKlineMaskPaint {
  /**
   * Kept as dates, not positions, so that each drawing finds the edges anew after the viewport or
   * the size has changed.
   */
  private range?: DateRange

  constructor(
    private readonly chart: Pick<KLineChartContainer, 'Frame' | 'mapEvent' | 'GetXPositionByDate'>,
  ) {}

  SetDates(range: DateRange): void {
    this.range = range
  }

  Draw(pen: Pen): void {
    if (!this.range) return
    const { Frame, mapEvent } = this.chart
    const { startDate, endDate } = this.range
    const [from, to] = this.chart.GetXPositionByDate([startDate, endDate]) as [number, number]
    pen.fillStyle = style.MaskBGColor
    pen.fillRect(from, 0, to - from, Frame.ChartBorder.GetBottom())
    const ratio = GetDevicePixelRatio()
    // Drawing works in device pixels while listeners get CSS pixels: at a ratio of 2, an edge at
    // 300 is told as 150.
    mapEvent.fire(EVENT.SIMILAR_MASK_POINT, [from / ratio, to / ratio])
  }
}

/** A history with the pattern shaded that it shares with another one. */
export class SimilarKlineChartContainer extends FitAllChartContainer {
  override ClassName = 'SimilarKlineChartContainer'
  /**
   * The paint's constructor merely stores the chart, so it can be given `this` while the container
   * is still being set up.
   */
  override MaskPaint: SimilarKlineMaskPaint = new SimilarKlineMaskPaint(this)

  SetSimilarKlineData(packet: KLineDataPacket): void {
    this.SetData(packet)
  }

  SetMaskByDate(range: DateRange): void {
    this.MaskPaint.SetDates(range)
    this.Draw()
  }

  /**
   * Takes the selection rectangle away before the viewport moves to the chosen bars. `Start` and
   * `End` are bar indexes, both included.
   */
  override ShowSelectData({ Start, End }: Pick<SelectRectData, 'Start' | 'End'>): void {
    this.HideSelectRect()
    this.showPoints(Start, End)
  }
}
