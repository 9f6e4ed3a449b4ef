import type { BarSeries, PriceBar, ValueSeries } from './bars'
import type { WindowFrame } from './frame'

export interface ValueRange {
  Max: number
  Min: number
}

/** What lies under the pointer. */
export interface TooltipData {
  Data?: PriceBar
  ChartPaint?: ChartPainter
  /** Index in the series. */
  Index?: number
}

/**
 * Draws one thing into one window. It gets its data ready made and decides nothing; the values it
 * reads are those between the viewport's first and last slot.
 */
export interface ChartPainter {
  readonly ClassName: string
  Name: string
  ChartFrame: WindowFrame
  Data: BarSeries | ValueSeries | null
  IsShow: boolean
  /** Drawn before the others. */
  IsDrawFirst?: boolean
  Draw(): void
  /** The range of the visible values, null when there are none. */
  GetMaxMin(): ValueRange | null
  /** Fills the record and answers true when (x, y), in canvas pixels, is on the paint. */
  GetTooltipData?(x: number, y: number, record: TooltipData): boolean
  /** Takes the colours anew after a change of skin. */
  ReloadResource?(): void
}
