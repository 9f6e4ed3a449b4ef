// @ts-ignore: a package of this folder alone, which the checks of the terminal do without.
import { AllCommunityModule, createGrid, ModuleRegistry } from 'ag-grid-community'
import { createApp, h, type App } from 'vue'
import '@/components/common/styles/index.css'
import type { QuoteTableCell } from '@/components/common/table/quoteTable'
import QuoteTable from '@/components/common/table/QuoteTable.vue'

/** The page in which `table.ts` measures; it calls these functions. */

const COLUMNS = 20
const ROW_HEIGHT = 26
const keys = Array.from({ length: COLUMNS }, (_, index) => `field${index}`)
const app = document.querySelector<HTMLElement>('#app')!

/** A figure whose sign decides its colour, as on a board. */
const figure = (row: number, column: number) => ((row * 13 + column * 7) % 41) - 20
const colourOf = (value: number) => (value > 0 ? 'increase' : value < 0 ? 'decrease' : 'flat')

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
  const body = Array.from({ length: rows }, (_, row) =>
    keys.map((_, column) => cell(figure(row, column))),
  )
  const header = keys.map((id) => ({ id, name: id, commonStyle: { width: '60px' } }))
  let table: InstanceType<typeof QuoteTable> | undefined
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
  ModuleRegistry.registerModules([AllCommunityModule])
  const rowData = Array.from({ length: rows }, (_, id) =>
    Object.fromEntries([['id', id], ...keys.map((key, column) => [key, figure(id, column)])]),
  ) as Row[]
  const grid = createGrid(app, {
    rowData,
    rowHeight: ROW_HEIGHT,
    headerHeight: ROW_HEIGHT,
    getRowId: ({ data }: { data: Row }) => String(data.id),
    columnDefs: keys.map((field) => ({
      field,
      width: 76,
      valueFormatter: ({ value }: { value: number }) => value.toFixed(2),
      cellClass: ({ value }: { value: number }) => colourOf(value),
    })),
  })
  let update = new Map<number, Row>()
  return {
    change(row, column, value) {
      const data = update.get(row) ?? { ...rowData[row]! }
      data[keys[column]!] = value
      rowData[row] = data
      update.set(row, data)
    },
    // Its own way for many changes: merged, and applied ten times a second, as often as ours.
    changed() {
      grid.applyTransactionAsync({ update: [...update.values()] })
      update = new Map()
    },
    close: () => grid.destroy(),
  }
}

const tables = { devuzud: openOurs, 'ag-grid-community': openGrid }
let table: Table | undefined

const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms))

export const bench = {
  open(name: keyof typeof tables, rows: number) {
    table?.close()
    app.replaceChildren()
    table = tables[name](rows)
  },

  /** Changes so many cells of the first 50 rows a second, spread as pushes are. */
  async change(cellsPerSecond: number, seconds: number) {
    const every = 20
    const each = (cellsPerSecond * every) / 1000
    const start = performance.now()
    for (let tick = 0, count = 0; tick < (seconds * 1000) / every; tick++) {
      for (let i = 0; i < each; i++, count++)
        table!.change((count * 7) % 50, (count * 3) % COLUMNS, figure(count, tick))
      table!.changed()
      await pause(start + (tick + 1) * every - performance.now())
    }
  },

  rowElements: () => app.querySelectorAll('.grid-row').length,
}

Object.assign(window, { bench })
