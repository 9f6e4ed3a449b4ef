import { IsFund } from '@/dictionaries/market/recordTests'
import { textWidth } from '../paint/textWidth'
import { GetDevicePixelRatio } from '../pixel'
import { ChartStyleResource as style } from '../style/resource'
import { REDAROR_EVENT_ID as EVENT, type ExrightsEntry, type Pen } from '../types'
import type { REDarorContainer } from './redarorContainer'

/** The rectangle of a drawn marker, in CSS pixels, and the events of its bar. */
export interface ExrightsMarker {
  left: number
  right: number
  top: number
  bottom: number
  data: ExrightsEntry[]
}

/** Funds have their markers a little higher, in CSS pixels. */
const FUND_LIFT = 10
/** What a text beside a marker keeps from its middle, in CSS pixels. */
const TEXT_GAP = 6

type Chart = Pick<REDarorContainer, 'viewport' | 'Frame' | 'StockCodeKey' | 'mapEvent'>

/** An "S" at the foot of each bar on which a dividend or a split took effect. */
export class ExrightsMarkers {
  /** The events of each bar, by its index. */
  data: (ExrightsEntry[] | undefined)[] = []
  private drawn: ExrightsMarker[] | null = null

  constructor(private readonly chart: Chart) {}

  Draw(pen: Pen): void {
    // Markers of the picture before can no longer be pointed at.
    if (this.drawn) this.drawn = []
    if (this.data.length === 0 || !this.chart.Frame.Data) return
    const ratio = GetDevicePixelRatio()
    this.drawn = this.inView(textWidth(pen, style.DefaultTextFont, 'S') / 2 / ratio)
    pen.fillStyle = style.UpBarColor
    pen.textAlign = 'center'
    pen.textBaseline = 'top'
    for (const { left, right, top } of this.drawn)
      pen.fillText('S', ((left + right) / 2) * ratio, top * ratio)
  }

  private inView(half: number): ExrightsMarker[] {
    const { viewport, Frame, StockCodeKey } = this.chart
    const ratio = GetDevicePixelRatio()
    const bottom = Frame.main.ChartBorder.GetBottom() / ratio
    const top = bottom - style.DeaultTextFontSize - (IsFund(StockCodeKey) ? FUND_LIFT : 0)
    return this.data.slice(viewport.offset, viewport.offset + viewport.count).flatMap((data, i) => {
      if (!data) return []
      const x = Frame.main.GetXFromIndex(i) / ratio
      return { left: x - half, right: x + half, top, bottom, data }
    })
  }

  /** The canvas y down to which there is room between two x. */
  roomBetween(from: number, to: number): number {
    const ratio = GetDevicePixelRatio()
    const markers = this.inView(TEXT_GAP).filter(
      ({ left, right }) => right * ratio > from && left * ratio < to,
    )
    return Math.min(...markers.map(({ top }) => top * ratio))
  }

  /** Reports the marker under a point in canvas pixels, or that there is none. */
  point(canvasX: number, canvasY: number): void {
    if (!this.drawn) return
    const ratio = GetDevicePixelRatio()
    const [x, y] = [canvasX / ratio, canvasY / ratio]
    const under = this.drawn.find(
      ({ left, right, top, bottom }) => x > left && x < right && y > top && y < bottom,
    )
    this.chart.mapEvent.fire(EVENT.MOVE_TO_EXRIGHTS_INFO, under)
  }
}
