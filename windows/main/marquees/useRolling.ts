import { computed, ref, watch } from 'vue'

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
    ([{ length }, pause, isHeld], _, onCleanup) => {
      if (length < 2 || isHeld) return
      const timer = setInterval(() => turns.value++, pause)
      onCleanup(() => clearInterval(timer))
    },
    { immediate: true },
  )
  return computed(() => turns.value % (rows().length || 1))
}
