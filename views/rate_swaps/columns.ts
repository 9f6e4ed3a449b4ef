/*
 * Declares the columns of the swap tables as data. Small makers return rules that say which field
 * of which group a cell reads and what it is coloured against; `columnsOf` puts the tenor in front
 * and adds layout and decimals. Most tables read one record for a row, but the standard one joins
 * three through `code`.
 */
import type { CellRule, LiveColumn } from '@/components/quotes/live_table/columns'
import { groupValue } from '@/components/quotes/shared/businessGroups'
import type { StockCodeKey } from '@/contract/security'
import { keyOf } from '@/dictionaries/identity/securities'

export type TenorRow = StockCodeKey & { tenor: string }

type Rule = CellRule<TenorRow>
type Entry = [name: string, rule: Rule]

/** The groups of deals, and those of quotes and curves. */
export const [LATEST, WEIGHTED] = [1, 2]
/**
 * 2 is the weighted mean in a record of deals but the bid in one of quotes, so a group number
 * means something only together with its record.
 */
export const [BID, OFFER, MEAN] = [2, 3, 4]

/** A standard swap is listed by its deals. Its quotes end in ".Q", its settlement rates in ".S". */
export const withEnding = (row: TenorRow, ending: string): TenorRow => ({
  ...row,
  prod_code: row.prod_code.replace(/\.T$/, ending),
})

const FROZEN_WIDTH = 100
const LONG_NAME = 5

/** The tenor comes first. So many columns stay while the others scroll. */
function columnsOf(frozen: number, entries: Entry[]): LiveColumn<TenorRow>[] {
  // The tenor counts among the frozen columns, so 2 keeps it and one more. A rule is spread last
  // below and may override the defaults.
  const all: Entry[] = [['期限', { value: ({ row }) => row.tenor }], ...entries]
  return all.map(([name, rule], index) => ({
    id: name,
    name,
    align: index ? 'right' : 'left',
    isFrozen: index < frozen,
    width: index < frozen || name.length > LONG_NAME || name.endsWith('日期') ? FROZEN_WIDTH : 80,
    decimals: 4,
    ...rule,
  }))
}

const time = (group?: number): Rule => ({ field: 'data_timestamp', group })
const date = (group?: number): Rule => ({ field: 'market_date', group })

/**
 * The colour follows from the side alone; the price is compared with nothing.
 */
const side = (group: number): Rule => ({
  field: 'last_px',
  group,
  color: group === BID ? 'increase' : 'decrease',
})

const size = (group: number): Rule => ({
  field: 'volume_piece',
  group,
  format: (amount) => (amount ? String(Number(amount) / 1e6) : '0.0000'),
})

/**
 * The base comes from the same group, so a mean is measured against the former mean, not against
 * the former close.
 */
const rate = (group: number, field = 'last_px'): Rule => ({
  field,
  group,
  base: 'business_final_px',
})

/**
 * A group may carry a px_change without a price of today. Such a change, say 0.3, stays hidden;
 * otherwise base 0 colours it by its sign.
 */
const change = (group: number): Rule => ({
  value: ({ quote }) =>
    groupValue(quote, group) === undefined ? undefined : groupValue(quote, group, 'px_change'),
  base: 0,
})

/**
 * A former rate shows only beside its date: without business_last_closedate the cell stays empty
 * even if the rate is there.
 */
const previous = (group: number): Rule => ({
  value: ({ quote }) =>
    groupValue(quote, group, 'business_last_closedate')
      ? groupValue(quote, group, 'business_final_px')
      : undefined,
})

export const dealColumns = columnsOf(2, [
  ['最新利率', rate(LATEST)],
  ['涨跌', change(LATEST)],
  ['加权平均利率', rate(WEIGHTED)],
  ['均价涨跌', change(WEIGHTED)],
  ['开盘利率', rate(LATEST, 'open_px')],
  ['最高利率', rate(LATEST, 'high_px')],
  ['最低利率', rate(LATEST, 'low_px')],
  ['时间', time()],
  ['日期', date()],
  ['前收盘利率', previous(LATEST)],
  ['前加权平均利率', previous(WEIGHTED)],
  ['上交易日期', { field: 'business_last_closedate', group: LATEST, format: 'date' }],
])

const order = (name: string, group: number): Entry[] => [
  [`${name}价`, side(group)],
  [`${name}量(万元)`, size(group)],
  [`${name}时间`, time(group)],
]

export const bestColumns = columnsOf(2, [
  ...order('报买', BID),
  ['报买日期', date(BID)],
  ...order('报卖', OFFER),
  ['报卖日期', date(OFFER)],
])

/**
 * Points the columns at a sibling record, while the row itself stays the one of the deals.
 */
const ofRecord = (ending: string, entries: Entry[]) =>
  entries.map(([name, rule]): Entry => [
    name,
    { ...rule, code: (row) => keyOf(withEnding(row, ending)) },
  ])

/**
 * Each record brings its own base: a settlement of 1.55 falls against 1.60, while a deal at 1.52
 * rises against 1.50.
 */
const price = (field: string): Rule => ({ field, base: 'preclose_px' })

export const standardColumns = columnsOf(2, [
  ...ofRecord('.S', [
    ['结算利率', price('last_px')],
    ['结算日期', date()],
  ]),
  ['最新价', price('last_px')],
  ['开盘价', price('open_px')],
  ['最高价', price('high_px')],
  ['最低价', price('low_px')],
  ['成交时间', time()],
  ...ofRecord('.Q', [...order('报买', BID), ...order('报卖', OFFER)]),
])

export const curveColumns = columnsOf(1, [
  ['报买', side(BID)],
  ['报卖', side(OFFER)],
  ['均值', { field: 'last_px', group: MEAN }],
  ['时间', time()],
  ['日期', date()],
])
