import { computed, ref, watch } from 'vue'
import { callEvery } from '@/components/common/callEvery'

/** Which of some rows is shown: the next one after every interval, unless they are held still. */
export function useRolling(
  rows: () => readonly unknown[],
  interval: () => number,
  isStill: () => boolean,
) {
  const turns = ref(0)
  watch(rows, () => (turns.value = 0))
  watch(
    [rows, interval, isStill],
    ([{ length }, pause, isHeld]) => length > 1 && !isHeld && callEvery(pause, () => turns.value++),
    { immediate: true },
  )
  return computed(() => turns.value % (rows().length || 1))
}
