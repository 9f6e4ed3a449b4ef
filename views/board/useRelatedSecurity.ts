import { nextTick, watch } from 'vue'
import { useCommonStore } from '@/app_shell/store/common'
import type { StockCodeKey } from '@/contract/security'
import { isStockExist } from '@/dictionaries/identity/securities'

/**
 * The list of a security's sectors opens this view with one of them, and has the security found there. The board says
 * when the sector's list has come.
 */
export function useRelatedSecurity(
  sortBy: (field: string) => void,
  select: (index: number) => void,
) {
  const common = useCommonStore()
  let wanted: StockCodeKey | undefined

  watch(
    () => common.dblclickRelatedPlate,
    (isWanted) => {
      if (!isWanted) return
      common.commitDblclickRelatedPlate(false)
      wanted = common.relatedPlateCode ?? undefined
      sortBy('px_change_rate')
    },
    { immediate: true },
  )

  return async function findIn(list: readonly StockCodeKey[]) {
    if (!wanted || !list.length) return
    const index = isStockExist(list, wanted)
    // Where the sector does not hold it, no later list is meant.
    wanted = undefined
    await nextTick()
    select(index)
  }
}
