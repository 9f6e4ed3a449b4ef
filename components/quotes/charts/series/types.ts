/** One price of a security, as a line. */
export interface SeriesLine {
  /** The key in a chart's records and in the stored choice. It says nothing of where the prices come from. */
  id: string
  /** The text beside the line's box. */
  name?: string
  /** The group of the quote that feeds it; without one, the quote's own price. */
  businessType?: number
  /** A style variable; without one, that of its number. */
  color?: string
  /** A line without a mark is shown. */
  isShow?: boolean
}

/** The record under a chart's cursor, with the value of each line under its id. */
export type SeriesRecord = Readonly<Record<string, unknown>> & { Px_precision?: number }

/** One place on a curve across tenors. */
export interface MultiTermSnapshot {
  /** "3M" */
  name: string
  precision?: number
  /** One point for each series. */
  data: readonly MultiTermPoint[]
}

export interface MultiTermPoint {
  /** The value; nothing, also as an empty text, where the series has no point. */
  data?: number | string | null
  /** The id of its series. */
  type: string
  /** A style variable. */
  color: string
}

export interface MultiTermSeriesOption {
  name: string
  /** The id of the series. */
  value: string
  /** The colour of the name, as CSS writes it. */
  color: string
}

export type SeriesView = 'multi' | 'tick' | 'kline'

export interface SeriesTab {
  id: SeriesView
  name: string
}

/** An entry of the menu of periods. */
export interface PeriodItem {
  id: string
  title: string
  periodType: number
}
