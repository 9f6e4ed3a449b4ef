import { computed, onScopeDispose, ref, shallowReactive, watch } from 'vue'
import { useCommonStore } from '@/app_shell/store/common'
import { log } from '@/app_shell/utils/commonUtils'
import { failureText } from '@/app_shell/utils/failureText'
import type { LoadStatus } from '@/components/common/load/useLoad'
import { useRefresh } from '@/components/common/load/useRefresh'
import { useViewActivity } from '@/components/common/viewActivity'
import { isRefusal } from '@/market_data/requests/refused'
import { PAGE_SIZE, pageOfRanking, type RankedFund, type Ranking } from './ranking'

/** In ms. */
const SCROLL_WAIT = 50
const REFRESH_TIME = 600_000

const pageOf = (row: number) => Math.floor(row / PAGE_SIZE) + 1

/** A ranking of any length, of which the pages in sight are loaded, and loaded again now and then. */
export function usePagedRanking(
  ranking: () => Ranking,
  sight: () => { first: number; count: number },
) {
  const pages = shallowReactive(new Map<number, readonly RankedFund[]>())
  const total = ref<number>()
  const failure = ref<'failed' | 'refused'>()
  /** The pages that are up to date or on their way. A late answer is known by its set having been replaced. */
  let asked = new Set<number>()

  const pagesInSight = computed(() => {
    const { first, count } = sight()
    const last = Math.min(first + count, total.value ?? 0) - 1
    return [...new Set([pageOf(first), pageOf(Math.max(first, last))])]
  })

  async function loadPage(page: number) {
    const own = asked
    own.add(page)
    failure.value = undefined
    try {
      const answer = await pageOfRanking(ranking(), page)
      if (own !== asked) return
      total.value = answer.total
      pages.set(page, answer.rows)
    } catch (error) {
      if (own !== asked) return
      own.delete(page)
      failure.value = isRefusal(error) ? 'refused' : 'failed'
      log(`A page of the fund ranking could not be loaded: ${failureText(error)}`, 'error')
    }
  }

  function load() {
    for (const page of pagesInSight.value) if (!asked.has(page)) void loadPage(page)
  }

  /** The rows in sight stay until the answer, and after a failure too. Others would not fit the new order. */
  function update() {
    asked = new Set()
    for (const page of pages.keys()) if (!pagesInSight.value.includes(page)) pages.delete(page)
    load()
  }

  watch(
    ranking,
    (now, before) => {
      pages.clear()
      if (now.plateCode !== before?.plateCode) total.value = undefined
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

  const [view, common] = [useViewActivity(), useCommonStore()]
  const isOnline = () => common.networkStatus === 'ONLINE'
  useRefresh(update, { every: () => REFRESH_TIME, subject: ranking, isDue: isOnline })
  watch(isOnline, (isBack) => isBack && view.isActive && update())

  const state = computed<LoadStatus>(() => {
    const isShort = pagesInSight.value.some((page) => !pages.has(page))
    if (isShort && failure.value) return failure.value
    if (total.value === undefined) return 'loading'
    return total.value ? 'ready' : 'empty'
  })

  /** The funds of the page that holds a row, if it has come. */
  const pageAt = (row: number) => pages.get(pageOf(row)) ?? []

  return {
    total,
    state,
    load,
    pageAt,
    fundAt: (row: number): RankedFund | undefined => pageAt(row)[row % PAGE_SIZE],
  }
}
