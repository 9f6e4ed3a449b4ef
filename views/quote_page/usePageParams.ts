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
  /** Two markets share codes, and differ in their types. */
  const isShown = ({ hq_type_code, ...security }: StockCodeKey) =>
    keyOf(security) === keyOf(common.stockCodeKey) &&
    (!hq_type_code || hq_type_code === common.stockCodeKey.hq_type_code)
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
      const wasShown = isShown(currentStock)
      // Also for the one that is shown: it calls off another that may be on its way.
      void common.updateStockCodeKey(currentStock, { isWanted: () => !wasShown })
      // That one is there with this, which names the tab. Later it would fetch back a user who has gone on to another.
      if (wasShown && view.isActive) void common.commitStockCodeKey(common.stockCodeKey)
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
