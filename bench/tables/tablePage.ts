/*
 * Fills `#app` with either our quote table or the rival grid, both holding the same figures, and
 * changes their cells at a set rate. `bench.open` must run before the rest, as it closes the last
 * table and sets the one that `change` writes to. Within a burst, changes are only gathered; one
 * call of `changed` at its end shows them together.
 */
import { createApp, h, type App, type ComponentPublicInstance } from 'vue'
import '@/components/common/styles/index.css'
import type { QuoteTableCell } from '@/components/common/table/quoteTable'
import QuoteTable from '@/components/common/table/QuoteTable.vue'
import { inBursts } from './pace'
import { colourOf, openRival } from './rival'

/** The page in which `table.ts` measures; it calls these functions. */

const COLUMNS = 20
const keys = Array.from({ length: COLUMNS }, (_, index) => `field${index}`)
const app = document.querySelector<HTMLElement>('#app')!

/** A figure whose sign decides its colour, as on a board. */
const figure = (row: number, column: number) => ((row * 13 + column * 7) % 41) - 20

interface Table {
  change: (row: number, column: number, value: number) => void
  /** After the changes of one moment. */
  changed: () => void
  close: () => void
}

function openOurs(rows: number): Table {
  const cell = (value: number): QuoteTableCell => ({
    content: value.toFixed(2),
    class: colourOf(value),
  })
  // The table keeps these very arrays, and `change` replaces cells in them. They are plain data
  // that Vue does not watch, hence the call of `repaint`.
  const body = Array.from({ length: rows }, (_, row) =>
    keys.map((_, column) => cell(figure(row, column))),
  )
  const header = keys.map((id) => ({ id, name: id, commonStyle: { width: '60px' } }))
  // Set by the ref once the page is mounted, so `changed` may not be called before.
  let table: (ComponentPublicInstance & { repaint(): void }) | null
  const page: App = createApp(() =>
    h(QuoteTable, {
      ref: (instance) => (table = instance as typeof table),
      quoteTable: { header, body },
      selectedIndex: 0,
    }),
  )
  page.mount(app)
  return {
    change: (row, column, value) => void (body[row]![column] = cell(value)),
    changed: () => table!.repaint(),
    close: () => page.unmount(),
  }
}

type Row = Record<string, number>

function openGrid(rows: number): Table {
  const rowData = Array.from({ length: rows }, (_, id) =>
    Object.fromEntries([['id', id], ...keys.map((key, column) => [key, figure(id, column)])]),
  ) as Row[]
  const { grid, put, apply } = openRival<Row>(app, {
    rowData,
    headerHeight: 26,
    getRowId: ({ data }: { data: Row }) => String(data.id),
    columnDefs: keys.map((field) => ({
      field,
      width: 76,
      valueFormatter: ({ value }: { value: number }) => value.toFixed(2),
      cellClass: ({ value }: { value: number }) => colourOf(value),
    })),
  })
  return {
    // The new row is stored at once because `put` keeps only the last row of each id. If a burst
    // changes columns 1 and 4 of row 3, the second copy is made from the first and carries both.
    change: (row, column, value) =>
      put(row, (rowData[row] = { ...rowData[row], [keys[column]!]: value })),
    changed: apply,
    close: () => grid.destroy(),
  }
}

const tables = { devuzud: openOurs, 'ag-grid-community': openGrid }
let table: Table | undefined

export const bench = {
  open(name: keyof typeof tables, rows: number) {
    table?.close()
    app.replaceChildren()
    table = tables[name](rows)
  },

  /** Changes so many cells of the first 50 rows a second, spread as pushes are. */
  async change(cellsPerSecond: number, seconds: number) {
    await inBursts(cellsPerSecond, seconds, (tick, changes) => {
      // Count 10 goes to row 20, column 10. The pairs repeat after 100 counts, so the same 100
      // cells change again and again; `tick` stands in for the column in `figure` to give them new
      // values. The table needs at least 50 rows.
      for (const count of changes)
        table!.change((count * 7) % 50, (count * 3) % COLUMNS, figure(count, tick))
      table!.changed()
    })
  },

  rowElements: () => app.querySelectorAll('.grid-row').length,
}

Object.assign(window, { bench })
