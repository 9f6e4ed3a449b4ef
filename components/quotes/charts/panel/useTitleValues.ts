import { computed, onScopeDispose, shallowRef, watch } from 'vue'
import { isEqual } from '@/app_shell/utils/objects'
import { paintSchedule } from '@/components/common/table/paintSchedule'
import { useViewActivity } from '@/components/common/viewActivity'
import type { StockCodeKey } from '@/contract/security'
import { keyOf } from '@/dictionaries/identity/securities'
import { IsFund } from '@/dictionaries/market/recordTests'
import { isPrice } from '@/dictionaries/market/values'
import { useLiveQuotes } from '@/market_data/live/useLiveQuotes'
import { changesOf } from '../info_board/completePoint'
import type { KlineInfoData } from '../info_board/types'
import { titleValuesOf } from './titleValues'

/** The record of a bar or minute, with the newest price in place of its own. */
function withPrice(record: KlineInfoData, Close?: number): KlineInfoData {
  const { YClose, Px_precision } = record
  return { ...record, Close, ...changesOf({ Close, YClose, Px_precision }) }
}

/**
 * Figures over a chart. `handlerColumnData` takes the chart's event of that name; another security empties them.
 * Whoever comes back to a view sees the last known price at once: the chart tells of it only when it has its history.
 */
export function useTitleValues(security: () => StockCodeKey) {
  const record = shallowRef<KlineInfoData>()
  let latest: KlineInfoData | undefined
  /** The chart has told of the price that quotes have. */
  let isNewest = false
  /** What it had told of the newest price when the view was hidden. */
  let former: KlineInfoData | undefined

  // Figures change on the beat of the tables beside them: a beat of their own would double a screen's layouts.
  const schedule = paintSchedule(() => (record.value = current()))
  onScopeDispose(schedule.cancel)

  // Nothing is pushed of open-end funds.
  const code = () => (IsFund(security()) || !security().prod_code ? '' : keyOf(security()))
  const view = useViewActivity()
  const price = () => quotes.get()?.last_px
  const quotes = useLiveQuotes(code, {
    active: () => view.isActive,
    onQuotes: () => former && schedule.request(),
    onForgotten: schedule.request,
  })

  function current() {
    if (!latest || !former || !isEqual(latest, former)) return latest
    const now = price()
    return now === undefined || isPrice(now) ? withPrice(latest, now) : latest
  }

  watch(
    () => view.isActive,
    (isActive) => {
      if (!isActive && isNewest) former = latest
    },
  )
  watch(
    () => keyOf(security()),
    () => {
      record.value = latest = former = undefined
      isNewest = false
    },
  )

  return {
    record,
    values: computed(() => titleValuesOf(security(), record.value)),
    handlerColumnData(reported: KlineInfoData) {
      latest = reported
      isNewest = reported.Close === price()
      if (isNewest && !isEqual(reported, former)) former = undefined
      if (record.value) schedule.request()
      else record.value = reported
    },
  }
}
