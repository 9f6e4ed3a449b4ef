import { ref, shallowRef, watch } from 'vue'
import { isStockExist } from '@/dictionaries/identity/securities'
import type { ListedSecurity } from '../../shared/listedSecurity'
import { searchEntries, type SearchEntry } from './searchEntries'

/** What a board keeps for its search box. Names are spelt only for who opens it. */
export function useBoardSearch(
  list: () => readonly ListedSecurity[],
  comparePrefix: () => string | undefined,
) {
  const isShowSearch = ref(false)
  const entries = shallowRef<readonly SearchEntry[]>([])
  let searched: readonly ListedSecurity[] = []

  watch([isShowSearch, () => list().length], async ([isShown]) => {
    const own = (searched = isShown ? list() : [])
    entries.value = []
    const found = isShown ? await searchEntries(own, comparePrefix()) : []
    if (own === searched) entries.value = found
  })

  return {
    isShowSearch,
    entries,
    /** Where the security of an entry stands now: a sorted list changes while the user types. */
    indexOf: (index: number) => isStockExist(list(), searched[index]!),
  }
}
