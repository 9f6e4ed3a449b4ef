import { computed, ref } from 'vue'
import { fitRows, holdFirst, scroll } from '@/components/common/rows/rowWindow'
import { useElementSize } from '@/components/common/useElementSize'
import { windowAfter } from './newsMoves'

const ROW_HEIGHT = 26

/** A wheel sends many events for one turn. In ms. */
const WHEEL_PAUSE = 100

/** As many rows of a list as fill an element, moved by keys and the wheel. */
export function useNewsWindow(element: () => Element | null, total: () => number) {
  const size = useElementSize(element)
  const fitted = computed(() => fitRows(size.height, ROW_HEIGHT))
  const wanted = ref(0)
  const selected = ref(-1)
  const rows = computed(() => {
    const asked = { first: wanted.value, count: fitted.value.count, total: total() }
    return { ...asked, first: holdFirst(asked) }
  })

  function onKey(event: KeyboardEvent) {
    const next = windowAfter(event.key, { ...rows.value, selected: selected.value })
    if (!next) return
    event.preventDefault()
    event.stopPropagation()
    wanted.value = next.first
    selected.value = next.selected
  }

  let lastTurn = -Infinity
  function onWheel({ deltaY, timeStamp }: WheelEvent) {
    if (!deltaY || timeStamp - lastTurn < WHEEL_PAUSE) return
    lastTurn = timeStamp
    wanted.value = scroll(rows.value, deltaY > 0 ? 'down' : 'up', 1)
  }

  const rowHeight = computed(() => fitted.value.rowHeight)
  return { rows, rowHeight, wanted, selected, onKey, onWheel }
}
