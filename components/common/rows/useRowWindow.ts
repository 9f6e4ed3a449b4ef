import { computed, ref } from 'vue'
import { type FittingRows, holdFirst, type RowWindow } from './rowWindow'

/** The rows of a list that are in sight: as many as fit, from the first one that is wanted, as far as there are any. */
export function useRowWindow(fit: () => FittingRows, total: () => number, begin = 0) {
  const fitting = computed(fit)
  const first = ref(begin)
  const rowWindow = computed<RowWindow>(() => {
    const rows = { first: first.value, count: fitting.value.count, total: total() }
    return { ...rows, first: holdFirst(rows) }
  })
  return { first, rowWindow, rowHeight: computed(() => fitting.value.rowHeight) }
}
