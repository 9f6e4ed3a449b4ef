/*
 * Describes the columns of the bond index tables as data for the live table. Small builders add
 * what several columns share: decimals taken from the quote, blanks before the first price, and a
 * price paired with its rate. The name and date columns are used in several lists, so a change to
 * them shows in each.
 */
import type { CellRule, LiveColumn } from '@/components/quotes/live_table/columns'
import { groupValue } from '@/components/quotes/shared/businessGroups'
import type { ListedSecurity } from '@/components/quotes/shared/listedSecurity'
import { handleColor } from '@/dictionaries/format/fields'

type Column = LiveColumn<ListedSecurity>

/** The three prices of an index, by their groups. */
export const indexLines = [
  { id: 'profit', name: '总收益', businessType: 1 },
  { id: 'full_price', name: '全价', businessType: 4 },
  { id: 'net_price', name: '净价', businessType: 2 },
]

/** With the decimals of the index, whatever the field has elsewhere, in units of `divisor`. */
const figure = (divisor = 1): CellRule<ListedSecurity> => ({
  // 250,000,000 with a divisor of 1e8 and a `tick_size` of 2 becomes "2.50"; without a quote there
  // are no decimals.
  format: (value, { quote }) => (Number(value) / divisor).toFixed(quote?.tick_size ?? 0),
})

const nameColumn: Column = {
  id: 'prod_name',
  name: '名称',
  width: 230,
  align: 'left',
  isFrozen: true,
}
const dateColumn: Column = { id: 'market_date', name: '日期', width: 96 }

/** Before its first price of a day an index bears no time, and its figures say nothing. */
const onceTimed = (column: Column): Column => ({
  ...column,
  // Stands after the spread and replaces a `value` of the column's own. It reads the quote by the
  // column's id, which therefore has to be the name of the field.
  value: ({ quote }) =>
    quote?.data_timestamp ? groupValue(quote, undefined, column.id) : undefined,
})

/**
 * Coloured against `business_final_px`: 101 over 100 is a rise. The changes in the list below have
 * 0 as their base instead.
 */
const price = (id: string, name: string): Column => ({ id, name, base: 'business_final_px' })

export const priceColumns: Column[] = [
  {
    ...nameColumn,
    id: 'data_name',
    // Outside `onceTimed`, so that the name shows before the first price; the row's own name fills
    // in until the quote has one.
    value: ({ row, quote }) => groupValue<string>(quote, undefined, 'data_name') ?? row.prod_name,
  },
  ...(
    [
      price('last_px', '现价'),
      { id: 'px_change_rate', name: '涨幅%', decimals: 2, base: 0 },
      { id: 'px_change', name: '涨跌', base: 0 },
      { id: 'business_amount', name: '成交量(亿)', ...figure(1e8), color: 'number' },
      { id: 'business_balance', name: '金额(亿)', ...figure(1e8), color: 'number' },
      price('open_px', '开盘'),
      price('high_px', '最高'),
      price('low_px', '最低'),
      { id: 'data_timestamp', name: '时间' },
      dateColumn,
    ] satisfies Column[]
  ).map(onceTimed),
]

/**
 * Not wrapped in `onceTimed`: these prices show without a time too.
 */
export const cdsColumns: Column[] = [nameColumn, { id: 'last_px', name: '现价' }, dateColumn]

/**
 * Makes two columns of one line, the price of its group and the rate beside it.
 */
function withRate({ id, name, businessType: group }: (typeof indexLines)[number]): Column[] {
  // A group without a price shows no rate either, even if the quote bears one.
  const rate: Column['value'] = ({ quote }) =>
    groupValue(quote, group) === undefined ? undefined : groupValue(quote, group, 'px_change_rate')
  // Both columns take their colour from the rate, so a price of 130 with a rate of -0.02 is shown
  // as a fall.
  const color: Column['color'] = (source) => handleColor('px_change', rate(source))
  return [
    { id, name, group, field: 'last_px', color },
    {
      id: `${id}_px_change_rate`,
      name: `${name}涨幅%`,
      width: 96,
      value: rate,
      ...figure(),
      color,
    },
  ]
}

/**
 * The three lines become six columns, with ids such as `net_price` and `net_price_px_change_rate`.
 * The figures after them take their decimals from the quote: a market value of 1.5e16 at four
 * decimals reads 150.0000.
 */
export const otherColumns: Column[] = [
  nameColumn,
  ...indexLines.flatMap(withRate),
  { id: 'mature_rate', name: '平均到期收益率%', width: 120, ...figure() },
  { id: 'market_value', name: '总市值(亿元）', width: 110, ...figure(1e14), color: 'number' },
  { id: 'modified_duration', name: '平均修正久期', width: 96, ...figure() },
  { id: 'modified_convexity', name: '平均凸性', ...figure() },
  { id: 'basic_point', name: '平均基点价值', width: 96, ...figure() },
  dateColumn,
]
