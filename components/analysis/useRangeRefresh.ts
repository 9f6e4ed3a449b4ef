import { ref, watch } from 'vue'
import { useCommonStore } from '@/app_shell/store/common'
import { callEvery } from '@/components/common/callEvery'
import { TodayRangeNumber } from '@/dictionaries/time/ranges'
import type { BarRange } from './parameters'

const EVERY = 300_000

/**
 * Loads a range that holds today again every five minutes; another subject starts the time anew. A turn that finds the
 * terminal off line, or the result not wanted, is made up for as soon as that has changed.
 */
export function useRangeRefresh(
  subject: () => BarRange,
  reload: () => unknown,
  isWanted = () => true,
) {
  const common = useCommonStore()
  const isDue = ref(false)

  watch(
    () => JSON.stringify(subject()),
    () => {
      isDue.value = false
      callEvery(EVERY, () => {
        const [{ startDate, endDate }, today] = [subject(), TodayRangeNumber()]
        isDue.value ||= startDate <= today && today <= endDate
      })
    },
    { immediate: true },
  )

  watch([isDue, isWanted, () => common.networkStatus === 'ONLINE'], (conditions) => {
    if (!conditions.every(Boolean)) return
    isDue.value = false
    void reload()
  })
}
