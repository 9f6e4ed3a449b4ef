/*
 * Joins a measured element, its window of rows and a selection. Keys move both the window and the
 * selection, while the wheel moves the window alone, so the selection may be out of sight when the
 * next key comes.
 */
import { ref } from 'vue'
import { fitRows, scroll } from '@/components/common/rows/rowWindow'
import { useRowWindow } from '@/components/common/rows/useRowWindow'
import { wheelSteps } from '@/components/common/rows/wheelSteps'
import { useElementSize } from '@/components/common/useElementSize'
import { windowAfter } from './newsMoves'

const ROW_HEIGHT = 26

/** As many rows of a list as fill an element, moved by keys and the wheel. */
export function useNewsWindow(element: () => Element | null, total: () => number) {
  const size = useElementSize(element)
  const {
    first: wanted,
    rowWindow: rows,
    rowHeight,
  } = useRowWindow(() => fitRows(size.height, ROW_HEIGHT), total)
  const selected = ref(-1)

  function onKey(event: KeyboardEvent) {
    const next = windowAfter(event.key, { ...rows.value, selected: selected.value })
    // Other keys keep their usual effect; only those that move the list are stopped here.
    if (!next) return
    event.preventDefault()
    event.stopPropagation()
    wanted.value = next.first
    selected.value = next.selected
  }

  const onWheel = wheelSteps((way) => (wanted.value = scroll(rows.value, way, 1)))

  return { rows, rowHeight, wanted, selected, onKey, onWheel }
}
