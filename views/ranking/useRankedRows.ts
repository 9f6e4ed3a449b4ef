import { computed, onScopeDispose, shallowRef, watch } from 'vue'
import { debounce } from '@/app_shell/utils/timing'
import { paintSchedule } from '@/components/common/table/paintSchedule'
import { useViewActivity } from '@/components/common/viewActivity'
import { toListedSecurity } from '@/components/quotes/shared/listedSecurity'
import { quoteWriter } from '@/components/quotes/shared/quoteWriter'
import { useLiveRows } from '@/components/quotes/shared/useLiveRows'
import { useWatchedKeys } from '@/components/quotes/shared/useWatchedKeys'
import type { SnapshotRecord } from '@/contract/security'
import { isOutrun, type Pushed } from '@/dictionaries/time/order'
import { emptyCells, type RankedRow, writeFigures, writeNames } from './cells'

export interface RankedRowsOptions {
  sortField: string
  /** The loaded window, and where it begins in the whole ranking. */
  ranks: () => { start: number; records: readonly SnapshotRecord[] } | undefined
  sight: () => { first: number; count: number }
  /** Cells of the body have changed in place. */
  repaint: () => void
}

/** Who scrolls subscribes where the way ends. */
const RESTING_TIME = 50

/** A grid has four times the rows of a board, each dearer to paint than its cells: it paints half as often. */
const PAINT_INTERVAL = 200

/** All rankings paint together: nine schedules of their own would ask for nine times the frames. */
const due = new Set<() => void>()
const schedule = paintSchedule(() => {
  const paints = [...due]
  due.clear()
  for (const paint of paints) paint()
}, PAINT_INTERVAL)

/** The rows of a ranking's window and their cells. Only those in sight are written, and kept live. */
export function useRankedRows({ sortField, ranks, sight, repaint }: RankedRowsOptions) {
  const fields = ['last_px', sortField]
  const writeRanked = quoteWriter(fields.map((id) => ({ id })))
  const writePushed = quoteWriter(fields.map((id) => ({ id, backgroundRemind: true })))

  /** What was pushed last, by row. */
  const pushed = new WeakMap<RankedRow, Pushed>()

  /** A security keeps its row from one answer to the next, and with it its subscription. */
  const rows = computed<RankedRow[]>((before = []) => {
    const known = new Map(before.map((row) => [row.key, row]))
    return (ranks()?.records ?? []).map((record) => {
      const key = record.prod_code_all as string
      const row = known.get(key) ?? rowOf(key, record)
      // The server that ranks may be behind the one that pushes; of its own answers, the later one counts.
      if (!isOutrun(record, pushed.get(row))) writeRanked(row, record)
      return row
    })
  })
  const body = computed(() => rows.value.map(emptyCells))
  const inSight = computed(() => {
    const { first, count } = sight()
    return rows.value.slice(first, first + count)
  })

  /** Rows with news, or with a mark that has to go. */
  const changed = new Set<RankedRow>()

  function paintLater() {
    due.add(paint)
    schedule.request()
  }

  function paint() {
    const { first } = sight()
    const now = performance.now()
    const waiting = new Set(changed)
    changed.clear()
    inSight.value.forEach((row, index) => {
      if (waiting.has(row) && writeFigures(body.value[first + index]!, row, sortField, now))
        changed.add(row)
    })
    repaint()
    if (changed.size) paintLater()
  }
  onScopeDispose(() => due.delete(paint))

  const watched = useWatchedKeys()
  watch([inSight, watched], () => {
    const { first } = sight()
    inSight.value.forEach((row, index) => {
      const rank = ranks()!.start + first + index + 1
      writeNames(body.value[first + index]!, row, rank, watched.value.has(row.key))
      changed.add(row)
    })
    paint()
  })

  const subscribed = shallowRef<RankedRow[]>([])
  watch(
    inSight,
    // In an order of their own: a change of ranks among them is no reason to subscribe again.
    debounce(
      () => (subscribed.value = inSight.value.toSorted((a, b) => (a.key < b.key ? -1 : 1))),
      RESTING_TIME,
    ),
  )

  const view = useViewActivity()
  useLiveRows({
    rows: () => subscribed.value,
    active: () => view.isActive,
    write(row, quote) {
      if (quote) pushed.set(row, { quote, cameAt: Date.now() })
      writePushed(row, quote)
    },
    written(news) {
      for (const row of news) changed.add(row)
      paintLater()
    },
  })

  return { rows, body }
}

function rowOf(key: string, record: SnapshotRecord): RankedRow {
  const security = toListedSecurity(record)
  return { ...security, security, key, animateColor: {} }
}
