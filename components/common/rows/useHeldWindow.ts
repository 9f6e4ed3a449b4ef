import { computed, ref } from 'vue'
import { holdFirst } from './rowWindow'

/** A window over a list that grows at its end: it follows the newest row, until the reader goes back. */
export function useHeldWindow(total: () => number, count: () => number) {
  /** Where the reader has gone back to; nothing while the window follows. */
  const held = ref<number>()
  const end = computed(() => Math.max(0, total() - count()))
  const first = computed(() =>
    held.value === undefined
      ? end.value
      : holdFirst({ first: held.value, count: count(), total: total() }),
  )

  function moveTo(row: number) {
    held.value = row < end.value ? Math.max(0, row) : undefined
  }

  return { held, first, moveTo }
}
