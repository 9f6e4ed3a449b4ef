/*
 * Describes the two charts of a bond's day as plain data: the texts around them, the lines they
 * draw and the rows behind those lines. useDayPoints finds the bond's record by `record` and opens
 * its tape with `rows`.
 */
import type { TapeSource } from '@/components/quotes/detail/tape/useTape'
import type { StockCodeKey } from '@/contract/security'
import type { ColorClass } from '@/dictionaries/format/fields'
import type { Measure } from '../codes'
import { type DayRow, dealRows, quoteRows } from './dayPoints'

export interface DayChartDescription {
  name: string
  record: 'deals' | 'quotes'
  /** Where the user's measure is stored. */
  storageKey: string
  /** `color` is a style variable, `class` the same colour for its figure. */
  lines: readonly { caption: string; color: string; class: ColorClass }[]
  emptyText: string
  /**
   * A row carries its values without names, so they match `lines` by index alone; reordering one
   * without the other would swap the colours.
   */
  rows: (bond: StockCodeKey, measure: Measure) => TapeSource<DayRow>
}

export const dealChart: DayChartDescription = {
  name: '日内成交走势图',
  record: 'deals',
  storageKey: 'bond.day.deal.chart.coordinate',
  lines: [{ caption: '成交', color: '--common-text-number-color', class: 'number' }],
  emptyText: '今日暂无成交',
  rows: dealRows,
}

export const quoteChart: DayChartDescription = {
  name: '日内报价走势图',
  record: 'quotes',
  storageKey: 'bond.day.quote.chart.coordinate',
  lines: [
    { caption: '买入', color: '--common-text-up-color', class: 'increase' },
    { caption: '卖出', color: '--common-text-down-color', class: 'decrease' },
  ],
  emptyText: '今日暂无报价',
  rows: quoteRows,
}
