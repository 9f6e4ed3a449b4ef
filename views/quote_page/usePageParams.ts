import { ref, watch } from 'vue'
import { useCommonStore } from '@/app_shell/store/common'
import { useViewActivity } from '@/components/common/viewActivity'
import type { StockCodeKey } from '@/contract/security'
import { keyOf } from '@/dictionaries/identity/securities'

/** What others open the page with. */
export interface PageParams {
  /** The period of the chart. */
  currentType?: number
  currentStock?: StockCodeKey
}

/** Shows the period, and the security, that the page is opened with. Answers the period in use. */
export function usePageParams(params: () => PageParams | undefined) {
  const common = useCommonStore()
  const view = useViewActivity()
  const currentType = ref<number>()
  let awaited: PageParams | undefined
  watch(
    params,
    (wanted) => {
      if (!wanted) return
      currentType.value = wanted.currentType
      awaited = wanted
      const { currentStock } = wanted
      if (!currentStock) return
      // Also for the current one: another may be on its way, and two markets share codes.
      void common.updateStockCodeKey(currentStock, {
        // Who has seen it and gone on to another tab is not fetched back.
        isWanted: () => view.isActive || keyOf(currentStock) !== keyOf(common.stockCodeKey),
      })
    },
    { immediate: true },
  )
  // The security comes a moment after its period, which the one before may not have had.
  watch(
    () => keyOf(common.stockCodeKey),
    (key) => {
      if (awaited?.currentStock && keyOf(awaited.currentStock) === key)
        currentType.value = awaited.currentType
      awaited = undefined
    },
  )
  return currentType
}
