import { h, type FunctionalComponent } from 'vue'
import type { CellBuilder } from './quoteTable'

/** Shows what a column's builder makes of a cell. */
export const TableColumn: FunctionalComponent<{
  render: CellBuilder
  row?: unknown
  index?: number
  column?: unknown
}> = ({ render, row, index, column }) =>
  render(h, column === undefined ? { row, index } : { row, index, column })
TableColumn.props = ['render', 'row', 'index', 'column']
