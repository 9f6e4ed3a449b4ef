import type { REDarorContainer } from '../container/redarorContainer'

/** How the prices of the two legs become one value. */
export interface SpreadFormula {
  /** 1 the difference, else the ratio. */
  calculateType: number
  /** Multiplier and addend of the long leg, then of the short one. */
  multiW: number
  multiC: number
  shortW: number
  shortC: number
}

/** One point of a spread: its value and the prices of both legs. */
export interface SpreadPoint {
  /** "20240315", intraday "20240315 1030". */
  DateTime?: string
  Time?: number
  Close?: number
  Data1?: number
  Data2?: number
}

/** What paints, titles and formats read of the chart of a spread. */
export interface SpreadChart extends REDarorContainer {
  /** 1 intraday, 2 daily. */
  ChartType: number
  CalculateParams: SpreadFormula
  DefaultCalculateParams: SpreadFormula
  SpreadData: readonly SpreadPoint[]
  StockName1: string
  StockName2: string
  Symbol1Precision: number
  Symbol2Precision: number
}

const DIFFERENCE = 1

/** The value at which both legs are even. */
export const evenValue = ({ calculateType }: SpreadFormula): number =>
  calculateType === DIFFERENCE ? 0 : 1
