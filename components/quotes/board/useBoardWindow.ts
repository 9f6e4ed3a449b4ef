import { computed, reactive } from 'vue'
import type { Size } from '@/components/common/placement'
import { ratioOf, wholeRows } from '@/components/common/rows/rowWindow'
import { useRowWindow } from '@/components/common/rows/useRowWindow'
import { useElementSize } from '@/components/common/useElementSize'

const HEADER = 24
const ROW = 26

/** Which part of a list of `total` rows is in sight: as many as fit, stretched so that they fill the height. */
export function useBoardWindow(element: () => HTMLElement | null, total: () => number) {
  const size = reactive<Size>({ width: 0, height: 0 })
  // A hidden board has no size; it keeps its rows for when it is shown again.
  useElementSize(element, (now) => now.height && Object.assign(size, now))
  const bodyHeight = computed(() => Math.max(0, size.height - HEADER))
  const sight = useRowWindow(() => wholeRows(bodyHeight.value, ROW), total)

  return {
    size,
    ...sight,
    /** What the scrollbar needs to know: the height of all pages, and the position among them. */
    totalHeight: computed(() => {
      const { count } = sight.rowWindow.value
      return count ? Math.ceil(total() / count) * bodyHeight.value : 0
    }),
    ratio: computed(() => ratioOf(sight.rowWindow.value)),
  }
}
