import { OverlayStatus, type OverlayStatusId } from '../constants/states'
import { withOverlay, type OverlayOption } from '../container/overlayColors'
import { CALL_AUCTION_POINTS } from '../data/callAuction'
import { JsonDataToMinuteData } from '../data/minuteDay'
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
  Title = ''
  Status: OverlayStatusId = OverlayStatus.Idle
  IsDelete = false
  Place = 0
  /** Its own points, one for each of the main ones; the title reads them. */
  Points: readonly (PriceBar | undefined)[] = []
  /** Its days, the newest first. */
  packets: readonly MinuteDayPacket[] = []
  /** Its own previous close, which has no place on the axis of the main prices. */
  base?: number
  override get YClose(): undefined {
    return undefined
  }

  constructor(
    frame: ChartMinutePriceLine['ChartFrame'],
    public Symbol: string,
    color: string | undefined,
  ) {
    super(frame)
    this.Color = color ?? style.Minute.PriceColor
  }

  /** It does not take the colour of the price. */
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
export class MinuteOverlays {
  constructor(private readonly chart: MinuteChartContainer) {}

  get list(): MinuteOverlay[] {
    return this.chart.OverlayChartPaint as MinuteOverlay[]
  }

  /** A colour that no line in the window has. */
  freeColor(symbol?: string, place?: number): string | undefined {
    const { priceLine, averageLine, overlayColors } = this.chart
    const own = [priceLine.Color, averageLine.Color]
    const taken = this.list.map(({ Color }) => Color)
    return overlayColors.free({ own, taken }, symbol, place)
  }

  add(
    symbol: string,
    { Color, Place }: OverlayOption,
    packets?: readonly MinuteDayPacket[],
  ): boolean {
    if (this.find(symbol)) return false
    const own = Color ?? this.freeColor(symbol, Place)
    const overlay = new MinuteOverlay(this.chart.Frame.main, symbol, own)
    overlay.Place = Place ?? 0
    this.chart.OverlayChartPaint = withOverlay(this.list, overlay)
    overlay.Status = OverlayStatus.Requested
    if (packets) this.receive(packets)
    return true
  }

  remove(symbol: string): boolean {
    const overlay = this.find(symbol)
    if (!overlay) return false
    overlay.IsDelete = true
    this.chart.OverlayChartPaint = this.list.filter((other) => other !== overlay)
    return true
  }

  clear() {
    for (const overlay of this.list) overlay.IsDelete = true
    this.chart.OverlayChartPaint = []
  }

  find(symbol: string): MinuteOverlay | undefined {
    return this.list.find((overlay) => overlay.Symbol === symbol)
  }

  /** The packets of one security go to its overlay; nobody else's matter. */
  receive(packets: readonly MinuteDayPacket[]): boolean {
    const overlay = packets[0] && this.find(packets[0].symbol)
    if (!overlay) return false
    overlay.packets = packets
    overlay.Title = packets[0]!.name ?? ''
    overlay.base = packets[0]!.yclose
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
    const scale = overlay.base ? base / overlay.base : NaN
    const { viewport } = this.chart
    overlay.Data = {
      Data: Float64Array.from(points, (point) => (point?.Close ?? NaN) * scale),
      get DataOffset() {
        return viewport.offset
      },
    }
    overlay.Status = OverlayStatus.Bound
  }

  /** One entry for each main point; nothing when no day is the same. */
  private pointsBesideMain({ packets }: MinuteOverlay): (PriceBar | undefined)[] | null {
    const { days: shown, series, IsBeforeData } = this.chart.subject
    const main = series?.Data ?? []
    let start = IsBeforeData ? CALL_AUCTION_POINTS : 0
    const days = shown.map(({ date, count }) => {
      const packet = packets.find((day) => Number(day.date) === Number(date))
      const points = packet ? JsonDataToMinuteData(packet) : []
      return {
        isFound: packet !== undefined,
        points: beside(main.slice(start, (start += count)), points),
      }
    })
    if (!days.some(({ isFound }) => isFound)) return null
    // The call auction of another security is not shown.
    const auction = Array.from<undefined>({ length: IsBeforeData ? CALL_AUCTION_POINTS : 0 })
    return [...auction, ...days.flatMap(({ points }) => points)]
  }
}

/** Markets keep different hours: a point stands at its own time, and a minute that is not traded stays empty. */
function beside(main: readonly PriceBar[], own: readonly PriceBar[]): (PriceBar | undefined)[] {
  let byTime: Map<PriceBar['Time'], PriceBar> | undefined
  return main.map(({ Time }, i) => {
    if (own[i]?.Time === Time) return own[i]
    byTime ??= new Map(own.map((point) => [point.Time, point]))
    return byTime.get(Time)
  })
}
