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

type Chart = Pick<REDarorContainer, 'viewport' | 'Frame' | 'StockCodeKey' | 'mapEvent'>

/** An "S" at the foot of each bar on which a dividend or a split took effect. */
export class ExrightsMarkers {
  /** The events of each bar, by its index. */
  data: (ExrightsEntry[] | undefined)[] = []
  private drawn: ExrightsMarker[] | null = null

  constructor(private readonly chart: Chart) {}

  Draw(pen: Pen): void {
    const { viewport, Frame, StockCodeKey } = this.chart
    // Markers of the picture before can no longer be pointed at.
    if (this.drawn) this.drawn = []
    if (this.data.length === 0 || !Frame.Data) return
    this.drawn = []
    const frame = Frame.main
    const border = frame.ChartBorder
    const ratio = GetDevicePixelRatio()
    const lift = style.DeaultTextFontSize + (IsFund(StockCodeKey) ? FUND_LIFT : 0)
    const y = border.GetBottom() - lift * ratio
    const half = textWidth(pen, style.DefaultTextFont, 'S') / 2
    pen.fillStyle = style.UpBarColor
    pen.textAlign = 'center'
    pen.textBaseline = 'top'
    const end = Math.min(this.data.length, viewport.offset + viewport.count)
    for (let i = viewport.offset; i < end; i++) {
      const data = this.data[i]
      if (!data) continue
      const x = frame.GetXFromIndex(i - viewport.offset)
      pen.fillText('S', x, y)
      this.drawn.push({
        left: (x - half) / ratio,
        right: (x + half) / ratio,
        top: y / ratio,
        bottom: border.GetBottom() / ratio,
        data,
      })
    }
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
