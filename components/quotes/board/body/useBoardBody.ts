import {
  computed,
  type CSSProperties,
  getCurrentInstance,
  onBeforeUnmount,
  onMounted,
  shallowRef,
  watch,
} from 'vue'
import { createCellGrid, type GridColumn } from '@/components/common/table/cellGrid'
import { paintSchedule } from '@/components/common/table/paintSchedule'
import { TableCell } from '@/components/common/table/TableCell'
import { useWatchedKeys } from '../../shared/useWatchedKeys'
import type { BoardColumn, BoardRow } from '../params'
import './boardBody.css'
import { type BoardCell, fadeMarks, rowCellWriter } from './rowCells'

export interface BoardBodyOptions {
  element: () => HTMLElement | null
  columns: () => readonly BoardColumn[]
  styles: () => readonly CSSProperties[]
  /** The indices of the columns in sight. */
  shownColumns: () => readonly number[]
  comparePrefix: () => string | undefined
  rows: () => readonly BoardRow[]
  /** The number of the first row in the whole list, from 0. */
  first: () => number
  rowHeight: () => number
  /** The line of the selected row in the window. */
  selected: () => number
  draggable: () => boolean
  /** Makes room for a text in its column. */
  fit: (index: number, text: string) => void
}

const gridColumn = ({ render }: BoardColumn, commonStyle: CSSProperties): GridColumn => ({
  commonStyle,
  ...(render && {
    render: (element, { column }) => {
      const cell = column as { data: BoardRow; value: string; field: BoardColumn }
      return element(TableCell, { ...cell, render })
    },
  }),
})

/**
 * Draws the rows in sight. What the user does shows at once; what quotes change is drawn eight times a second, and
 * only where it differs.
 */
export function useBoardBody(options: BoardBodyOptions) {
  const { columns, rows, first, shownColumns, fit } = options
  const grid = shallowRef<ReturnType<typeof createCellGrid<BoardRow>>>()
  const { appContext } = getCurrentInstance()!
  onMounted(() => (grid.value = createCellGrid<BoardRow>(options.element()!, appContext)))

  const watched = useWatchedKeys()
  const write = computed(() =>
    rowCellWriter({
      columns: columns(),
      comparePrefix: options.comparePrefix(),
      watched: watched.value,
    }),
  )
  const numberColumn = computed(() => columns().findIndex(({ id }) => id === 'index'))

  let cellsOf = new WeakMap<BoardRow, BoardCell[]>()
  const changed = new Set<BoardRow>()
  let written: unknown[] = []

  /** Everything is written anew when it is written otherwise, or when other columns come into sight. */
  function forgetOldCells() {
    const wanted = [write.value, shownColumns()]
    if (wanted.every((part, i) => part === written[i])) return
    written = wanted
    cellsOf = new WeakMap()
  }

  function cellsFor(row: BoardRow, now: number): BoardCell[] {
    let cells = cellsOf.get(row)
    if (cells && !changed.has(row)) return cells
    if (!cells) cellsOf.set(row, (cells = []))
    write.value(row, cells, shownColumns(), now)
    for (const index of shownColumns()) {
      const { content } = cells[index] ?? {}
      if (typeof content === 'string') fit(index, content)
    }
    return cells
  }

  const schedule = paintSchedule(paint)

  function paint() {
    if (!grid.value || !columns().length) return
    forgetOldCells()
    const now = performance.now()
    const shown = rows().map((row) => cellsFor(row, now))
    changed.clear()
    shown.forEach((cells, line) => {
      if (numberColumn.value < 0) return
      cells[numberColumn.value] = { content: String(first() + line + 1), markedUntil: 0 }
    })
    const hasMarks = shown.map((cells) => fadeMarks(cells, now)).includes(true)
    grid.value.paint({
      first: 0,
      count: shown.length,
      total: shown.length,
      rowHeight: options.rowHeight(),
      cellAt: (row, column) => shown[row]![column],
      isActive: (row) => row === options.selected(),
      draggable: options.draggable(),
      rowAt: (index) => rows()[index]!,
    })
    if (hasMarks) schedule.request()
  }

  const gridColumns = computed(() =>
    columns().map((column, index) => gridColumn(column, options.styles()[index]!)),
  )
  watch([grid, gridColumns], () => grid.value?.setColumns(gridColumns.value), { flush: 'post' })
  watch(
    () => [
      grid.value,
      gridColumns.value,
      rows(),
      first(),
      options.rowHeight(),
      options.selected(),
      options.draggable(),
      shownColumns(),
      write.value,
    ],
    paint,
    { flush: 'post' },
  )
  onBeforeUnmount(() => {
    schedule.cancel()
    grid.value?.clear()
  })

  const known = new WeakSet<BoardRow>()

  return {
    /** Draws rows whose values have changed: the first ones of a row at once, the others soon. */
    repaint(rowsWithNews: Iterable<BoardRow>) {
      let hasFirst = false
      for (const row of rowsWithNews) {
        changed.add(row)
        hasFirst ||= !known.has(row)
        known.add(row)
      }
      if (hasFirst) paint()
      else schedule.request()
    },
    /** The row that a gesture is for, its line and its column. */
    aim: (event: Event) => grid.value?.aim(event),
  }
}
