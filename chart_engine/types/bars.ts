import type { StockCodeKey } from '@/contract/security'
import type { Viewport } from './viewport'

/** One bar, minute point or tick. A field that nobody filled is undefined. */
export interface PriceBar {
  /** YYYYMMDD. */
  Date: number
  /** HHMM; ticks keep the time of their source. */
  Time?: number
  /** The previous close. */
  YClose?: number | null
  Open?: number | null
  High?: number | null
  Low?: number | null
  Close?: number | null
  /** In trading units, not in shares. */
  Vol?: number | null
  Amount?: number | null
  /** Open interest. */
  Position?: number | null
  Settlement?: number | null
  /** In hundredths of a percent. */
  turnoverRatio?: number | null
  FlowCapital?: number | null
  Stop?: number | null
  Up?: number | null
  Down?: number | null
  Unchanged?: number | null
  Px_change?: number | null
  Increase?: number | null
  Px_precision?: number
  name?: string
  Flag?: number
}

/**
 * The numbers of a series, one array a field: what painters and indicators read.
 * A value that is missing is NaN. The arrays may be longer than the series: `BarSeries.length` counts.
 */
export interface BarColumns {
  Date: Float64Array
  Time: Float64Array
  YClose: Float64Array
  Open: Float64Array
  High: Float64Array
  Low: Float64Array
  Close: Float64Array
  Vol: Float64Array
  Amount: Float64Array
  Position: Float64Array
  Settlement: Float64Array
  turnoverRatio: Float64Array
}

/** Day-like bars, minute bars, ticks. */
export type BarDataType = 0 | 1 | 2

/** Bars in order of time, oldest first. The class stands in `chart_engine/data/`. */
export interface BarSeries {
  readonly length: number
  readonly columns: BarColumns
  /** The records. They change only through the series' own methods, which keep the columns in step. */
  readonly Data: readonly PriceBar[]
  DataType: BarDataType
  Symbol: string
  Right: number
  Period: number
  /** What the chart shows of it; set by the container, shared by all that it draws. */
  viewport: Viewport
  /** Index of the first visible bar: `viewport.offset`. */
  DataOffset: number
  /** Grows with every change, so that results computed from the series can be kept. */
  readonly version: number
  /** The first bar that may have changed since the series was `length` bars long, in that version. */
  ChangedSince(version: number, length: number): number

  ReplaceLast(bar: PriceBar): void
  Append(bars: readonly PriceBar[]): void
  /** Puts older bars in front. The container moves the viewport. */
  Prepend(bars: readonly PriceBar[]): void
  /** Merges live minute bars; true when the series changed. */
  MergeMinuteData(bars: readonly PriceBar[]): boolean

  GetRightDate(right: number): PriceBar[]
  GetPeriodData(period: number): PriceBar[]
  GetOverlayData(rows: readonly PriceBar[], isApiPeriod: boolean): PriceBar[]
  GetOverlayMinuteData(rows: readonly PriceBar[], isApiPeriod: boolean): PriceBar[]
}

/** Plain values beside a series, position by position. NaN where there is none. */
export interface ValueSeries {
  Data: Float64Array
  DataOffset: number
}

export type ServerValue = number | string | null

/** A history, a page of older bars or a live bar, as the screens push it. */
export interface KLineDataPacket {
  /** One row a bar, oldest first, its values in the order of `fields`. */
  data?: ServerValue[][]
  fields?: string[]
  symbol?: string
  name?: string
  symbolTypeCode?: string
  stockCodeKey?: StockCodeKey
  count?: number
  px_precision?: number | null
  /** Shares of one trading unit. */
  pointerToShares?: number
  selectedIndex?: number
  /** Each entry begins with its date, YYYYMMDD. */
  exrightsList?: ExrightsEntry[]
  showVolFrame?: boolean
  bondHistoryBusinessType?: number
  isFundSevenProfit?: boolean
  /** Only on pages of older bars: there are none left. */
  hasGotAllData?: boolean
}

export type ExrightsEntry = ServerValue[]
