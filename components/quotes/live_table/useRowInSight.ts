import { ref, watch } from 'vue'
import { reveal } from '@/components/common/rows/rowWindow'

/** The window of a table, which goes to the selected row when that comes to another place. */
export function useRowInSight(selected: () => number) {
  const first = ref(0)
  const count = ref(0)
  watch([selected, count], ([row]) => {
    if (row < 0 || !count.value) return
    first.value = reveal({ first: first.value, count: count.value, total: Infinity }, row)
  })
  return { first, count }
}
