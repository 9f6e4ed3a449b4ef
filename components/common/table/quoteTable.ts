import type { CSSProperties, h, VNodeChild } from 'vue'

/** Builds what a cell shows when text is not enough. */
export type CellBuilder = (
  element: typeof h,
  cell: { row?: unknown; index?: number; column?: unknown },
) => VNodeChild

export interface QuoteTableColumn {
  id: string
  /** Line breaks and plain marks such as `<b>` show; everything else is text. */
  name: string
  /** The header's tooltip; by default the name, when it is cut off. */
  title?: string
  /** The header wears a padlock. */
  isLocked?: boolean
  /** A click on the header sorts by the column. */
  canSort?: boolean
  /** A click on the header asks for the unsorted order. */
  canRecover?: boolean
  /** The style of the header and every cell. A column whose position is "sticky" stays while others scroll. */
  commonStyle?: CSSProperties
  headerStyle?: CSSProperties
  render?: CellBuilder
}

export interface QuoteTableCell {
  content?: unknown
  class?: string
  style?: CSSProperties
  title?: string
}

/** What the rows stand for. */
export interface RowSource<Row = unknown> {
  /** Clicks and menus hand this over, as it was when they began. */
  rowAt?: (index: number) => Row
  /** Tells a row again after a load, where that makes new records. */
  keyOf?: (row: NonNullable<Row>) => unknown
}

export interface QuoteTableData<Row = unknown> extends RowSource<Row> {
  header: QuoteTableColumn[]
  /** One cell a column. Plain objects: after a change inside one, call the table's `repaint`. */
  body?: QuoteTableCell[][]
  /** In place of a body, for an owner that keeps numbers: only the cells in sight are asked for. */
  cells?: { rowCount: number; at(row: number, column: number): QuoteTableCell | undefined }
  /** A fixed height of the body in px; without it the table fills its parent. */
  bodyHeight?: number
  tableStyle?: CSSProperties
  tableShrink?: number
}

/** A table that sorts nothing: its columns need no ids. */
export interface CustomTableData extends Omit<QuoteTableData, 'header' | 'cells'> {
  header: Partial<Pick<QuoteTableColumn, 'name' | 'commonStyle' | 'headerStyle' | 'render'>>[]
}

export interface CellPosition {
  rowIndex: number
  colIndex: number
}

/** The cell that the user has clicked, in the row that was pressed. */
export interface ClickedCell<Row = unknown> extends CellPosition {
  row: Row
}

export type SortDirection = '' | 'up' | 'down'

export interface SortState {
  id: string
  direction: SortDirection
}
