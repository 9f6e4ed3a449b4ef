import { computed, watch } from 'vue'
import { changeSecurity } from '@/app_shell/jumps/jumps'
import { useCommonStore } from '@/app_shell/store/common'
import type { Step } from '@/components/common/rows/rowWindow'
import { plain, usePicks } from '@/components/common/rows/usePicks'
import type { StockCodeKey } from '@/contract/security'
import { getStockCodeKey, isStockExist, keyOf } from '@/dictionaries/identity/securities'
import { step } from '../../board/moves'
import type { ListedSecurity } from '../../shared/listedSecurity'
import { pageFrom } from './listMoves'
import type { ListWindow } from './useListWindow'

/** The selected rows of the quote page's list. One that is selected alone is the page's security. */
export function useListSelection(
  list: () => ListedSecurity[],
  current: () => Partial<StockCodeKey> & { isWheel?: boolean },
  { first, rowWindow }: ListWindow,
) {
  const common = useCommonStore()
  const keys = computed(() => list().map(keyOf))
  const picks = usePicks(() => keys.value, { keepsStart: true })
  const pickedKeys = computed(() => new Set(picks.picked.value))

  /** The page steps through this list from now on. */
  function handOver() {
    if (common.currProductList !== list()) common.updateCurrProductList(list())
  }

  function pick(index: number, modifiers = plain, isPassing = false) {
    handOver()
    const isAlone = picks.pick(index, modifiers)
    if (isAlone) void changeSecurity(getStockCodeKey(list()[index]), isPassing)
    return isAlone
  }

  function followCurrent() {
    const index = isStockExist(list(), current() as StockCodeKey)
    picks.pick(index)
    if (index < 0) return
    // Handed over also by a page that has yet to come to the front. Stepping keeps to the list that it goes through.
    if (!current().isWheel) handOver()
    const { first: top, count } = rowWindow.value
    if (index < top || index >= top + count) first.value = index
  }

  watch(
    [list, () => rowWindow.value.count > 0],
    () => {
      first.value = 0
      followCurrent()
    },
    { immediate: true },
  )
  watch(current, followCurrent)

  return {
    pickedKeys,
    pick,
    /** In the order of the list. */
    selected: () =>
      list()
        .filter((each) => pickedKeys.value.has(keyOf(each)))
        .map((each) => getStockCodeKey(each)),
    walk({ direction, isPage }: Step) {
      if (!list().length) return
      const [rows, from] = [rowWindow.value, picks.active.value]
      const next = isPage ? pageFrom(rows, from, direction) : step(rows, from, direction, true)
      first.value = next.first
      pick(next.selected, plain, true)
    },
  }
}
