import type { Direction } from '@/components/common/rows/rowWindow'
import type { StepKind } from '@/components/common/table/useRowMoves'

/** A ranking is loaded in windows of so many rows. */
export const SORT_COUNT = 200

export interface Step {
  direction: Direction
  type: StepKind
}

export interface Standing {
  /** Of the loaded window in the whole ranking. */
  start: number
  /** The length of the whole ranking. */
  total: number
  /** How many rows are in sight. */
  count: number
}

/** Another window, with the row of it that is shown first and the one that is selected. */
export interface Turn {
  start: number
  first: number
  selected: number
}

function nextWindow({ start, total, count }: Standing, direction: Direction) {
  const lastStart = Math.max(total - SORT_COUNT, 0)
  const next = start + SORT_COUNT
  if (direction === 'down') {
    if (start >= lastStart) return { start: 0, first: 0 }
    return { start: Math.min(next, lastStart), first: next - lastStart }
  }
  if (!start) return { start: lastStart, first: total - lastStart - count }
  return { start: Math.max(start - SORT_COUNT, 0), first: Math.min(start, SORT_COUNT) - count }
}

/** Where a step beyond either end of the loaded window leads: to the ranks next to it, or round to the other end. */
export function turnWindow(standing: Standing, { direction, type }: Step): Turn {
  const { start, first: wanted } = nextWindow(standing, direction)
  const first = Math.max(wanted, 0)
  const lastRow = Math.min(standing.total - start, SORT_COUNT) - 1
  // An arrow goes to the nearest row, a page to the farthest.
  const isLast = (direction === 'up') === (type === 'arrow')
  return { start, first, selected: Math.min(isLast ? first + standing.count - 1 : first, lastRow) }
}
