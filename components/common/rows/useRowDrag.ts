import { computed, ref } from 'vue'
import './dropLine.css'

/** No drag is under way. */
const NOWHERE = -2

export interface RowDragOptions {
  /** How many rows there are to drop between. */
  count: () => number
  /** The dragged row belongs behind another one, or to the top for -1. */
  dropped: (behind: number, dragged: number) => void
}

/** How many rows lie between the top of the list that hears the event and the pointer. */
export function rowsAbove({ clientY, currentTarget }: DragEvent, rowHeight: number) {
  const list = currentTarget as HTMLElement
  return (clientY - list.getBoundingClientRect().top + list.scrollTop) / rowHeight
}

/**
 * What a list hears of a drag above it, for `v-on`. While it scrolls by itself, its rows pass below the pointer: they are
 * entered one after another, and nothing is dragged over any of them.
 */
export function aboveRows(rowHeight: number, dragOver: (rows: number) => void) {
  function hear(event: DragEvent) {
    event.preventDefault()
    dragOver(rowsAbove(event, rowHeight))
  }
  return { dragenter: hear, dragover: hear }
}

/** Dragging a row to another place in its list, with a line where it would stand. */
export function useRowDrag({ count, dropped }: RowDragOptions) {
  const dropPosition = ref(NOWHERE)
  let dragged = NOWHERE

  return {
    /** The row under which the dragged one will stand, -1 for the top. */
    dropPosition: computed(() => dropPosition.value),
    isDragging: computed(() => dropPosition.value !== NOWHERE),

    /** The class of the row that shows the line. */
    dropLine(position: number) {
      if (position === dropPosition.value) return 'drop-below'
      return position === 0 && dropPosition.value === -1 ? 'drop-above' : undefined
    },

    startDrag: (position: number) => void (dropPosition.value = dragged = position),

    /** Takes what `rowsAbove` says. */
    dragOver(rows: number) {
      if (dragged === NOWHERE) return
      dropPosition.value = Math.max(-1, Math.min(Math.round(rows) - 1, count() - 1))
    },

    endDrag() {
      const [behind, from] = [dropPosition.value, dragged]
      dropPosition.value = dragged = NOWHERE
      if (behind !== from) dropped(behind, from)
    },
  }
}
