/*
 * Turns keys, wheel and scrollbar drags into changes of two shared refs: the window's first row
 * and the selection, whose first entry is the current row. Keys and wheel meet in `step`, which
 * scrolls the window alone or moves the current row with it, as the flag for that kind of step
 * says. The scrollbar sets the first row directly.
 */
import type { Ref } from 'vue'
import {
  inSight,
  moveCurrent,
  scroll,
  stepOf,
  type Direction,
  type RowWindow,
} from '../rows/rowWindow'
import type { DragPhase } from '../rows/useScrollBar'
import { wheelSteps } from '../rows/wheelSteps'
import type { useTableSelection } from './useTableSelection'

export type StepKind = 'arrow' | 'page' | 'wheel'

/** Moves a table's window and its current row by keys, wheel and scrollbar. */
export function useRowMoves(options: {
  window: () => RowWindow
  first: Ref<number>
  selection: ReturnType<typeof useTableSelection>
  wheelStep: () => number | undefined
  selectsFirst: () => boolean
  /** A step beyond either end of the list: the owner may have more rows. */
  passedEnd: (step: { type: StepKind; direction: Direction }) => void
}) {
  const { selection, first } = options

  function step(type: StepKind, direction: Direction, size: number) {
    const rows = options.window()
    const current = selection.current.value
    const movesRow = selection.flags[`${type}Update`]
    // In a list of 10, a step down from row 9 or up from row 0 is reported to the owner. It ends
    // there only if steps move the row; otherwise the window may still scroll.
    if (current === (direction === 'up' ? 0 : rows.total - 1)) {
      options.passedEnd({ type, direction })
      if (movesRow) return
    }
    if (!movesRow) {
      first.value = scroll(rows, direction, size)
      return
    }
    const next = moveCurrent(rows, current, direction, size)
    first.value = next.first
    selection.rows.value = [next.current]
  }

  /** Who has selected nothing yet begins with a row in sight. */
  function begin() {
    const rows = options.window()
    if (!rows.total || selection.rows.value.length) return false
    const [from, to] = inSight(rows)
    // The end of the range is exclusive and may lie past the list: with `to` 30 and 25 rows in
    // total, the last row in sight is 24.
    selection.rows.value = [options.selectsFirst() ? from : Math.min(to, rows.total) - 1]
    return true
  }

  function onKey(event: KeyboardEvent) {
    const { direction, isPage } = stepOf(event) ?? {}
    if (!direction || !selection.rows.value.length) return
    event.preventDefault()
    if (isPage) step('page', direction, options.window().count)
    else step('arrow', direction, 1)
  }

  const turn = wheelSteps((direction, event) => {
    const { count, total } = options.window()
    if (!count || total <= count) return
    ;(event.currentTarget as HTMLElement).focus({ preventScroll: true })
    // Where the wheel moves the row and nothing is selected, the first turn only selects a row in
    // sight.
    if (!selection.flags.wheelUpdate || !begin())
      step('wheel', direction, options.wheelStep() ?? count)
  })
  function onWheel(event: WheelEvent) {
    if (event.deltaY) event.preventDefault()
    turn(event)
  }

  /** The current row's line in the window, which it keeps while the scrollbar is dragged. */
  let carried: number | undefined
  function onScrollbar({ index, status }: { index: number; status: DragPhase }) {
    if (status === 'start') {
      const current = selection.current.value
      carried =
        selection.flags.scrollUpdate && current >= 0 ? current - options.window().first : undefined
      // The entry -1 leaves no row current during the drag, yet keeps the list from being empty,
      // so `begin` does not step in. Row 12 in a window from 10 is carried as 2 and becomes 42 if
      // the drag ends at 40.
      if (carried !== undefined) selection.rows.value = [-1]
    }
    first.value = index
    if (status === 'end' && carried !== undefined) selection.rows.value = [index + carried]
  }

  return { begin, onKey, onWheel, onScrollbar }
}
