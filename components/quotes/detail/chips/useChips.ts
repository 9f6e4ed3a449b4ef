import { computed, shallowRef, watch } from 'vue'
import { debounce } from '@/app_shell/utils/timing'
import { useLoad } from '@/components/common/load/useLoad'
import type { KlineInfoData } from '../../charts/info_board/types'
import { usePanelQuotes } from '../usePanelQuotes'
import type { CursorBar } from './chips'
import { loadChips } from './loadChips'

export type CursorRecord = Partial<KlineInfoData> & { periodType?: number }

const isSameMoment = (a: CursorBar, b: CursorBar) => a.date === b.date && a.time === b.time

const minutePeriods = new Set([1, 2, 3, 4, 5, 13, 14])

/** The cursor passes many bars on its way. In ms. */
const SETTLING = 10

/** The chips of the bar under the chart's cursor. Those of the bar before stand, under their own date, until they come. */
export function useChips(key: () => string, cursor: () => CursorRecord) {
  const bar = shallowRef<CursorBar>()
  watch(key, () => (bar.value = undefined), { flush: 'sync' })
  watch(
    cursor,
    ({ chartType, Date: date, Time, Close = NaN, Px_precision = 2, periodType = 0 }) => {
      if (chartType !== 'KLineChartContainer' || !date) return
      const time = minutePeriods.has(periodType) ? Time : undefined
      bar.value = { date, time, close: Number(Close), decimals: Px_precision }
    },
    { immediate: true },
  )

  const quotes = usePanelQuotes(key)
  const load = useLoad(
    () => bar.value && key(),
    (code) => loadChips(code, bar.value!, quotes.get()),
  )
  const follow = debounce(load.reload, SETTLING)
  watch(bar, (now, before) => {
    if (now && before && !isSameMoment(now, before)) follow()
  })
  // The close moves with the quotes, and with the chart's adjustment.
  const data = computed(() => {
    const chips = load.data.value
    const now = bar.value
    return chips && now && isSameMoment(now, chips.bar) ? { ...chips, bar: now } : chips
  })
  return { ...load, data }
}
