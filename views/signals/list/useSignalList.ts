import { computed, ref } from 'vue'
import { useHeldWindow } from '@/components/common/rows/useHeldWindow'
import type { AnomalySignalRecord } from '@/contract/signals'
import { useSignalFeed, type FeedOptions } from './useSignalFeed'

export interface ListOptions extends Omit<FeedOptions, 'pageSize'> {
  /** The rows of a column, and the columns that a screen runs through. */
  rows: () => number
  columns: () => number
  newestAt: 'top' | 'bottom'
  /** Tells which signal was selected, and how. */
  onSelect?: (record: AnomalySignalRecord, by: 'load' | 'key' | 'click') => void
}

/** Towards older rows, or newer ones. */
type Way = -1 | 1

/** A screen of signals and its selection. Rows are counted from the oldest, whichever end is drawn on top. */
export function useSignalList(options: ListOptions) {
  const { rows, columns, newestAt } = options
  const count = () => rows() * columns()
  const chosen = ref<number>()
  /** A page that comes late turns nothing for a reader who has gone elsewhere. */
  let wantsOlder = false
  const { held, first, moveTo } = useHeldWindow(() => feed.total(), count)

  const feed: ReturnType<typeof useSignalFeed> = useSignalFeed(
    { ...options, pageSize: () => 2 * count() },
    {
      cleared: () => (held.value = chosen.value = undefined),
      grew(end, added) {
        if (chosen.value === undefined) return select(feed.total() - 1, 'load')
        if (end === 'oldest' && held.value !== undefined) held.value += added
        // Under rows that come in at the top, the selection keeps its place on the screen.
        const isFollowingTop = newestAt === 'top' && held.value === undefined
        if (end === 'oldest' || isFollowingTop) chosen.value += added
      },
    },
  )

  function select(row: number, by: 'load' | 'key' | 'click') {
    const [entry] = row < 0 ? [] : feed.slice(row, row + 1)
    if (!entry) return
    chosen.value = row
    wantsOlder = false
    options.onSelect?.(entry.record, by)
  }

  const last = () => Math.min(first.value + count(), feed.total()) - 1
  const isInSight = (row = -1) => row >= first.value && row <= last()

  function step(way: Way) {
    // A selection that new rows have pushed out comes back at that edge.
    if (!isInSight(chosen.value)) return select(first.value, 'key')
    const row = chosen.value! + way
    if (row < 0) return feed.hasOlder() && feed.loadOlder()
    if (!isInSight(row)) moveTo(first.value + way)
    select(row, 'key')
  }

  function stepColumn(way: Way) {
    const row = Math.max(first.value, chosen.value ?? 0) + way * rows()
    if (isInSight(row)) select(row, 'key')
  }

  /** The selection keeps its place on the screen. */
  async function turnPage(way: Way) {
    wantsOlder = way < 0
    const needsPage = wantsOlder && first.value <= count() && feed.hasOlder()
    if (needsPage && !((await feed.loadOlder()) && wantsOlder)) return
    if (chosen.value === undefined) return
    const offset = Math.max(0, chosen.value - first.value)
    moveTo(first.value + way * count())
    chosen.value = first.value + offset
  }

  const [up, down]: [Way, Way] = newestAt === 'top' ? [1, -1] : [-1, 1]
  const moves: Partial<Record<string, () => unknown>> = {
    ArrowUp: () => step(up),
    ArrowDown: () => step(down),
    ArrowLeft: () => stepColumn(up),
    ArrowRight: () => stepColumn(down),
    PageUp: () => turnPage(up),
    PageDown: () => turnPage(down),
  }

  const shown = computed(() => {
    const entries = feed.slice(first.value, first.value + count())
    const lines = entries.map(({ id, record }, i) => ({ id, record, row: first.value + i }))
    return newestAt === 'top' ? lines.reverse() : lines
  })

  return { feed, shown, chosen, moves, click: (row: number) => select(row, 'click') }
}
