import { computed } from 'vue'
import { useCommonStore } from '@/app_shell/store/common'
import type { StockCodeKey } from '@/contract/security'

/** The security that a view was opened for; from the menu, the current one. */
export function useChosenSecurity(stored: () => Partial<StockCodeKey>) {
  const common = useCommonStore()
  return computed(() => (stored().prod_code ? (stored() as StockCodeKey) : common.stockCodeKey))
}
