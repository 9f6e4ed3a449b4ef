import type { StockCodeKey } from '@/contract/security'
import type { KlineBar } from '@/dictionaries/series/bars'
import type { BarColumns } from '../data/barColumns'
import type { Viewport } from './viewport'

export type { BarColumns }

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

  // Minute points and ticks of a trading day
  /** The date, a blank and the time as the day's packet has it. */
  DateTime?: string
  AvPrice?: number | null
  /** How far an index leads or lags its shares. */
  Lead?: number
  Risefall?: number | null
  /** The average price means something. */
  hasAvgPriceLine?: boolean
  /** The first point of its day. */
  IsFristData?: boolean
  /** A second of the call auction; its numbers stand in `Before`. */
  isBeforeData?: boolean
  Before?: CallAuctionPoint
}

export interface CallAuctionPoint {
  Close: number
  Vol: number
  Amount: number
  /** What found no counterpart; negative on the selling side. */
  NoMatch: number
  Increase?: number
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
  /** The events by which prices are adjusted. */
  readonly Exrights: readonly ExrightsEntry[]
  Period: number
  /** What the chart shows of the series; set by the container, shared by all that it draws. */
  viewport: Viewport
  /** Index of the first visible bar: `viewport.offset`. */
  DataOffset: number
  /** Grows with every change, so that results computed from the series can be kept. */
  readonly version: number
  /**
   * The bar where sums over all bars are 0; -1 where they begin with the first one. There are too many minutes to load
   * them all: sums count from the newest day's opening, and backwards before it, so that older ones change nothing.
   */
  readonly SumsFrom: number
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
  readonly DataOffset: number
}

export type ServerValue = number | string | null

/** A history, a page of older bars or a live bar, as the screens push it. */
export interface KLineDataPacket {
  /** Bars of our own pages, the oldest first. */
  bars?: readonly Partial<KlineBar>[]
  /** Rows of callers from outside, and of charts of lines: one a bar, oldest first, its values in the order of `fields`. */
  data?: ServerValue[][]
  fields?: string[]
  symbol?: string
  name?: string
  symbolTypeCode?: string
  stockCodeKey?: StockCodeKey
  count?: number
  /** So many of the first bars are not shown: the indicators begin there. */
  lead?: number
  px_precision?: number | null
  /** Shares of one trading unit. */
  pointerToShares?: number
  selectedIndex?: number
  /** Each entry begins with its date, YYYYMMDD. */
  exrightsList?: ExrightsEntry[]
  showVolFrame?: boolean
  bondHistoryBusinessType?: number
  isFundSevenProfit?: boolean
  /** No older bars are left, and all are shown; only on pages of older bars. */
  hasGotAllData?: boolean
  /** The lines as which a history is drawn, in their order. */
  fxLineOptions?: readonly FxLineOption[]
}

export interface FxLineOption {
  /** The field of the bars that the line shows. */
  id: string
  /** A colour, or a style variable, which follows the skin. */
  color: string
  isShow: boolean
}

export type ExrightsEntry = ServerValue[]

/** A minute, or in tick mode a trade. */
export interface MinutePacketItem {
  /** HHMM, in tick mode HHMMSS. */
  time: number | string
  /** From here on the points carry this date. */
  date?: number
  price?: number | null
  Close?: number | null
  YClose?: number | null
  /** In shares. */
  vol?: number | null
  amount?: number | null
  position?: number | null
  avprice?: number | null
  lead?: number | string | null
  increase?: number | null
  risefall?: number | null
}

/** Time (HHMMSS), price, volume in shares, direction, unmatched volume in shares. */
export type CallAuctionItem = [
  time: number | string,
  price: number,
  volume: number,
  direction?: unknown,
  unmatched?: number,
]

/** One trading day of an intraday chart. */
export interface MinuteDayPacket {
  symbol: string
  name?: string
  symbolTypeCode?: string
  stockCodeKey?: StockCodeKey
  /** Every item is one trade. */
  isTick?: boolean
  /** The day is the estimated value of a fund. */
  isFundTrend?: boolean
  date: number | string
  yclose?: number
  /** The previous settlement, which futures compare with. */
  yclearing?: number
  high?: number
  low?: number
  limitpriceMax?: number | null
  limitpriceMin?: number | null
  /** Prices may be 0 or negative. */
  isAbleMinus?: boolean
  px_precision?: number
  /** Shares of one trading unit. */
  pointerToShares?: number
  hasAvgPriceLine?: boolean
  /** The view of a tick chart, as last reported by its event. */
  XPointCount?: number
  DataOffset?: number
  minute?: MinutePacketItem[]
  before?: CallAuctionItem[]
}
