import type { StockCodeKey } from '@/contract/security'
import { isEqualStock } from '@/dictionaries/identity/securities'
import type { AlignedPair, BarRow } from '@/dictionaries/series/correlation'
import { getKLineDataByDateRange } from '@/market_data/history/fetches'
import type { BarRange } from './parameters'

/** Where the row of a bar has which price. The regression stores the numbers. */
export const PriceColumn = { PreviousClose: 1, Open: 2, High: 3, Low: 4, Close: 5 } as const

const fields = 'preclose_px,open_px,high_px,low_px,close_px'

export const fetchPriceBars = (symbol: string, range: BarRange): Promise<BarRow[]> =>
  getKLineDataByDateRange({ ...range, symbol, fields })

export interface SecurityBars {
  security: StockCodeKey
  rows: readonly BarRow[]
}

/** Bars of the same days. A security is not laid over itself. */
export type OverlayChartData = readonly [main?: SecurityBars, overlay?: SecurityBars]

export function overlayOf(
  main: StockCodeKey,
  other: StockCodeKey,
  pair: AlignedPair,
): OverlayChartData {
  const mainBars = { security: main, rows: pair.first }
  return isEqualStock(main, other) ? [mainBars] : [mainBars, { security: other, rows: pair.second }]
}

export const drawTypes = [
  { name: '收盘线', value: 1 },
  { name: '蜡烛线', value: 3 },
  { name: '美国线', value: 2 },
  { name: '宝塔线', value: 5 },
]
