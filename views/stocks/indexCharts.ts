/*
 * Builds the descriptions of three market charts by spreading entries of `marketSelectData` and
 * adding a title; the first one also sets `showRightCount`.
 */
import { marketSelectData, type MarketSelectEntry } from '@/dictionaries/codes/indexCharts'

/** What `MarketIndexChart` shows of a market. */
export interface IndexChartDescription extends MarketSelectEntry {
  title: string
  showRightCount?: boolean
}

const { hs, hk, usa } = marketSelectData

export const HuShenIndexChart: IndexChartDescription = {
  ...hs,
  title: '沪深京',
  showRightCount: true,
}
export const HongKongIndexChart: IndexChartDescription = { ...hk, title: '港股' }
export const UsaIndexChart: IndexChartDescription = { ...usa, title: '美股' }
