import { computed, onScopeDispose, ref } from 'vue'
import { todayYmd } from '@/dictionaries/time/dates'
import { timeRangeOf, type TimeRangeData } from './timeRanges'

/** A range as screens store it. Only the user's own range needs its dates. */
export type RangeChoice = Partial<TimeRangeData> & { timeRangeValue: number }

/** No timer is set for midnight itself: it would be late by as long as the machine has slept. */
const LOOK_EVERY = 60_000

/** What depends on the present day, also in a terminal that is left open over night. */
export function useAsOfToday<T>(compute: () => T) {
  const today = ref(todayYmd())
  const timer = setInterval(() => (today.value = todayYmd()), LOOK_EVERY)
  onScopeDispose(() => clearInterval(timer))

  return computed(() => {
    void today.value
    return compute()
  })
}

/** A day, "YYYY-MM-DD": the present one until the user chooses another. */
export function useChosenDay() {
  const today = useAsOfToday(todayYmd)
  const other = ref<string>()
  return computed({
    get: () => other.value ?? today.value,
    set: (day) => (other.value = day === today.value ? undefined : day),
  })
}

/** The dates of a choice. */
export const useTimeRange = (choice: () => RangeChoice) =>
  useAsOfToday(() => timeRangeOf(choice().timeRangeValue, choice()))
