import { computed, type MaybeRef, ref, unref } from 'vue'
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
function rowsAbove({ clientY, currentTarget }: DragEvent, rowHeight: number) {
  const list = currentTarget as HTMLElement
  return (clientY - list.getBoundingClientRect().top + list.scrollTop) / rowHeight
}

/**
 * What a list hears of a drag above it, for `v-on`. A row that comes below the pointer is entered first, and only dragged
 * over if it stays there: while the list scrolls by itself, none does.
 */
export function aboveRows(rowHeight: MaybeRef<number>, dragOver: (rows: number) => void) {
  function hear(event: DragEvent) {
    event.preventDefault()
    dragOver(rowsAbove(event, unref(rowHeight)))
  }
  return { dragenter: hear, dragover: hear }
}

/** Escape has ended the drag: nothing was taken, though the pointer is above the dragged row's list. */
function isGivenUp({ dataTransfer, target, clientX, clientY }: DragEvent) {
  if (dataTransfer?.dropEffect !== 'none') return false
  const list = (target as Element).parentElement!.getBoundingClientRect()
  const isAcross = clientX >= list.left && clientX <= list.right
  return isAcross && clientY >= list.top && clientY <= list.bottom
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

    /** Follows a pointer that has so many rows above it. */
    dragOver(rows: number) {
      if (dragged === NOWHERE) return
      dropPosition.value = Math.max(-1, Math.min(Math.round(rows) - 1, count() - 1))
    },

    endDrag(event?: DragEvent) {
      const [behind, from] = [dropPosition.value, dragged]
      dropPosition.value = dragged = NOWHERE
      if (behind !== from && !(event && isGivenUp(event))) dropped(behind, from)
    },
  }
}
