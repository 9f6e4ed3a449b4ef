import { type Direction, holdFirst } from '@/components/common/rows/rowWindow'
import type { StepKind } from '@/components/common/table/useRowMoves'

/** A ranking is loaded in windows of so many rows. */
export const SORT_COUNT = 200

export interface Step {
  direction: Direction
  type: StepKind
}

export interface Standing {
  /** Where the loaded window begins in the whole ranking. */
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

/** The next window, and in it the rank that lies next to the former one. */
function nextWindow({ start, total }: Standing, direction: Direction) {
  const lastStart = Math.max(total - SORT_COUNT, 0)
  if (direction === 'down') {
    if (start >= lastStart) return { start: 0, rank: 0 }
    return { start: Math.min(start + SORT_COUNT, lastStart), rank: start + SORT_COUNT }
  }
  if (!start) return { start: lastStart, rank: total - 1 }
  return { start: Math.max(start - SORT_COUNT, 0), rank: start - 1 }
}

/** Where a step beyond either end of the loaded window leads: to the ranks next to it, or round to the other end. */
export function turnWindow(standing: Standing, { direction, type }: Step): Turn {
  const { start, rank } = nextWindow(standing, direction)
  const { count } = standing
  const total = Math.min(standing.total - start, SORT_COUNT)
  const nearest = rank - start
  const isUp = direction === 'up'
  const first = holdFirst({ first: isUp ? nearest - count + 1 : nearest, count, total })
  const farthest = isUp ? first : Math.min(first + count, total) - 1
  return { start, first, selected: type === 'arrow' ? nearest : farthest }
}
