import { OverlayStatus, type OverlayStatusId } from '../constants/states'
import type { OverlayOption } from '../container/overlayColors'
import { Overlays } from '../container/overlays'
import { JsonDataToMinuteData } from '../data/minuteDay'
import { pricesBeside } from '../data/prices'
import { GetDevicePixelRatio } from '../pixel'
import { ChartStyleResource as style } from '../style/resource'
import type { MinuteDayPacket, PriceBar, TooltipData } from '../types'
import type { MinuteChartContainer } from './minuteChartContainer'
import { ChartMinutePriceLine } from './minuteLine'

const NAME = 'Overlay-Minute'
/** How far beside a line the pointer still means it, in CSS pixels. */
const REACH = 4

/** Another security's line, drawn where its change since the previous close would be. */
export class MinuteOverlay extends ChartMinutePriceLine {
  override Name = NAME
  override Color = style.Minute.PriceColor
  Symbol = ''
  Title = ''
  Status: OverlayStatusId = OverlayStatus.Idle
  IsDelete = false
  Place = 0
  /** The overlay's points, one for each of the main ones; the title reads them. */
  Points: readonly (PriceBar | undefined)[] = []
  /** The overlay's days, the newest first. */
  packets: readonly MinuteDayPacket[] = []
  /** The overlay's previous close, which has no place on the axis of the main prices. */
  base?: number
  override get YClose(): undefined {
    return undefined
  }

  /** An overlay does not take the colour of the price. */
  override ReloadResource(): void {}

  /** Whether the line passes the point, so that its menu opens there. */
  GetTooltipData(x: number, y: number, record: TooltipData): boolean {
    const frame = this.ChartFrame
    if (!this.Data || !frame.ChartBorder.isInBody(x, y)) return false
    const { zero, perUnit } = frame.valueScale()
    const Index = this.Data.DataOffset + frame.slotAt(frame.GetXData(x))
    const near = this.Data.Data.subarray(Math.max(0, Index - 1), Index + 2)
    const heights = Array.from(near.filter(Number.isFinite), (value) => zero + value * perUnit)
    const reach = REACH * GetDevicePixelRatio()
    if (y < Math.min(...heights) - reach || y > Math.max(...heights) + reach) return false
    Object.assign(record, { ChartPaint: this, Index })
    return true
  }
}

/** The securities laid over the main window of an intraday chart. */
export class MinuteOverlays extends Overlays<MinuteOverlay, readonly MinuteDayPacket[]> {
  protected readonly owner = 'MinuteChartContainer'

  constructor(protected override readonly chart: MinuteChartContainer) {
    super(chart)
  }

  protected override get ownColors() {
    return [this.chart.priceLine.Color, this.chart.averageLine.Color]
  }

  protected create(symbol: string, { Color, Place }: OverlayOption): MinuteOverlay {
    const overlay = new MinuteOverlay(this.chart.Frame.main)
    overlay.Color = Color ?? this.freeColor(symbol, Place) ?? overlay.Color
    overlay.Status = OverlayStatus.Requested
    return overlay
  }

  receive(packets: readonly MinuteDayPacket[] = []): boolean {
    const [newest] = packets
    const overlay = this.find(newest?.symbol)
    if (!newest || !overlay) return false
    overlay.packets = packets
    overlay.Title = newest.name ?? ''
    overlay.base = newest.yclose
    this.bind(overlay)
    return true
  }

  /** The main points changed: the overlays follow them. */
  bindAll() {
    for (const overlay of this.list) if (overlay.packets.length > 0) this.bind(overlay)
  }

  private bind(overlay: MinuteOverlay) {
    const points = this.pointsBesideMain(overlay)
    const { base } = this.chart.subject
    if (!points || !base) {
      // Beside the days of another market, the line of the days before would mean nothing.
      overlay.Points = []
      overlay.Data = null
      return
    }
    overlay.Points = points
    // What one percent is worth depends on the price: the line is drawn in that of the main security.
    const { factor, shift } = pricesBeside(base, overlay.base || NaN)
    const { viewport } = this.chart
    overlay.Data = {
      Data: Float64Array.from(points, (point) => (point?.Close ?? NaN) * factor + shift),
      get DataOffset() {
        return viewport.offset
      },
    }
    overlay.Status = OverlayStatus.Bound
  }

  /**
   * One entry for each main point; nothing when none has one. Markets keep different hours and days: a point stands at
   * its own time, and through a break at the last price.
   */
  private pointsBesideMain({ packets }: MinuteOverlay): (PriceBar | undefined)[] | null {
    const own = new Map(
      packets.flatMap(JsonDataToMinuteData).map((point) => [momentOf(point), point]),
    )
    const points = (this.chart.subject.series?.Data ?? []).map((point) => own.get(momentOf(point)))
    const newest = points.findLastIndex(Boolean)
    for (let i = 1; i < newest; i++) points[i] ??= points[i - 1]
    return newest < 0 ? null : points
  }
}

/** The time of a point by the calendar; a second of the call auction is none of the minutes. */
const momentOf = ({ Date, Time = 0 }: PriceBar) => Date * 1_000_000 + Time
