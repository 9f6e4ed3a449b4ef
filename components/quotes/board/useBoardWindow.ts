import { computed, reactive, ref } from 'vue'
import type { Size } from '@/components/common/placement'
import { holdFirst, type RowWindow } from '@/components/common/rows/rowWindow'
import { useElementSize } from '@/components/common/useElementSize'

const HEADER = 24
const ROW = 26

/** Which part of a list of `total` rows is in sight: as many as fit, stretched so that they fill the height. */
export function useBoardWindow(element: () => HTMLElement | null, total: () => number) {
  const size = reactive<Size>({ width: 0, height: 0 })
  // A hidden board has no size; it keeps its rows for when it is shown again.
  useElementSize(element, (now) => now.height && Object.assign(size, now))
  const first = ref(0)
  const bodyHeight = computed(() => Math.max(0, size.height - HEADER))
  const count = computed(() => Math.floor(bodyHeight.value / ROW))

  const rowWindow = computed<RowWindow>(() => {
    const rows = { first: first.value, count: count.value, total: total() }
    return { ...rows, first: holdFirst(rows) }
  })

  return {
    size,
    first,
    rowWindow,
    rowHeight: computed(() => (count.value ? bodyHeight.value / count.value : ROW)),
    /** What the scrollbar needs to know: the height of all pages, and the position among them. */
    totalHeight: computed(() =>
      count.value ? Math.ceil(total() / count.value) * bodyHeight.value : 0,
    ),
    ratio: computed(() => {
      const { first: top, count: shown, total: all } = rowWindow.value
      return top ? top / (all - shown) : 0
    }),
  }
}
