import type { BarSeries, ValueSeries } from './bars'
import type { AxisSplitOperator, WindowFrame } from './frame'
import type { ChartPainter } from './painter'

/**
 * Windows of intraday charts: the first point stands on the left edge, the last one on the right edge.
 * The call-auction area takes the first 600 points into a width of its own.
 */
export interface MinuteWindowFrame extends WindowFrame {
  IsBeforeData: boolean
  /** Canvas pixels. */
  BeforeDataWidth: number
}

export interface PriceRange {
  Max: number
  Min: number
}

/** The price axis of the main window: around the previous close. */
export interface MinutePriceAxis extends AxisSplitOperator {
  YClose?: number
  /** 0 around the previous close, 1 with the day's limits in it, 2 what the data need. */
  SplitType: number
  LimitPrice: PriceRange | null
  /** Of the day. */
  High?: number
  Low?: number
}

/**
 * A line of an intraday chart. Its values are ready to draw, one a point: those of the call auction are
 * the prices of its trades, and whatever is not to be drawn is not a number.
 */
export interface MinuteLinePaint extends ChartPainter {
  Data: ValueSeries | null
  YClose?: number
  IsDrawArea: boolean
  IsDrawAverageLine: boolean
  /** Index of the first point of each day; a line never runs from one day into the next. */
  DayStarts: readonly number[]
  /** How far an index leads its shares, drawn as bars from the previous close. */
  LeadData: ValueSeries | null
}

/** The volume or turnover of each point; call-auction points also have what found no counterpart. */
export interface MinuteVolumePaint extends ChartPainter {
  Data: BarSeries | null
  YClose?: number
  drawType: 'Vol' | 'Amt'
}

/** Another security's line in the main window, at the place where its change would be. */
export interface MinuteOverlayPaint extends ChartPainter {
  Symbol: string
  Title: string
  Color: string
  Status: number
  IsDelete: boolean
  Data: ValueSeries | null
  YClose?: number
  MainYClose?: number
}
