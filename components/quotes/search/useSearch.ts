import { onScopeDispose, ref, shallowRef } from 'vue'
import { zuf } from '@/app_shell/zuf'
import { latestOnly } from '@/components/common/load/latestOnly'
import type { WizardItem, WizardQuery } from '@/contract/services/market'

/** The user has paused typing. */
const PAUSE = 200
const MOST_SHORTCUTS = 100

export type SearchState = 'waiting' | 'answered' | 'failed'

/** The results of the newest text: whatever was found or asked for before goes with the next key. */
export function useSearch(scope: () => Pick<WizardQuery, 'shortcuts' | 'filterMarket'>) {
  const results = shallowRef<WizardItem[]>([])
  const state = ref<SearchState>('waiting')
  const searches = latestOnly()
  let timer: ReturnType<typeof setTimeout> | undefined

  function clear() {
    clearTimeout(timer)
    searches.cancel()
    results.value = []
    state.value = 'waiting'
  }
  onScopeDispose(clear)

  function search(inputKey: string, answered?: (items: WizardItem[]) => void) {
    clear()
    const handle = searches.begin()
    // What is pasted from a table comes with blanks.
    const query = { inputKey: inputKey.trim(), count: MOST_SHORTCUTS, ...scope() }
    zuf.api.fin.cache.getWizardData(query, (items, isFailed) => {
      if (!searches.end(handle)) return
      results.value = items
      state.value = isFailed ? 'failed' : 'answered'
      if (!isFailed) answered?.(items)
    })
  }

  function searchSoon(inputKey: string) {
    clear()
    timer = setTimeout(search, PAUSE, inputKey)
  }

  return { results, state, search, searchSoon, clear }
}
