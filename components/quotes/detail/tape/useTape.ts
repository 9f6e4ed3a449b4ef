import { ref, shallowRef, triggerRef, watch, type Ref, type ShallowRef } from 'vue'
import type { SnapshotRecord } from '@/contract/security'
import { usePanelQuotes } from '../usePanelQuotes'
import { keepTrying } from '@/components/common/load/keepTrying'

/** Where the rows of a day come from. */
export interface TapeSource<Row> {
  /** A page of the server's list, oldest first, behind which so many newer rows stand. Rejects without an answer. */
  page(newer: number): Promise<Row[]>
  /** What a quote adds to the tape. */
  read(quote: SnapshotRecord): Row | undefined
  /** Orders rows by their time on the trading day. */
  place(row: Row): number
}

export interface TapeOptions<Row> {
  /** The security that the tape is of. */
  key: () => string
  /** Rows of a page; -1 for the whole day. */
  pageSize: number
  /** Called with the first quote of every subscription: the tape begins anew with it. */
  open(first: SnapshotRecord): TapeSource<Row> | Promise<TapeSource<Row>>
}

export interface Tape<Row> {
  key: () => string
  /** Oldest first. The list itself is plain and grows: only its reference says that it did. */
  rows: Readonly<ShallowRef<readonly Row[]>>
  /** History could not be loaded yet. */
  hasFailed: Readonly<Ref<boolean>>
  /** Puts older rows before the first one; answers how many. */
  loadOlder: () => Promise<number>
  /** The last quote. */
  quote: () => SnapshotRecord | undefined
}

interface Day<Row> {
  source: TapeSource<Row>
  signal: AbortSignal
  /** Where history ends: a quote may come later than the history that it is in. */
  end: number
  hasOlder: boolean
}

/**
 * The rows of a trading day: pages of history, and behind them a row for every quote that tells something new. Live
 * rows stand there at once; history comes before them as soon as it is loaded.
 */
export function useTape<Row>({ key, pageSize, open }: TapeOptions<Row>): Tape<Row> {
  const rows = shallowRef<Row[]>([])
  const hasFailed = ref(false)
  let day: Day<Row> | undefined

  function begin(next?: Day<Row>) {
    day = next
    rows.value = []
    hasFailed.value = false
  }
  watch(key, () => begin())

  async function loadNewest(own: Day<Row>) {
    const { page, place } = own.source
    const tell = () => (hasFailed.value = true)
    const newest = await keepTrying(() => page(0), own.signal, tell)
    if (!newest) return
    if (newest.length) own.end = place(newest.at(-1)!)
    rows.value = [...newest, ...rows.value.filter((row) => place(row) > own.end)]
    own.hasOlder = pageSize > 0 && newest.length >= pageSize
    hasFailed.value = false
  }

  async function loadOlder(): Promise<number> {
    const first = rows.value[0]
    const own = day
    if (!own?.hasOlder || first === undefined) return 0
    const { page, place } = own.source
    // Until the answer, there is nothing more to ask for.
    own.hasOlder = false
    try {
      const loaded = await page(rows.value.length)
      if (own.signal.aborted) return 0
      own.hasOlder = loaded.length >= pageSize
      // New trades have moved the server's list on: the page overlaps what is here.
      const older = loaded.filter((row) => place(row) < place(first))
      rows.value = [...older, ...rows.value]
      return older.length
    } catch {
      own.hasOlder = true
      return 0
    }
  }

  const quotes = usePanelQuotes(key, {
    reloadsAtClose: true,
    async load(first, signal) {
      const source = await open(first)
      if (signal.aborted) return
      const next = { source, signal, end: -1, hasOlder: false }
      begin(next)
      void loadNewest(next)
    },
    onQuotes(received) {
      const { source, end } = day!
      const made = received
        .flatMap((quote) => source.read(quote) ?? [])
        .filter((row) => source.place(row) > end)
      if (!made.length) return
      rows.value.push(...made)
      triggerRef(rows)
    },
  })

  return { key, rows, hasFailed, loadOlder, quote: () => quotes.get() }
}
