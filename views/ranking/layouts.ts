/*
 * Builds two fixed grids of rankings as plain data, each three columns of three, from two makers
 * that differ only in sort direction. Both grids share the first column, the fast movers and the
 * turnover ranking, and differ in the other three places.
 */
import type { SortDirection } from '@/components/quotes/board/params'

export interface SortParam {
  title: string
  sortFieldName: string
  sortType: SortDirection
}

/** Columns side by side, each with its rankings from top to bottom. */
export type RankLayout = readonly (readonly SortParam[])[]

const by =
  (sortType: SortDirection) =>
  (title: string, sortFieldName: string): SortParam => ({ title, sortFieldName, sortType })
const largest = by(1)
/**
 * The same field with 0 reads a ranking from its other end, so falls need no field of their own.
 */
const smallest = by(0)

const ofTheDay = [
  largest('今日涨幅排名', 'px_change_rate'),
  smallest('今日跌幅排名', 'px_change_rate'),
  largest('今日振幅排名', 'amplitude'),
]
const fastest = [largest('快速涨幅排名', 'min5_chgpct'), smallest('快速跌幅排名', 'min5_chgpct')]
const turnover = largest('今日成交额排名', 'business_balance')

export const defaultLayout: RankLayout = [
  ofTheDay,
  [...fastest, largest('今日量比排名', 'vol_ratio')],
  [
    largest('即时委比正序排名', 'entrust_rate'),
    smallest('即时委比负序排名', 'entrust_rate'),
    turnover,
  ],
]

/** An index has no order book. */
export const indexLayout: RankLayout = [
  ofTheDay,
  [...fastest, largest('今日成交量排名', 'business_amount')],
  [largest('量比正序排名', 'vol_ratio'), smallest('量比负序排名', 'vol_ratio'), turnover],
]
