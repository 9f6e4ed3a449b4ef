import { computed, onScopeDispose, watch } from 'vue'
import { paintSchedule } from '@/components/common/table/paintSchedule'
import type { QuoteTableCell } from '@/components/common/table/quoteTable'
import { useViewActivity } from '@/components/common/viewActivity'
import type { SnapshotRecord } from '@/contract/security'
import { splitKey } from '@/dictionaries/identity/securities'
import { useLiveQuotes } from '@/market_data/live/useLiveQuotes'
import { cellWriter } from './cells'
import { INDEX, type LiveColumn } from './columns'

export interface LiveCellsSetup<Row> {
  rows: () => readonly Row[]
  columns: () => readonly LiveColumn<Row>[]
  /** The key text of the quote that feeds the columns which name no other. */
  ownCode?: (row: Row) => string
  /** What else a row needs, for cells that are computed. */
  moreCodes?: (row: Row) => readonly string[]
  /** The rows that are subscribed, from one index to before another; all without it. */
  liveRange?: () => [from?: number, to?: number]
  /** Cells of the body have changed in place: eight times a second at most. */
  onWritten: () => void
}

/**
 * The cells of some rows, live while the view is shown. A push only notes which rows it concerns; they are written
 * when the table is next painted, however many pushes have come by then.
 */
export function useLiveCells<Row>(setup: LiveCellsSetup<Row>) {
  const quotes = new Map<string, SnapshotRecord>()
  const quoteOf = (key: string) => quotes.get(key)
  const changed = new Set<string>()

  const table = computed(() => {
    const columns = setup.columns()
    const writers = columns.map(cellWriter)
    const body: QuoteTableCell[][] = []
    /** By code, what writes each row that it feeds. */
    const fed = new Map<string, (() => void)[]>()
    const codesOfRows: string[][] = []

    setup.rows().forEach((row, index) => {
      const own = setup.ownCode?.(row)
      const codes = columns.map(({ code }) => (code ? code(row) : own))
      const number = { content: index + 1 }
      function write() {
        body[index] = writers.map((writer, i) =>
          columns[i]!.id === INDEX ? number : writer({ row, quote: quoteOf(codes[i]!), quoteOf }),
        )
      }
      write()
      const feeding = [...new Set([...codes, ...(setup.moreCodes?.(row) ?? [])])]
      codesOfRows[index] = feeding.flatMap((code) => code || [])
      for (const code of codesOfRows[index]) fed.set(code, [...(fed.get(code) ?? []), write])
    })
    return { body, fed, codesOfRows }
  })

  // In an order of their own: another order of the rows is no reason to subscribe again.
  const liveCodes = computed(() =>
    [...new Set(table.value.codesOfRows.slice(...(setup.liveRange?.() ?? [])).flat())].sort(),
  )

  const schedule = paintSchedule(() => {
    const { fed } = table.value
    for (const write of new Set([...changed].flatMap((code) => fed.get(code) ?? []))) write()
    changed.clear()
    setup.onWritten()
  })
  onScopeDispose(schedule.cancel)

  function forget(keys: Iterable<string>) {
    for (const key of keys) if (quotes.delete(key)) changed.add(key)
    schedule.request()
  }

  const view = useViewActivity()
  const { isRefused } = useLiveQuotes(() => liveCodes.value, {
    active: () => view.isActive,
    asksForRights: true,
    onQuotes(pushed, keys) {
      keys.forEach((key, index) => {
        quotes.set(key, pushed[index]!)
        changed.add(key)
      })
      schedule.request()
    },
    onReset: (markets) =>
      forget([...quotes.keys()].filter((key) => markets.includes(splitKey(key).finance_mic))),
    onForgotten: forget,
  })
  watch(table, ({ fed }) => {
    for (const code of quotes.keys()) if (!fed.has(code)) quotes.delete(code)
  })

  return {
    /** Without rows while the user may see the quotes of none. */
    body: computed(() => (isRefused.value ? [] : table.value.body)),
    quoteOf,
    isRefused,
  }
}
