import { ref, shallowRef, toValue, triggerRef, watch, type Ref, type ShallowRef } from 'vue'
import { logFailure } from '@/app_shell/utils/logFailure'
import { pause } from '@/app_shell/utils/timing'
import { keepTrying } from '@/components/common/load/keepTrying'
import type { SnapshotRecord } from '@/contract/security'
import { presentDayOf } from '@/market_data/caches/presentDay'
import type { Silence } from '@/market_data/live/requests'
import { CATCHING_UP } from '@/market_data/live/useLiveQuotes'
import { failureOf } from '@/market_data/requests/refused'
import { usePanelQuotes } from '../usePanelQuotes'
import { secondsOf } from './dayClock'
import { WHOLE_DAY } from './history'
import { newerThan, type Ordered, pageBefore, withOlder } from './seams'
import { secondOf } from './ticks'

/** Where the rows of a day come from. */
export interface TapeSource<Row> extends Ordered<Row> {
  /** A page of the server's list, oldest first, behind which so many newer rows stand. Rejects without an answer. */
  page(newer: number, size: number): Promise<Row[]>
  /** What a quote adds to the tape. */
  read(quote: SnapshotRecord): Row | undefined
  /** HHMMSS of a row. With it, a history that ends before the first quote is asked for again. */
  timeOf?(row: Row): number
}

export interface TapeOptions<Row> {
  /** The security that the tape is of. */
  key: () => string
  /** What else the rows depend on, such as the choice of a series. */
  inputs?: () => readonly unknown[]
  /** Rows of a page, or `WHOLE_DAY`. */
  pageSize: number | (() => number)
  /** A failure of the history is logged under this name. */
  logName?: () => string
  /** Called with the first quote of every subscription: the tape begins anew with it. */
  open(first: SnapshotRecord): TapeSource<Row> | Promise<TapeSource<Row>>
}

export interface Tape<Row> {
  /** Changes when the rows become those of something else. */
  key: () => string
  /** Oldest first. The list itself is plain and grows: only its reference says that it did. */
  rows: Readonly<ShallowRef<readonly Row[]>>
  /** Why history is missing; what has failed is asked for again. */
  failure: Readonly<Ref<'failed' | Silence | undefined>>
  /** Puts older rows before the first one; answers how many. */
  loadOlder: () => Promise<number>
  /** The last quote, beside which rows are read, also when it is long ago. */
  quote: () => SnapshotRecord | undefined
}

interface Day<Row> {
  source: TapeSource<Row>
  signal: AbortSignal
  /** The trading day. Loaded once more, it keeps its rows. */
  date: number
  /** The first quote since it was loaded. */
  first: SnapshotRecord
  /** How far the rows reach without a hole, in their order. */
  reach: number
  isNew: (row: Row) => boolean
  hasOlder: boolean
  /** An older page is on its way: until then, there is nothing more to ask for. */
  isPaging?: boolean
  /** The whole day is held: an older page that is still on its way adds nothing. */
  isWhole: boolean
}

const HOUR = 3_600
const DAY = 24 * HOUR

/**
 * How many seconds a row stands before the first quote of its day. A history may be some moments ahead; behind a night,
 * or midnight, the clock has begun anew.
 */
function secondsToQuote<Row>(row: Row, { source, first }: Day<Row>): number {
  const seconds = secondsOf(secondOf(first.data_timestamp)) - secondsOf(source.timeOf!(row))
  return ((seconds + HOUR + DAY) % DAY) - HOUR
}

/** Whether a history ends before the first quote of its day, so that deals may be missing between them. */
function isBehind<Row>(history: readonly Row[], own: Day<Row>): boolean {
  const { data_timestamp, market_date = own.date } = own.first
  if (!own.source.timeOf || !data_timestamp || market_date < own.date) return false
  const last = history.at(-1)
  return last === undefined || secondsToQuote(last, own) > 0
}

/**
 * The rows of a trading day: pages of history, and behind them a row for every quote that tells something new. Live
 * rows stand there at once; history comes before them as soon as it is loaded.
 */
