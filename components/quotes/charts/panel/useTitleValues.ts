import { computed, shallowRef, watch } from 'vue'
import type { StockCodeKey } from '@/contract/security'
import { keyOf } from '@/dictionaries/identity/securities'
import type { KlineInfoData } from '../info_board/types'
import { titleValuesOf } from './titleValues'

/** The figures over a chart. `handlerColumnData` takes the chart's event of that name; another security empties them. */
export function useTitleValues(security: () => StockCodeKey) {
  const record = shallowRef<KlineInfoData>()
  watch(
    () => keyOf(security()),
    () => (record.value = undefined),
  )

  return {
    record,
    values: computed(() => titleValuesOf(security(), record.value)),
    handlerColumnData: (reported: KlineInfoData) => void (record.value = reported),
  }
}
