/*
 * Lays out the dollar's weighted rates as a matrix with a row for each term and a column for each
 * market. Rows are built from the loaded lists by matching terms, and two further columns give the
 * time and date of the row's latest quote.
 */
import type { CellSource } from '@/components/quotes/live_table/columns'
import type { MatrixColumn, MatrixRow } from '@/components/quotes/live_table/matrix'
import type { SnapshotRecord } from '@/contract/security'
import { keyOf } from '@/dictionaries/identity/securities'
import type { TenorProduct } from './boards'

/** The dollar's weighted rates: among all banks, and among those at home. */
export const weightedRates = [
  { market: 'FXCFES.FDA', name: '银行间利率%', curveName: '银行间美元拆借加权成交利率' },
  { market: 'FXCFES.FDAS', name: '境内银银间利率%', curveName: '境内银银间美元拆借加权成交利率' },
]

/** The first list gives the terms. */
export const weightedRows = (lists: readonly (readonly TenorProduct[])[]): MatrixRow[] =>
  (lists[0] ?? []).map(({ business_term: term }) => ({
    title: String(term),
    securities: lists.map((list) => list.find(({ business_term }) => business_term === term)),
  }))

/**
 * The time decides only when the dates are equal: nine o'clock today is later than five yesterday.
 */
const byTime = (a: SnapshotRecord, b: SnapshotRecord) =>
  Number(a.market_date) - Number(b.market_date) ||
  Number(a.data_timestamp) - Number(b.data_timestamp)

const ofLatest = (name: string, field: 'data_timestamp' | 'market_date'): MatrixColumn => ({
  name,
  field,
  isInert: true,
  // Rates that are missing or not yet quoted drop out, and with none left the cell is undefined.
  // The sort works on the new array from flatMap, so the row keeps its order.
  value: ({ row, quoteOf }: CellSource<MatrixRow>) =>
    row.securities
      .flatMap((rate) => (rate && quoteOf(keyOf(rate))) ?? [])
      .sort(byTime)
      .at(-1)?.[field],
})

/**
 * The lists given to weightedRows must come in the order of weightedRates, as a row's securities
 * are matched to these columns by position.
 */
export const weightedColumns: MatrixColumn[] = [
  ...weightedRates.map(({ name }) => ({ name, width: 130 })),
  ofLatest('时间', 'data_timestamp'),
  ofLatest('日期', 'market_date'),
]
