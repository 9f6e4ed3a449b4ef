import { computed } from 'vue'
import { useCommonStore } from '@/app_shell/store/common'
import { useLoad } from '@/components/common/load/useLoad'
import type { StockCodeKey } from '@/contract/security'
import { keyOf } from '@/dictionaries/identity/securities'
import { IsFund } from '@/dictionaries/market/recordTests'
import { marketRules } from '@/market_data/rules'

/** The type of currency funds whose value never changes. */
const CONSTANT_VALUE = 2

/** What its type says of an open-end fund. Until that is known, and if it never is, it counts as any other. */
export function useFundKind(security: () => StockCodeKey) {
  const common = useCommonStore()
  const { data, state } = useLoad(
    () => (IsFund(security()) ? security() : undefined),
    (fund) => marketRules.IsCurrencyFund(fund),
  )
  return {
    isKnown: computed(() => state.value !== 'loading'),
    isCurrencyFund: computed(() => data.value === true),
    hasConstantValue: computed(
      () => Number(common.currencyFundCache[keyOf(security())]) === CONSTANT_VALUE,
    ),
  }
}
