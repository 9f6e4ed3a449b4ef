import { ref, shallowRef, triggerRef, watch, type Ref, type ShallowRef } from 'vue'
import type { SnapshotRecord } from '@/contract/security'
import { usePanelQuotes } from '../usePanelQuotes'
import { keepTrying } from './keepTrying'

/** Where the rows of a day come from. */
export interface TapeSource<Row> {
  /** The newest rows of the server's list but for so many, oldest first. Rejects when it gets no answer. */
  page(skipped: number): Promise<Row[]>
  /** What a quote adds to the tape. */
  read(quote: SnapshotRecord): Row | undefined
  /** Orders rows by their time on the trading day. */
  place(row: Row): number
}

export interface TapeOptions<Row> {
  key: () => string
  /** Rows of a page; -1 for the whole day. */
  pageSize: number
  /** Called with the first quote of every subscription: a tape begins anew with it. */
  open(first: SnapshotRecord): TapeSource<Row> | Promise<TapeSource<Row>>
}

/**
 * The rows of a trading day: pages of history, and behind them a row for every quote that tells something new. Live
 * rows stand there at once; history comes before them as soon as it is loaded.
 */
export function useTape<Row>({ key, pageSize, open }: TapeOptions<Row>): Tape<Row> {
  const rows = shallowRef<Row[]>([])
  const hasFailed = ref(false)
  let source: TapeSource<Row> | undefined
  let signal = new AbortController().signal
  let hasOlder = false

  function clear() {
    source = undefined
    rows.value = []
    hasFailed.value = false
    hasOlder = false
  }
  watch(key, clear)

  async function loadNewest({ page, place }: TapeSource<Row>, ownSignal: AbortSignal) {
    const newest = await keepTrying(
      () => page(0),
      ownSignal,
      () => (hasFailed.value = true),
    )
    if (!newest) return
    const end = newest.length ? place(newest.at(-1)!) : -1
    rows.value = [...newest, ...rows.value.filter((row) => place(row) > end)]
    hasFailed.value = false
    hasOlder = pageSize > 0 && newest.length >= pageSize
  }

  const quotes = usePanelQuotes(key, {
    async load(first, ownSignal) {
      const opened = await open(first)
      if (ownSignal.aborted) return
      clear()
      source = opened
      signal = ownSignal
      void loadNewest(opened, ownSignal)
    },
    onQuotes(quotes) {
      const made = quotes.flatMap((quote) => source?.read(quote) ?? [])
      if (!made.length) return
      rows.value.push(...made)
      triggerRef(rows)
    },
  })

  /** Puts the page before the oldest row; answers how many rows that are. */
  async function loadOlder(): Promise<number> {
    const [asked, ownSignal, first] = [source, signal, rows.value[0]]
    if (!hasOlder || !asked || first === undefined) return 0
    hasOlder = false
    try {
      const page = await asked.page(rows.value.length)
      if (ownSignal.aborted) return 0
      // New trades have moved the server's list on: its page overlaps what is here.
      const older = page.filter((row) => asked.place(row) < asked.place(first))
      rows.value = [...older, ...rows.value]
      hasOlder = page.length >= pageSize
      return older.length
    } catch {
      hasOlder = !ownSignal.aborted
      return 0
    }
  }

  return { key, rows, hasFailed, loadOlder, quote: () => quotes.get() }
}

export interface Tape<Row> {
  /** Which security it is of. */
  key: () => string
  /** Oldest first. A plain list that grows: only the reference says that it did. */
  rows: Readonly<ShallowRef<readonly Row[]>>
  /** History could not be loaded yet. */
  hasFailed: Readonly<Ref<boolean>>
  /** Puts older rows before the first one; answers how many. */
  loadOlder: () => Promise<number>
  /** The last quote. */
  quote: () => SnapshotRecord | undefined
}
