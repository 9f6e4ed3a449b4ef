import { KLineDrawType } from '../constants/states'
import type { KLineFrame } from '../frame/klineFrame'
import { GetDevicePixelRatio } from '../pixel'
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
import { drawLine } from './line'
import { drawPriceBars } from './priceBars'
import { rangeOf, visibleSpan } from './range'
import { drawTower } from './tower'

export interface BarColors {
  bars: DirectionColors
  /** The colour of the line through the closes. */
  line: string
}

type DrawBars = (
  pen: Pen,
  columns: BarColumns,
  geometry: BarGeometry,
  colors: DirectionColors,
) => void

/** Candles for every type that has no entry. */
const DRAW: Record<number, DrawBars> = {
  [KLineDrawType.OHLC]: drawPriceBars,
  [KLineDrawType.Tower]: drawTower,
}

/** Types that show nothing but the close. */
const CLOSE_ONLY = new Set<number>([KLineDrawType.CloseLine, KLineDrawType.Tower])

/** Narrower bars run into one another. */
const LEAST_SLOT = 2
/** How far beside a bar the pointer still means it, in CSS pixels. */
const REACH = 4

/** The bars of a security in the main window, in one of several ways to draw them. */
export abstract class BarsPaint implements ChartPainter {
  abstract readonly ClassName: string
  abstract Name: string
  abstract readonly Data: BarSeries | null
  IsShow = true
  DrawType = 0

  constructor(public ChartFrame: KLineFrame) {}

  protected abstract colors(): BarColors

  protected get isCloseOnly() {
    return CLOSE_ONLY.has(this.DrawType)
  }

  /** Main bars before the first one of this series. */
  protected get lead(): number {
    return 0
  }

  /** Where the bars of some slots stand; without slots, those of all on screen. */
  protected geometry(
    slots: SlotRange = { from: 0, to: this.ChartFrame.viewport.count },
  ): BarGeometry {
    return barGeometry(this.ChartFrame, this.Data!.length, slots, this.lead)
  }

  Draw(pen: Pen, slots: SlotRange): void {
    if (!this.Data?.length) return
    const geometry = this.geometry(slots)
    const { columns } = this.Data
    const { bars, line } = this.colors()
    const isLine = this.DrawType === KLineDrawType.CloseLine
    if (isLine) {
      const closes = columns.Close.subarray(0, this.Data.length)
      drawLine(pen, closes, geometry, line, GetDevicePixelRatio())
    } else if (geometry.slot < LEAST_SLOT && !this.isCloseOnly)
      drawCrowdedBars(pen, columns, geometry, bars)
    else (DRAW[this.DrawType] ?? drawCandles)(pen, columns, geometry, bars)
  }

  GetMaxMin(): ValueRange | null {
    if (!this.Data?.length) return null
    const { offset, count } = this.ChartFrame.viewport
    const span = visibleSpan({ offset: offset - this.lead, count }, this.Data.length)
    const { High, Low, Close } = this.Data.columns
    return this.isCloseOnly ? rangeOf(...span, Close) : rangeOf(...span, High, Low)
  }

  GetTooltipData(x: number, y: number, record: TooltipData): boolean {
    if (!this.Data?.length || !this.ChartFrame.ChartBorder.isInBody(x, y)) return false
    const { origin, slot, scale } = this.geometry()
    const Index = Math.round((x - origin) / slot)
    const bar = this.Data.Data[Index]
    if (!bar) return false
    const { High, Low } = this.Data.columns
    const edges = [High[Index]!, Low[Index]!].map((price) => scale.zero + price * scale.perUnit)
    const reach = REACH * GetDevicePixelRatio()
    if (y < Math.min(...edges) - reach || y > Math.max(...edges) + reach) return false
    Object.assign(record, { Data: bar, ChartPaint: this, Index })
    return true
  }
}
