import type { StockCodeKey } from '@/contract/security'
import { keyOf } from '@/dictionaries/identity/securities'
import type { Tenor } from '../charts/series/useTenorCurve'
import type { CellRule, LiveColumn } from './columns'

export interface MatrixRow {
  title: string
  /** One for each column; nothing where the cell has none. A type that is left empty is looked up. */
  securities: readonly (StockCodeKey | undefined)[]
  /** For the columns to read, where several rows show sides of the same securities. */
  group?: number
  /** The column in which the row meets itself: that cell is blank, and cannot be selected. */
  blankAt?: number
}

/** A column of a matrix. Without a field, its cells show the last price. */
export type MatrixColumn = Omit<CellRule<MatrixRow>, 'code'> &
  Pick<LiveColumn<MatrixRow>, 'name' | 'width' | 'align'> & {
    /** The column only tells something of its row: a click does not select it. */
    isInert?: boolean
  }

/** Both count from 0; the titles are no column. */
export interface MatrixCell {
  row: number
  column: number
}

const ROW_TITLE = 'row-title'

const keyAt = ({ securities }: MatrixRow, column: number) =>
  securities[column] && keyOf(securities[column])

/** A matrix is a table whose every column has a code of its own. */
export const matrixColumns = (
  columns: readonly MatrixColumn[],
  corner: Pick<LiveColumn<MatrixRow>, 'name' | 'hint' | 'width'>,
): LiveColumn<MatrixRow>[] => [
  { id: 'title', ...corner, align: 'left', isFrozen: true, color: () => ROW_TITLE },
  ...columns.map((column, index) => ({
    field: 'last_px',
    ...column,
    id: String(index),
    code: (row: MatrixRow) => keyAt(row, index),
    isBlank: (row: MatrixRow) => row.blankAt === index,
  })),
]

/** The curve down a column, for `useCurvePoints`. */
export const tenorsOfColumn = (rows: readonly MatrixRow[], column: number): Tenor[] =>
  rows.map((row) => ({ name: row.title, key: keyAt(row, column) }))
