import { computed, onScopeDispose, shallowRef, watch } from 'vue'
import { paintSchedule } from '@/components/common/table/paintSchedule'
import type { StockCodeKey } from '@/contract/security'
import { keyOf } from '@/dictionaries/identity/securities'
import type { KlineInfoData } from '../info_board/types'
import { titleValuesOf } from './titleValues'

/** Figures over a chart. `handlerColumnData` takes the chart's event of that name; another security empties them. */
export function useTitleValues(security: () => StockCodeKey) {
  const record = shallowRef<KlineInfoData>()
  let latest: KlineInfoData | undefined
  // Figures change on the beat of the tables beside them: a beat of their own would double a screen's layouts.
  const schedule = paintSchedule(() => (record.value = latest))
  onScopeDispose(schedule.cancel)
  watch(
    () => keyOf(security()),
    () => (record.value = latest = undefined),
  )

  return {
    record,
    values: computed(() => titleValuesOf(security(), record.value)),
    handlerColumnData(reported: KlineInfoData) {
      latest = reported
      if (record.value) schedule.request()
      else record.value = reported
    },
  }
}
