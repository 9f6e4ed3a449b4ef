import { ref } from 'vue'
import type { Direction } from './rowWindow'

const NO_ROW = -1

/** Where the table of a list stands that comes page by page: its first row in sight, and the selected one. */
export function useListPosition(total: () => number | undefined) {
  const firstIndex = ref(0)
  const count = ref(0)
  const selectedIndex = ref(NO_ROW)

  function show(first: number, selected: number) {
    firstIndex.value = first
    selectedIndex.value = selected
  }

  return {
    firstIndex,
    count,
    selectedIndex,
    sight: () => ({ first: Math.max(0, firstIndex.value), count: count.value }),
    deselect: () => void (selectedIndex.value = NO_ROW),
    toTop: () => show(0, NO_ROW),
    /** A step beyond one end leads to the other. */
    wrap({ direction }: { direction: Direction }) {
      const rows = total()
      if (rows && direction === 'up') show(Math.max(0, rows - count.value), rows - 1)
      else if (rows) show(0, 0)
    },
  }
}
