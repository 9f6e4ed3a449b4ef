import { computed } from 'vue'
import { firstAt, fitRows, ratioOf } from '@/components/common/rows/rowWindow'
import { useRowWindow } from '@/components/common/rows/useRowWindow'
import { wheelSteps } from '@/components/common/rows/wheelSteps'
import { useElementSize } from '@/components/common/useElementSize'
import { turnWheel } from './listMoves'

const ROW = 50

/** Which rows of a list are in sight: as many as fit, stretched so that they fill the element. */
export function useListWindow(element: () => HTMLElement | null, total: () => number) {
  const size = useElementSize(element)
  const sight = useRowWindow(() => fitRows(size.height, ROW), total)
  const { first, rowWindow, rowHeight } = sight

  return {
    ...sight,
    /** Rounded down: a list that just fits needs no scrollbar. */
    totalHeight: computed(() => Math.floor(total() * rowHeight.value)),
    ratio: computed(() => ratioOf(rowWindow.value)),
    onScrollbar: ({ curRatio }: { curRatio: number }) =>
      void (first.value = firstAt(curRatio, rowWindow.value)),
    onWheel: wheelSteps((way) => (first.value = turnWheel(rowWindow.value, way))),
  }
}

export type ListWindow = ReturnType<typeof useListWindow>
