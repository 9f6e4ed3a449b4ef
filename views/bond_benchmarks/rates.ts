/*
 * Turns the server's rate bond records into rows by term and defines the columns that show them.
 * Each row keeps its raw record: until a quote comes the cells read that, and afterwards they read
 * the quote alone. All columns get the same key, that of the benchmark bond's deals.
 */
import { Measure } from '@/components/bond/codes'
import type { CellSource, LiveColumn } from '@/components/quotes/live_table/columns'
import { groupValue } from '@/components/quotes/shared/businessGroups'
import type { StockCodeKey } from '@/contract/security'
import { keyOf } from '@/dictionaries/identity/securities'
import { words } from '@/dictionaries/words'
import { dealsOf, figureOf, figuresOf, type Benchmark, type BondClass } from './benchmarks'
import { askBenchmarks } from './queries'

export const rateClasses: BondClass[] = [
  { name: '国债', bondType: 1 },
  { name: '国开债', bondType: 2 },
  { name: '非国开', bondType: 3 },
]

export const rateTerms = words('3M 6M 1Y 2Y 3Y 4Y 5Y 6Y 7Y 8Y 9Y 10Y 30Y')

/** A row goes by its term, which stays selected when another bond takes it, and when none does. */
export interface RateRow extends StockCodeKey, Benchmark {
  remainingterm: string
  /** The server's record, whose figures stand until the first quote. */
  record: Record<string, unknown>
}

/**
 * The term doubles as the row's key, while the bond goes into code, which is undefined when the
 * record names no interbank bond. The last close comes from historicaltrendofcouponcode, so
 * "1.8425" becomes 1.8425.
 */
export function toRateRow(record: Record<string, unknown>): RateRow {
  const remainingterm = String(record.remainingterm ?? '')
  return {
    prod_code: remainingterm,
    finance_mic: '',
    hq_type_code: '',
    remainingterm,
    code: dealsOf(record.couponcode),
    preclose_px: figureOf(record.historicaltrendofcouponcode),
    record,
  }
}

/**
 * Value is the class number as text, and the filter keeps the records whose BondType equals it.
 */
export async function askRateRows(Value: string) {
  const Filters = [{ FilterType: 'equal', Field: 'BondType', Value }]
  return (await askBenchmarks('InterestRateDebt', { Filters })).map(toRateRow)
}

const code = (row: RateRow) => row.code && keyOf(row.code)

const figure = (id: 'last_px' | 'px_change') => ({
  id,
  // The two sources are not mixed: a quote without a yield gives no figure, even where the record
  // has one. With a quote of 1.85 and a close of 1.8425 the change is 0.75.
  value: ({ row, quote }: CellSource<RateRow>) =>
    quote ? figuresOf(row, quote)[id] : figureOf(row.record[id]),
})

export const rateColumns = (
  [
    {
      id: 'remainingterm',
      name: '剩余期限',
      align: 'left',
      isFrozen: true,
      value: ({ row }) => row.remainingterm,
    },
    { ...figure('last_px'), name: '最新价', decimals: 4, base: ({ row }) => row.preclose_px },
    { ...figure('px_change'), name: '涨跌BP', decimals: 2, base: 0 },
    {
      id: 'data_timestamp',
      name: '时间',
      value: ({ row, quote }) =>
        quote
          ? groupValue(quote, Measure.Yield, 'data_timestamp')
          : figureOf(row.record.data_timestamp),
    },
  ] satisfies LiveColumn<RateRow>[]
).map((column): LiveColumn<RateRow> => ({ ...column, code, width: 72 }))
