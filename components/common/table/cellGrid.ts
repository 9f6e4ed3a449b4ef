import { h, render, type AppContext, type CSSProperties } from 'vue'
import { getDevicePixelRatio } from '@/app_shell/utils/domUtils'
import { notePresses } from '../rows/notePresses'
import './cellGrid.css'
import type { CellBuilder, QuoteTableCell, RowSource } from './quoteTable'
import { TableColumn } from './TableColumn'

export interface GridColumn {
  commonStyle?: CSSProperties
  render?: CellBuilder
}

/** What a grid shows at a moment. Only rows in sight are asked for. */
export interface GridView<Row = unknown> extends RowSource<Row> {
  first: number
  count: number
  total: number
  rowHeight: number
  cellAt: (row: number, column: number) => QuoteTableCell | undefined
  isActive: (row: number) => boolean
  /** The marked cell of a row, where not the whole row is marked. */
  activeColumn?: (row: number) => number
  draggable?: boolean
}

const nothing: QuoteTableCell = {}
/** A cell drawn for the first time differs from every content, an absent one included. */
const undrawn = Symbol('undrawn')

interface DrawnCell {
  element: HTMLElement
  text: Text
  content: unknown
  class?: string
  style?: CSSProperties
  title?: string
  active: boolean
  /** The text may not fit. */
  long: boolean
}

interface DrawnRow {
  element: HTMLElement
  cells: DrawnCell[]
  height: number
  active: boolean
}

/**
 * Draws rows of cells into an element without a virtual copy of them: a paint compares each cell
 * with what it shows and writes only what changed. There are as many row elements as rows in sight.
 */
export function createCellGrid<Row>(body: HTMLElement, context: AppContext | null = null) {
  let columns: readonly GridColumn[] = []
  const rows: DrawnRow[] = []
  let view: GridView<Row> | undefined

  function createCell(column: GridColumn): DrawnCell {
    const element = document.createElement('div')
    const text = document.createTextNode('')
    element.setAttribute('role', 'cell')
    Object.assign(element.style, column.commonStyle)
    if (!column.render) element.append(text)
    const cell = { element, text, content: undrawn, active: false, long: !!column.render }
    element.className = classOf(cell, column)
    return cell
  }

  function createRow(): DrawnRow {
    const element = document.createElement('div')
    element.className = 'grid-row'
    element.setAttribute('role', 'row')
    const cells = columns.map(createCell)
    element.append(...cells.map((cell) => cell.element))
    body.append(element)
    return { element, cells, height: 0, active: false }
  }

  function removeRow(row: DrawnRow) {
    for (const [index, { element }] of row.cells.entries())
      if (columns[index]?.render) render(null, element)
    row.element.remove()
  }

  function paintContent(drawn: DrawnCell, content: unknown, column: GridColumn) {
    drawn.content = content
    if (!column.render) {
      const text = content == null ? '' : String(content)
      drawn.text.data = text
      const long = mayBeCut(text, column)
      if (long !== drawn.long) drawn.element.classList.toggle('long', (drawn.long = long))
      return
    }
    const node = h(TableColumn, { render: column.render, column: content })
    node.appContext = context
    render(node, drawn.element)
  }

  function paintCell(drawn: DrawnCell, cell: QuoteTableCell, column: GridColumn, active: boolean) {
    if (drawn.content !== cell.content) paintContent(drawn, cell.content, column)
    if (drawn.active !== active) drawn.element.setAttribute('aria-selected', String(active))
    if (drawn.class !== cell.class || drawn.active !== active) {
      drawn.class = cell.class
      drawn.active = active
      drawn.element.className = classOf(drawn, column)
    }
    if (drawn.style !== cell.style) {
      drawn.style = cell.style
      drawn.element.style.cssText = ''
      Object.assign(drawn.element.style, column.commonStyle, cell.style)
    }
    if (drawn.title !== cell.title) {
      drawn.title = cell.title
      drawn.element.title = cell.title ?? ''
    }
  }

  /** Owners build their columns anew with every load; equal ones keep the rows that are there. */
  function setColumns(next: readonly GridColumn[]) {
    if (next === columns) return
    const isSame = columns.length === next.length && next.every(isSameAs(columns))
    if (!isSame) for (const row of rows.splice(0)) removeRow(row)
    columns = next
  }

  function paint(wanted: GridView<Row>) {
    view = wanted
    const shown = Math.max(0, Math.min(view.count, view.total - view.first))
    for (const row of rows.splice(shown)) removeRow(row)
    while (rows.length < shown) rows.push(createRow())
    const ratio = getDevicePixelRatio()
    const edge = (line: number) => Math.round(line * wanted.rowHeight * ratio) / ratio

    for (const [line, row] of rows.entries()) {
      const index = view.first + line
      const active = view.isActive(index)
      const activeColumn = view.activeColumn?.(index) ?? -1
      // Rows are clipped to whole pixels of the screen: between two that end within one, a line would stay empty.
      const height = edge(line + 1) - edge(line)
      if (row.height !== height) {
        row.height = height
        row.element.style.height = row.element.style.lineHeight = `${height}px`
      }
      if (row.active !== active) {
        row.active = active
        row.element.classList.toggle('active', active)
        row.element.setAttribute('aria-selected', String(active))
      }
      if (view.draggable !== undefined) row.element.draggable = view.draggable
      for (const [position, column] of columns.entries())
        paintCell(
          row.cells[position]!,
          view.cellAt(index, position) ?? nothing,
          column,
          position === activeColumn,
        )
    }
  }

  /** The line in the window and the column under the pointer. */
  function find(event: Event) {
    const target = event.target as Element
    const line = rows.findIndex(({ element }) => element.contains(target))
    const column = rows[line]?.cells.findIndex(({ element }) => element.contains(target)) ?? -1
    return line < 0 ? undefined : { line, column: Math.max(0, column) }
  }

  const rowOf = notePresses(body, (event) => {
    const found = find(event)
    return found && rowAt(found.line)
  })
  const rowAt = (line: number) => view?.rowAt?.(view.first + line)
  const keyOf = (row?: Row) => row && (view?.keyOf?.(row) ?? row)

  /** What a click, a double-click or a menu is for: the row that it began on, wherever that stands by now. */
  function aim(event: Event) {
    const found = find(event)
    if (!found) return undefined
    const row = rowOf(event)
    const now = row ? rows.findIndex((_, line) => keyOf(rowAt(line)) === keyOf(row)) : -1
    return { row, column: found.column, line: now < 0 ? found.line : now }
  }

  return { setColumns, paint, find, aim, clear: () => setColumns([]) }
}

const isSameAs = (columns: readonly GridColumn[]) => (column: GridColumn, index: number) =>
  column.render === columns[index]!.render &&
  JSON.stringify(column.commonStyle) === JSON.stringify(columns[index]!.commonStyle)

const usualWidth = 80
const padding = 16

/** A guess on the safe side: measuring would cost more than what it saves. */
function mayBeCut(text: string, { commonStyle }: GridColumn) {
  let length = 0
  for (const character of text) length += character > '~' ? 13 : 7.5
  const width = parseFloat(String(commonStyle?.width)) || usualWidth
  return length > width - padding
}

function classOf(cell: Pick<DrawnCell, 'class' | 'long' | 'active'>, { commonStyle }: GridColumn) {
  const sticky = commonStyle?.position === 'sticky' && 'sticky'
  const names = ['grid-cell', sticky, cell.long && 'long', cell.class, cell.active && 'active']
  return names.filter(Boolean).join(' ')
}
