import { shallowRef, watch } from 'vue'
import { useCommonStore } from '@/app_shell/store/common'
import { useLoad } from '@/components/common/load/useLoad'
import { useReachable } from '@/components/common/load/useReachable'
import type { StockCodeKey } from '@/contract/security'
import { beijingNow } from '@/dictionaries/time/dates'
import { indicatorRows } from '@/market_data/requests/dataBrowser'
import { gilCodeOf } from '../codes'
import { type IndicatorRow, indicatorsFor, nextRefresh } from './baseInfo'

/** What the data browser knows of an interbank bond, asked for again at the hours at which it has news. */
export function useBaseData(bond: () => StockCodeKey) {
  const common = useCommonStore()
  const base = useLoad(
    () => (/^CN\d+\.[TQ]$/.test(bond().prod_code) ? gilCodeOf(bond()) : undefined),
    async (code) => (await indicatorRows<IndicatorRow>([code], indicatorsFor(common)))[0],
    { renews: true },
  )

  const turns = shallowRef(0)
  watch(
    // The network comes back after a sleep of the computer, for which a timer would be late.
    [useReachable(), turns],
    ([isReachable], _, onCleanup) => {
      if (!isReachable) return
      const now = beijingNow()
      const timer = setTimeout(
        () => {
          turns.value++
          void base.reload()
        },
        +nextRefresh(now) - +now,
      )
      onCleanup(() => clearTimeout(timer))
    },
    { immediate: true },
  )
  return base
}
