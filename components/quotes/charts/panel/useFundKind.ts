import { computed } from 'vue'
import { useLoad } from '@/components/common/load/useLoad'
import type { StockCodeKey } from '@/contract/security'
import { IsFund } from '@/dictionaries/market/recordTests'
import { marketRules } from '@/market_data/rules'

/** What the type of an open-end fund says. Until that is known, and if it never is, the fund counts as any other. */
export function useFundKind(security: () => StockCodeKey) {
  const { data, state } = useLoad(
    () => (IsFund(security()) ? security() : undefined),
    (fund) => marketRules.IsCurrencyFund(fund),
  )
  return {
    isKnown: computed(() => state.value !== 'loading'),
    isCurrencyFund: computed(() => data.value === true),
  }
}
