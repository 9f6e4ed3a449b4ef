import { computed, ref, watch } from 'vue'
import { moveCurrent, scroll, type Direction } from './rowWindow'
import { useRowWindow } from './useRowWindow'

/** In pixels. */
export const LINE_HEIGHT = 28

const arrows: Partial<Record<string, Direction>> = { ArrowUp: 'up', ArrowDown: 'down' }

export type ShortListState<Row = unknown> = ReturnType<typeof useShortList<Row>>

/**
 * A few lines over many rows, for `ShortList`: what a search has found, or what was chosen before. A field above it has the
 * keyboard. Each new list begins at its top, and unless the user has to choose, with its first row active.
 */
export function useShortList<Row>(
  rows: () => readonly Row[],
  lines: number,
  { beginsActive = true } = {},
) {
  const { first: wanted, rowWindow } = useRowWindow(
    () => ({ count: lines, rowHeight: LINE_HEIGHT }),
    () => rows().length,
  )
  const first = computed(() => rowWindow.value.first)
  const active = ref(-1)

  // Begins anew at once, for an Enter that follows the last letter.
  watch(
    rows,
    ({ length }) => {
      wanted.value = 0
      active.value = beginsActive && length ? 0 : -1
    },
    { immediate: true, flush: 'sync' },
  )

  function moveActive(direction: Direction) {
    if (!rows().length) return
    // The wheel may have left the active row behind.
    if (active.value < first.value || active.value >= first.value + lines)
      wanted.value = active.value
    const next = moveCurrent(rowWindow.value, active.value, direction, 1)
    active.value = next.current
    wanted.value = next.first
  }

  return {
    lines,
    total: () => rows().length,
    first,
    visible: computed(() => rows().slice(first.value, first.value + lines)),
    active: computed(() => active.value),

    activate: (row: number) => void (active.value = row),
    moveTo: (row: number) => void (wanted.value = row),

    onWheel(event: WheelEvent) {
      const { deltaY } = event
      event.preventDefault()
      event.stopPropagation()
      if (deltaY) wanted.value = scroll(rowWindow.value, deltaY > 0 ? 'down' : 'up', 1)
    },

    /** The keys of the field: the arrows move the active row, which the others act upon. */
    onKey(event: KeyboardEvent, acts: Partial<Record<string, (active?: Row) => void>>) {
      const direction = arrows[event.key]
      const act = direction ? () => moveActive(direction) : acts[event.key]
      if (!act) return
      event.preventDefault()
      event.stopPropagation()
      act(rows()[active.value])
    },
  }
}
