import { onScopeDispose, ref, shallowRef } from 'vue'
import { zuf } from '@/app_shell/zuf'
import { latestOnly } from '@/components/common/load/latestOnly'
import type { WizardItem, WizardQuery } from '@/contract/services/market'
import { inUsualWidth } from '@/dictionaries/format/typed'

/** The user has paused typing. */
const PAUSE = 200
const MOST_SHORTCUTS = 100

export type SearchState = 'waiting' | 'answered' | 'failed'

interface Found {
  first?: WizardItem
  isNewest: boolean
}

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
  /** Whoever takes the field away has chosen nothing. */
  const gone = new Promise<Found>((resolve) =>
    onScopeDispose(() => {
      clear()
      resolve({ isNewest: false })
    }),
  )

  /** What was entered is answered even if the user has gone on to another text. */
  function search(inputKey: string, { isEntered = false } = {}) {
    clear()
    const handle = searches.begin()
    // What is pasted from a table comes with blanks.
    const key = inUsualWidth(inputKey).trim()
    const query = { inputKey: key, count: MOST_SHORTCUTS, ...scope(), isEntered }
    const answer = new Promise<Found>((resolve) =>
      zuf.api.fin.cache.getWizardData(query, (items, isFailed) => {
        const isNewest = searches.end(handle)
        if (isNewest) {
          results.value = items
          state.value = isFailed ? 'failed' : 'answered'
        }
        resolve({ first: isFailed ? undefined : items[0], isNewest })
      }),
    )
    return Promise.race([answer, gone])
  }

  function searchSoon(inputKey: string) {
    clear()
    timer = setTimeout(search, PAUSE, inputKey)
  }

  return { results, state, search, searchSoon, clear }
}
