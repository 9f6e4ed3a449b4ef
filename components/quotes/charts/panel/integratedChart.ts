import type { StockCodeKey } from '@/contract/security'
import type { SeriesLine } from '../series/types'

export interface IntegratedChartTab {
  name: string
  /** The curve; today's ticks and the history as several lines; the history of one price. */
  type: 'multiterm' | 'multitick' | 'multikline' | 'kline'
}

/** The points of a curve, in the order in which they are drawn. */
export interface CurveChartData {
  title?: string
  xAxisNames?: readonly string[]
  /** A security for each name; nothing where the curve has a gap. */
  prodCodes?: readonly (StockCodeKey | undefined)[]
}

export interface IntegratedChartProps extends CurveChartData {
  tabs?: IntegratedChartTab[]
  tabsActiveIndex?: number
  showTab?: boolean

  /** The curve: a line for each group, the field that is drawn, and its decimals. */
  businessType?: number | readonly number[]
  last_px?: string
  precision?: number
  showDataOptions?: boolean
  showDataOptionsCheckBox?: boolean
  multiTermStorageKey?: string

  /** Ticks and history. */
  selectedStock?: StockCodeKey
  featureType?: number
  multiTickDataOptions?: readonly SeriesLine[]
  multiTickStorageKey?: string
  multiKlineDataOptions?: readonly SeriesLine[]
  multiKlineStorageKey?: string

  /** The history of one price: its group, its decimals, and whether its title tells the change. */
  businessKlineType?: number
  klinePecision?: number
  hasChangeOrIncrease?: boolean
}

export const curveTab: IntegratedChartTab = { name: '多期限图', type: 'multiterm' }
export const historyTab: IntegratedChartTab = { name: '走势图', type: 'kline' }
