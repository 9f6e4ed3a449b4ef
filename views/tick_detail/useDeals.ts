import { computed, ref, shallowRef, triggerRef, watch } from 'vue'
import type { LoadStatus } from '@/components/common/load/useLoad'
import { type PairedTick, WHOLE_DAY } from '@/components/quotes/detail/tape/history'
import { withOlder } from '@/components/quotes/detail/tape/seams'
import { useTape } from '@/components/quotes/detail/tape/useTape'
import type { StockCodeKey } from '@/contract/security'
import { keyOf } from '@/dictionaries/identity/securities'
import type { DealTest } from './dealFilter'
import { readingOf } from './dealKinds'
import { dealSourceOf } from './dealSource'

/**
 * The deals that the user has listed: those of a tape that pass the filter. A pause holds the list alone; the tape goes
 * on behind it, so that no row counts the trades of another.
 */
export function useDeals(security: () => StockCodeKey, screenCount: () => number) {
  const filter = shallowRef<DealTest>()
  const isPaused = ref(false)
  const tape = useTape<PairedTick>({
    key: () => (screenCount() > 0 ? keyOf(security()) : ''),
    // A filter may leave nothing of a page, and a paused list may lie far before the newest one.
    pageSize: () => (filter.value || isPaused.value ? WHOLE_DAY : 2 * screenCount()),
    open: () => dealSourceOf(security()),
  })
  const reading = computed(() => readingOf(security(), tape.quote()))
  const passing = (ticks: readonly PairedTick[]) =>
    ticks.filter((tick) => filter.value?.(tick, reading.value) ?? true)

  const rows = shallowRef<PairedTick[]>([])
  /** Counts the times that the list began anew. */
  const edition = ref(0)
  /** The list holds the history, and so many rows of this list of the tape. */
  let listed: { of: readonly PairedTick[]; count: number } | undefined

  function list() {
    const ticks = tape.rows.value
    if (isPaused.value && listed) return
    if (!tape.hasHistory.value) {
      listed = undefined
      rows.value = []
      return
    }
    if (!listed) edition.value++
    if (listed?.of === ticks) rows.value.push(...passing(ticks.slice(listed.count)))
    else rows.value = passing(ticks)
    listed = { of: ticks, count: ticks.length }
    triggerRef(rows)
  }
  watch(tape.rows, list)

  function relist(test: DealTest | undefined) {
    filter.value = test
    listed = undefined
    list()
  }
  watch(tape.key, () => relist(undefined))

  /** Answers how many rows came before the first one. */
  async function loadOlder() {
    const [first, own] = [rows.value[0], edition.value]
    await tape.loadOlder()
    if (!first || own !== edition.value) return 0
    if (isPaused.value) rows.value = withOlder(passing(tape.rows.value), rows.value, tape.orderOf)
    else list()
    const order = tape.orderOf(first)
    return Math.max(
      0,
      rows.value.findIndex((row) => tape.orderOf(row) === order),
    )
  }

  return {
    rows,
    edition,
    reading,
    isPaused,
    isFiltered: computed(() => !!filter.value),
    hasFailed: computed(() => tape.failure.value === 'failed'),
    state: computed((): LoadStatus => {
      if (rows.value.length) return 'ready'
      if (tape.hasHistory.value) return 'empty'
      return tape.failure.value ?? 'loading'
    }),
    reload: tape.restart,
    loadOlder,
    /** Rejects when the day could not be loaded, and leaves the list as it is. Answers whether the filter is in force. */
    async applyFilter(test: DealTest) {
      if (!(await tape.loadAll())) return false
      relist(test)
      return true
    },
    liftFilter: () => relist(undefined),
    /** Quotes may have stood for several deals: the server's list is asked for again. */
    async resume() {
      isPaused.value = false
      relist(filter.value)
      if (await tape.loadAll()) relist(filter.value)
    },
    /** All of the day that passes; nothing when the view has turned to another security. */
    async readAll() {
      const all = await tape.readAll()
      return all && passing(all)
    },
  }
}

export type Deals = ReturnType<typeof useDeals>
