import { computed, onScopeDispose, ref, shallowReactive, watch } from 'vue'
import { logFailure } from '@/app_shell/utils/logFailure'
import { type Failure, failureOf } from '@/market_data/requests/refused'
import { useViewActivity } from '../viewActivity'
import type { LoadStatus } from './useLoad'
import { useBackOnline } from './useBackOnline'
import { useNewTries } from './useNewTries'

/** The first row that a table shows, and how many fit. */
export interface Sight {
  first: number
  count: number
}

export interface PageOptions<Subject> {
  size: number
  sight: () => Sight
  /** The list keeps its length while the pages of the new subject are on their way. */
  isSameLength?: (now: Subject, before: Subject) => boolean
}

/** In ms. */
const SCROLL_WAIT = 50

/** A list of any length, of which the pages in sight are loaded. They count from 1. Another subject drops them all. */
export function usePages<Subject, Row>(
  subject: () => Subject | undefined,
  request: (subject: Subject, page: number) => Promise<{ total: number; rows: readonly Row[] }>,
  { size, sight, isSameLength }: PageOptions<Subject>,
) {
  const pages = shallowReactive(new Map<number, readonly Row[]>())
  const total = ref<number>()
  const failure = ref<Failure>()
  /** The pages that are up to date or on their way. A late answer is known by its set having been replaced. */
  let asked = new Set<number>()

  const pageOf = (row: number) => Math.floor(row / size) + 1
  const pagesInSight = computed(() => {
    const { first, count } = sight()
    const last = Math.min(first + count, total.value ?? 0) - 1
    return [...new Set([pageOf(first), pageOf(Math.max(first, last))])]
  })

  async function loadPage(wanted: Subject, page: number) {
    const own = asked
    own.add(page)
    failure.value = undefined
    try {
      const answer = await request(wanted, page)
      if (own !== asked) return
      total.value = answer.total
      pages.set(page, answer.rows)
    } catch (error) {
      if (own !== asked) return
      own.delete(page)
      failure.value = failureOf(error)
      logFailure('A page of a list could not be loaded', error)
    }
  }

  /** Asks for what is in sight and missing. */
  function load() {
    const wanted = subject()
    if (wanted === undefined) return
    for (const page of pagesInSight.value) if (!asked.has(page)) void loadPage(wanted, page)
  }

  /** The rows in sight stay until the answer, and after a failure too. Others would not fit the new order. */
  function update() {
    asked = new Set()
    for (const page of pages.keys()) if (!pagesInSight.value.includes(page)) pages.delete(page)
    load()
  }

  watch(
    subject,
    (now, before) => {
      pages.clear()
      if (!now || !before || !isSameLength?.(now, before)) total.value = undefined
      update()
    },
    { immediate: true },
  )

  let wait: ReturnType<typeof setTimeout> | undefined
  watch([() => sight().first, () => sight().count], () => {
    clearTimeout(wait)
    wait = setTimeout(load, SCROLL_WAIT)
  })
  onScopeDispose(() => clearTimeout(wait))

  const view = useViewActivity()
  useBackOnline(() => view.isActive && update())

  const state = computed<LoadStatus>(() => {
    const isShort = pagesInSight.value.some((page) => !pages.has(page))
    if (isShort && failure.value) return failure.value
    if (total.value === undefined) return 'loading'
    return total.value ? 'ready' : 'empty'
  })
  useNewTries(() => state.value === 'failed', load)

  /** The page that holds a row, if it has come. */
  const pageAt = (row: number) => pages.get(pageOf(row)) ?? []
  const rowAt = (row: number): Row | undefined => pageAt(row)[row % size]

  return { total, state, load, update, pageAt, rowAt }
}
