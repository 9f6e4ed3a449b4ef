import { KLineDrawType } from '../constants/states'
import type { KLineFrame } from '../frame/klineFrame'
import { GetDevicePixelRatio } from '../pixel'
import { ChartStyleResource as style } from '../style/resource'
import type {
  BarColumns,
  BarSeries,
  ChartPainter,
  Pen,
  SlotRange,
  TooltipData,
  ValueRange,
} from '../types'
import { barGeometry, type BarGeometry } from './barGeometry'
import { drawCandles } from './candles'
import { drawCrowdedBars } from './crowdedBars'
import type { DirectionColors } from './direction'
import { drawExtremes, extremesOf } from './extremes'
import { drawGaps, openGaps } from './gaps'
import { drawLine } from './line'
import { drawPriceBars } from './priceBars'
import { visibleRange, visibleSpan } from './range'
import { drawTower } from './tower'

type DrawBars = (pen: Pen, columns: BarColumns, place: BarGeometry, colors: DirectionColors) => void

/** Candles for every type that has no entry. */
const DRAW: Record<number, DrawBars> = {
  [KLineDrawType.CloseLine]: (pen, { Close }, place) =>
    drawLine(pen, Close, place, style.CloseLineColor, GetDevicePixelRatio()),
  [KLineDrawType.OHLC]: drawPriceBars,
  [KLineDrawType.Tower]: drawTower,
}

/** Types that show nothing but the close. */
const isCloseOnly = (type: number) =>
  type === KLineDrawType.CloseLine || type === KLineDrawType.Tower

/** How far beside a bar the pointer still means it, in CSS pixels. */
const REACH = 4

/** The bars of a security: the main ones of a chart. */
export class KLinePaint implements ChartPainter {
  readonly ClassName: string = 'ChartKLine'
  Name = 'Main-KLine'
  Data: BarSeries | null = null
  IsShow = true
  Symbol = ''
  Period = 0
  DrawType = 0
  GapAmount = 0
  IsShowMaxMinPrice = true
  /** Information by date, for the marks on the bars. */
  InfoData: Map<string, { Data: unknown[] }> | null = null

  constructor(public ChartFrame: KLineFrame) {}

  /** What of the series is on screen. */
  get ShowRange() {
    const length = this.Data?.length ?? 0
    const [Start, End] = visibleSpan(this.ChartFrame.viewport, length)
    return { Start, End, DataCount: length, ShowCount: this.ChartFrame.viewport.count }
  }

  Draw(pen: Pen, slots: SlotRange): void {
    const series = this.Data
    if (!series?.length) return
    const place = barGeometry(this.ChartFrame, series.length, slots)
    const border = this.ChartFrame.ChartBorder
    const whole = barGeometry(this.ChartFrame, series.length, {
      from: 0,
      to: this.ChartFrame.viewport.count,
    })
    if (this.GapAmount > 0) drawGaps(pen, series.columns, whole, this.GapAmount, border.GetRight())

    const draw = DRAW[this.DrawType] ?? drawCandles
    const isCrowded = place.slot < 2 && !isCloseOnly(this.DrawType)
    const colors = [style.UpBarColor, style.DownBarColor, style.UnchagneBarColor] as const
    ;(isCrowded ? drawCrowdedBars : draw)(pen, series.columns, place, colors)

    if (this.IsShowMaxMinPrice && !isCloseOnly(this.DrawType)) {
      const middle = border.GetLeft() + border.GetWidth() / 2
      drawExtremes(pen, series.columns, whole, this.ChartFrame.Px_precision ?? 2, middle)
    }
  }

  RestKey(): string {
    if (!this.Data) return ''
    const { columns, length } = this.Data
    const span = visibleSpan(this.ChartFrame.viewport, length)
    const { highest, lowest } = extremesOf(columns, ...span)
    return JSON.stringify([highest, lowest, openGaps(columns, ...span, this.GapAmount)])
  }

  GetMaxMin(): ValueRange | null {
    if (!this.Data) return null
    const { High, Low, Close } = this.Data.columns
    return isCloseOnly(this.DrawType)
      ? visibleRange(this.Data, this.ChartFrame.viewport, Close)
      : visibleRange(this.Data, this.ChartFrame.viewport, High, Low)
  }

  GetTooltipData(x: number, y: number, record: TooltipData): boolean {
    const { ChartFrame: frame, Data: series } = this
    if (!series || !frame.ChartBorder.isInBody(x, y)) return false
    const index = frame.viewport.offset + frame.slotAt(frame.GetXData(x))
    const bar = series.Data[index]
    if (!bar) return false
    const { High, Low } = series.columns
    const edges = [frame.GetYFromData(High[index]!), frame.GetYFromData(Low[index]!)]
    const reach = REACH * GetDevicePixelRatio()
    if (y < Math.min(...edges) - reach || y > Math.max(...edges) + reach) return false
    Object.assign(record, { Data: bar, ChartPaint: this, Index: index })
    return true
  }
}
