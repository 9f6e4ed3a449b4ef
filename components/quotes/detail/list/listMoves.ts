import { type Direction, holdFirst, type RowWindow } from '@/components/common/rows/rowWindow'

const WHEEL_ROWS = 3

/** The first row after a move by some rows; nothing where the window stands at that end already. */
function shifted(rows: RowWindow, direction: Direction, size: number) {
  const first = holdFirst({ ...rows, first: rows.first + (direction === 'up' ? -size : size) })
  return first === rows.first ? undefined : first
}

const otherEnd = (rows: RowWindow, direction: Direction) =>
  direction === 'up' ? holdFirst({ ...rows, first: rows.total }) : 0

/** The first row in sight after a turn of the wheel, which goes on from the other end. */
export const turnWheel = (rows: RowWindow, direction: Direction) =>
  shifted(rows, direction, WHEEL_ROWS) ?? otherEnd(rows, direction)

/** A page key goes to the edge of the window first, then a page on, and from an end to the other one. */
export function pageFrom(rows: RowWindow, cursor: number, direction: Direction) {
  const edgeOf = (first: number) =>
    direction === 'up' ? first : Math.min(first + rows.count, rows.total) - 1
  const edge = edgeOf(rows.first)
  const isInside = direction === 'up' ? cursor > edge : cursor < edge
  if (isInside || rows.total <= rows.count) return { first: rows.first, selected: edge }
  const first = shifted(rows, direction, rows.count)
  if (first !== undefined) return { first, selected: edgeOf(first) }
  const beyond = otherEnd(rows, direction)
  return { first: beyond, selected: beyond }
}
