/*
 * Turns the table rule for bond lending into live columns, names the lines of its two charts and
 * reports which of them are shown. The rule is read once, when the module loads. The numbers in
 * `groups` tie the halves together: columns get theirs from the start of their id, lines take the
 * same ones as `businessType`.
 */
import { usageTracker } from '@/app_shell/tracking/usageTracker'
import type { SeriesLine } from '@/components/quotes/charts/series/types'
import type { LiveColumn } from '@/components/quotes/live_table/columns'
import { columnsOfSet } from '@/components/quotes/live_table/columnSets'
import type { ListedSecurity } from '@/components/quotes/shared/listedSecurity'
import { quoteTables } from '@/market_data/rules'

type Column = LiveColumn<ListedSecurity>

/** The groups of a term's quote, by what the ids of their columns begin with. */
const groups: Partial<Record<string, number>> = { first: 1, second: 2 }

const formats: Partial<Record<string, 'minute' | 'date'>> = {
  data_timestamp: 'minute',
  market_date: 'date',
  business_last_closedate: 'date',
}

/** Today's fees rise and fall against the last one of their own kind. */
const isOfToday = (field: string) => /^(last|open|high|low)_px$/.test(field)

/**
 * `first_last_px` gets group 1, field `last_px` and the base `business_final_px`;
 * `second_market_date` gets group 2, the date format and no base.
 */
function withRule(column: Column): Column {
  const [, start = '', field = ''] = /^([a-z]+)_(.*)$/.exec(column.id) ?? []
  const group = groups[start]
  // An id with another beginning, or without an underscore, stays ungrouped and shows its raw
  // value as text.
  if (!group) return { ...column, value: ({ row }) => String(row[column.id]) }
  const base = isOfToday(field) ? 'business_final_px' : undefined
  return { ...column, group, field, base, format: formats[field], decimals: 4, width: 104 }
}

const { BondLend } = quoteTables.foreignExchangeField()

export const NAME = BondLend.title
export const columns = columnsOfSet<ListedSecurity>(BondLend).map(withRule)

const linesOf = (newest: string, mean: string): SeriesLine[] => [
  { id: newest, name: '最新费率', businessType: groups.first },
  { id: mean, name: '加权平均费率', businessType: groups.second },
]

/** The ids are stored, and mean something else in each chart. */
export const curveLines = linesOf('buy_price', 'sell_price')
/**
 * Here `buy_price` is the weighted average, but in `curveLines` it is the newest fee, so ids
 * chosen in one chart must not be applied to the other.
 */
export const tickLines = linesOf('close_px', 'buy_price')

export function reportLines(
  operation_variety: string,
  lines: readonly SeriesLine[],
  shown: readonly string[],
  more?: object,
) {
  // Names follow the order of `lines`, not that in which they were switched on.
  const names = lines.flatMap(({ id, name = '' }) => (shown.includes(id) ? name : []))
  void usageTracker.trackBondLendingQuoteChartOperate({
    eventName: 'bond_lending_quote_chart_operate',
    operation_variety,
    operation_type: names.join(' '),
    ...more,
  })
}
