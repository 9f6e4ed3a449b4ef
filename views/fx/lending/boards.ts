import type { SeriesView } from '@/components/quotes/charts/series/types'
import type { LiveColumn } from '@/components/quotes/live_table/columns'
import { columnsOfSet, type ColumnRules } from '@/components/quotes/live_table/columnSets'
import { toRows } from '@/components/quotes/live_table/rows'
import type { ListedSecurity } from '@/components/quotes/shared/listedSecurity'
import type { GridFieldSet } from '@/dictionaries/fields/grid'
import { membersOfMarket } from '@/market_data/requests/members'
import { quoteTables } from '@/market_data/rules'

/** A rate of one term, which it names in `business_term`. */
export type TenorProduct = ListedSecurity

export interface LendBoard {
  title: string
  /** The charts that there are of the board's rates; by default all three. */
  views?: readonly SeriesView[]
  /** The group of a quote that holds the rate; without one, the quote itself. */
  group?: number
}

/** A board whose rows are all that a market lists. */
export interface ListedBoard extends LendBoard {
  market: string
  columns: LiveColumn<TenorProduct>[]
  curveName?: string
}

/** What a board hands to the chart under it. */
export interface LendPick {
  board: LendBoard
  curveName?: string
  tenors?: readonly TenorProduct[]
  security?: TenorProduct
}

export const tenorsOfMarket = async (market: string): Promise<TenorProduct[]> =>
  toRows(await membersOfMarket(market, { fields: 'business_term' }))

const sets = quoteTables.foreignExchangeField()

const tableOf = (set: GridFieldSet, rules: ColumnRules<TenorProduct>) => ({
  title: set.title,
  columns: columnsOfSet(set, rules),
})

const againstClose = { base: 'preclose_px' }

export const Lend = tableOf(sets.ForeignCurrencyLending, {
  time_limit: { field: 'business_term' },
  lending_rates: { field: 'last_ext_px', decimals: 2, width: 90 },
  px_change: { base: 0 },
  open_px: againstClose,
  high_px: againstClose,
  low_px: againstClose,
  data_timestamp: { width: 60 },
})

export const UsdLend: LendBoard = { title: sets.USDLendRate.title }

const FIXING = 1

export const Ciror: ListedBoard = {
  ...tableOf(sets.CIROR, {
    last_px: { group: FIXING },
    time: { group: FIXING, field: 'data_timestamp' },
    market_date: { group: FIXING },
  }),
  market: 'FXCFES.FC',
  curveName: '境内美元同业拆放参考利率',
  group: FIXING,
}

export const UsdLendIndex: ListedBoard = {
  ...tableOf(sets.USDLendIndex, { last_px: { hidesZero: true } }),
  market: 'FXCFES.UFI',
  views: ['kline'],
}
