import { ref, watch } from 'vue'
import { useCommonStore } from '@/app_shell/store/common'
import type { StockCodeKey } from '@/contract/security'

/** What others open the page with. */
export interface PageParams {
  /** The period of the chart. */
  currentType?: number
  currentStock?: StockCodeKey
}

/** Shows the period, and the security, that the page is opened with. Answers the period in use. */
export function usePageParams(params: () => PageParams | undefined) {
  const common = useCommonStore()
  const currentType = ref<number>()
  watch(
    params,
    (wanted) => {
      if (!wanted) return
      currentType.value = wanted.currentType
      // Also for the current one: another may be on its way, and two markets share codes.
      if (wanted.currentStock) void common.updateStockCodeKey(wanted.currentStock)
    },
    { immediate: true },
  )
  return currentType
}