export function useTape<Row>({
  key,
  inputs = () => [],
  pageSize,
  logName,
  open,
}: TapeOptions<Row>) {
  const rows = shallowRef<Row[]>([])
  const failure = ref<'failed' | Silence>()
  const hasHistory = ref(false)
  let day: Day<Row> | undefined

  function begin(next?: Day<Row>) {
    day = next
    rows.value = []
    failure.value = undefined
    hasHistory.value = false
  }
  const subject = () => [key(), ...inputs()].join()
  watch(subject, () => begin())

  /** Answers nothing when the page is not wanted any more. */
  async function insist<T>(own: Day<Row>, load: () => Promise<T>) {
    const loaded = await keepTrying(load, own.signal, (error) => {
      failure.value = failureOf(error)
      if (logName) logFailure(`${logName()}请求历史数据报错`, error, 'info')
    })
    if (own.signal.aborted || loaded === undefined) return undefined
    failure.value = undefined
    return loaded
  }

  function takeHistory(own: Day<Row>, history: Row[], size: number) {
    const { orderOf } = own.source
    const orderAt = (row: Row | undefined, none: number) =>
      row === undefined ? none : orderOf(row)
    own.isNew = newerThan(history, own.source)
    const newest = history.concat(rows.value.filter(own.isNew))
    // Behind a hole, as after a lost connection, the tape begins anew.
    const goesOn = hasHistory.value && own.reach >= orderAt(history[0], -Infinity)
    rows.value = goesOn ? withOlder(rows.value, newest, orderOf) : newest
    own.isWhole = size === WHOLE_DAY || (goesOn && own.isWhole)
    own.hasOlder = !own.isWhole && (goesOn ? own.hasOlder : history.length >= size)
    own.reach = orderAt(history.at(-1), own.reach)
    hasHistory.value = true
  }

  /**
   * What a later page adds. A quote may bear a later time than its deal. So, once the page has come up to the quotes, it
   * alone tells the deals until the first one, and quotes those after it. Behind a hole, the page tells all.
   */
  function missingIn(newest: Row[], own: Day<Row>, size: number) {
    const { orderOf, overlap } = own.source
    const isWhole = size === WHOLE_DAY || newest.length < size
    const goesOn = isWhole || orderOf(newest[0]!) <= own.reach
    // Seen from its end: a day around the clock began less than an hour "after" a quote of its last hour.
    const end =
      newest.findLastIndex((row) => orderOf(row) <= own.reach || secondsToQuote(row, own) >= 0) + 1
    if (!goesOn || end === newest.length) return newest
    const next = orderOf(newest[end]!)
    // No quote may have told the next deal: that of an auction, or the first quote's own, which some servers list later.
    const told = rows.value.find((row) => orderOf(row) >= next)
    if (!told) return newest
    const deals = newest.slice(end).filter((row) => orderOf(row) <= orderOf(told))
    if (overlap && (!overlap(deals)(told) || overlap(deals.slice(1))(told))) return newest
    rows.value = rows.value.filter((row) => orderOf(row) <= own.reach || orderOf(row) >= next)
    return newest.slice(0, end)
  }

  /** Its server may be behind the quotes by some minutes. */
  async function loadNewest(own: Day<Row>) {
    const size = toValue(pageSize)
    let isLate = false
    for (const wait of [...CATCHING_UP, undefined]) {
      const newest = await insist(own, () => own.source.page(0, size))
      if (!newest) return
      takeHistory(own, isLate ? missingIn(newest, own, size) : newest, size)
      if (wait === undefined || !isBehind(newest, own)) return
      isLate = true
      await pause(wait)
    }
  }

  async function loadOlder(): Promise<number> {
    const own = day
    const size = toValue(pageSize)
    if (!own?.hasOlder || own.isPaging) return 0
    const { page, orderOf } = own.source
    own.isPaging = true
    const older = await insist(own, async () =>
      size === WHOLE_DAY
        ? { rows: await page(0, size), isLast: true }
        : pageBefore(rows.value, size, page, orderOf),
    )
    own.isPaging = false
    if (!older || own.isWhole) return 0
    own.hasOlder = !older.isLast
    const { length } = rows.value
    rows.value = withOlder(older.rows, rows.value, orderOf)
    return rows.value.length - length
  }

  /** Rejects without an answer; answers nothing when the tape has begun anew meanwhile. */
  async function withWholeDay<T>(use: (own: Day<Row>, history: Row[]) => T) {
    const own = day
    const history = await own?.source.page(0, WHOLE_DAY)
    return history && own && own === day ? use(own, history) : undefined
  }

  const quotes = usePanelQuotes(key, {
    reloadsAtClose: true,
    ofToday: true,
    async load(first, signal) {
      const source = await open(first)
      if (signal.aborted) return
      const date = presentDayOf(key())
      const next = { source, signal, first, date }
      if (hasHistory.value && day?.date === date) {
        // Rows of quotes alone are no history.
        const reach = day.reach === -Infinity ? day.reach : source.orderOf(rows.value.at(-1)!)
        day = { ...day, ...next, reach, isNew: newerThan(rows.value, source), isPaging: false }
      } else
        begin({ ...next, reach: -Infinity, isNew: () => true, hasOlder: false, isWhole: false })
      void loadNewest(day!)
    },
    onSilent: (why) => (failure.value = why),
    onQuotes(received) {
      const { source, isNew } = day!
      const made = received
        .map((quote) => source.read(quote))
        .filter((row): row is Row => row !== undefined && isNew(row))
      if (!made.length) return
      rows.value.push(...made)
      triggerRef(rows)
    },
  })

  watch(() => inputs().join(), quotes.restart)

  const tape: Tape<Row> = { key: subject, rows, failure, loadOlder, quote: () => quotes.last() }
  return {
    ...tape,
    /** Until the history has come, the rows are only those of quotes. */
    hasHistory: hasHistory as Readonly<Ref<boolean>>,
    restart: quotes.restart,
    orderOf: (row: Row) => day?.source.orderOf(row) ?? 0,
    /** All rows of the day, with those that came while it was loaded. */
    readAll: () =>
      withWholeDay(({ source }, history) =>
        history.concat(rows.value.filter(newerThan(history, source))),
      ),
    /** Makes all rows of the day those of the tape; answers whether it did. */
    loadAll: () =>
      withWholeDay((own, history) => {
        takeHistory(own, history, WHOLE_DAY)
        failure.value = undefined
        return true
      }),
  }
}
