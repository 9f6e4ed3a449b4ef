import { computed, ref } from 'vue'
import { fitRows, holdFirst, type RowWindow } from '@/components/common/rows/rowWindow'
import { useElementSize } from '@/components/common/useElementSize'
import { turnWheel } from './listMoves'

const ROW = 50

/** Wheel events come in bursts; one step is taken of each. */
const WHEEL_PAUSE = 100

/** Which rows of a list are in sight: as many as fit, stretched so that they fill the element. */
export function useListWindow(element: () => HTMLElement | null, total: () => number) {
  const size = useElementSize(element)
  const fit = computed(() => fitRows(size.height, ROW))
  const first = ref(0)
  const rowWindow = computed<RowWindow>(() => {
    const rows = { first: first.value, count: fit.value.count, total: total() }
    return { ...rows, first: holdFirst(rows) }
  })
  const furthest = () => Math.max(0, total() - fit.value.count)

  let wheeled = -Infinity

  return {
    first,
    rowWindow,
    rowHeight: computed(() => fit.value.rowHeight),
    /** Rounded down: a list that just fits needs no scrollbar. */
    totalHeight: computed(() => Math.floor(total() * fit.value.rowHeight)),
    ratio: computed(() => rowWindow.value.first / (furthest() || 1)),
    onScrollbar: ({ curRatio }: { curRatio: number }) =>
      void (first.value = Math.round(curRatio * furthest())),

    onWheel({ deltaY, timeStamp }: WheelEvent) {
      if (!deltaY || timeStamp - wheeled < WHEEL_PAUSE) return
      wheeled = timeStamp
      first.value = turnWheel(rowWindow.value, deltaY > 0 ? 'down' : 'up')
    },
  }
}

export type ListWindow = ReturnType<typeof useListWindow>
