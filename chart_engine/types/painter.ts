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

/** The 2-D context to draw on: that of the static layer or of the visible canvas. */
export type Pen = CanvasRenderingContext2D

/** Visible slots, counted from the first visible point; `to` is not included. */
export interface SlotRange {
  from: number
  to: number
}

/** A named value in the title of a window. */
export interface TitleLine {
  Name: string
  Color: string
  /** The value at an index; "" where there is none. */
  text(index: number, priceDecimals: number, language: number): string
}

/** Draws one thing into one window. It gets its data ready made and decides nothing. */
export interface ChartPainter {
  readonly ClassName: string
  Name?: string
  ChartFrame: WindowFrame
  Data?: BarSeries | ValueSeries | null
  IsShow: boolean
  /** What the title of the window says of the painter. */
  readonly TitleLine?: TitleLine
  /** Drawn before the others. */
  IsDrawFirst?: boolean
  /** Draws at least these slots; what lies beside them may be clipped. */
  Draw(pen: Pen, slots: SlotRange): void
  /**
   * Stands for what it draws away from the newest point, such as a mark at the highest one. While it
   * stays the same, a change of the newest point needs no full draw.
   */
  RestKey?(): string
  /** The range of the visible values, null when there are none. */
  GetMaxMin(): ValueRange | null
  /** Fills the record and answers true when (x, y), in canvas pixels, is on the paint. */
  GetTooltipData?(x: number, y: number, record: TooltipData): boolean
  /** Takes the colours anew after a change of skin. */
  ReloadResource?(): void
}
