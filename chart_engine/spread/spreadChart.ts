import type { SpreadFormula } from '@/dictionaries/series/spread'
import type { REDarorContainer } from '../container/redarorContainer'

export const SpreadChartType = { Minutes: 1, Days: 2 } as const

/** One point of a spread: its value and the prices of both legs. */
export interface SpreadPoint {
  /** YYYYMMDD, intraday YYYYMMDDHHMM. */
  Date: number
  Time: number
  /** "20240315", intraday "20240315 1030". */
  DateTime: string
  Close: number
  price: number
  priceStr: string
  Data1?: number
  /** The price of the second leg, in the currency of the first where that is asked for. */
  Data2?: number
}

/** The points of a trading day, or all those of a daily spread. */
export interface SpreadDayPacket {
  /** YYYYMMDD */
  date: string
  dataArray: SpreadPoint[]
  count: number
  px_precision: number
}

type Weights = Omit<SpreadFormula, 'calculateType'>

export interface SpreadDataPacket {
  /** The newest day first. */
  data?: readonly SpreadDayPacket[]
  stockName1: string
  stockName2: string
  calculateParams: SpreadFormula
  /** What the title leaves out. */
  defaultCalculateParams: Weights
  precision: number
  symbol1Precision: number
  symbol2Precision: number
}

/** What paints, titles and axes read of the chart of a spread. */
export interface SpreadChart extends REDarorContainer {
  ChartType: number
  CalculateParams: SpreadFormula
  DefaultCalculateParams: Weights
  SpreadData: readonly SpreadPoint[]
  StockName1: string
  StockName2: string
  Symbol1Precision: number
  Symbol2Precision: number
}
