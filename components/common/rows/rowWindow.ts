import { setIndex } from '@/app_shell/utils/lists'

/** A window of consecutive rows over a list that may be of any length. */
export interface RowWindow {
  /** The first visible row. */
  first: number
  /** How many rows fit. */
  count: number
  total: number
}

export type Direction = 'up' | 'down'

export interface Step {
  direction: Direction
  /** The step is a page; else it is a row. */
  isPage: boolean
}

/** Where a key leads through a list. */
export function stepOf({ key }: KeyboardEvent): Step | undefined {
  const [, size, way] = /^(Arrow|Page)(Up|Down)$/.exec(key) ?? []
  const direction: Direction = way === 'Up' ? 'up' : 'down'
  return way ? { direction, isPage: size === 'Page' } : undefined
}

export interface FittingRows {
  count: number
  rowHeight: number
}

/** As many rows as fit about `wanted` px of height, stretched so that they fill the body. */
export function fitRows(height: number, wanted: number): FittingRows {
  const count = Math.max(0, Math.round(height / wanted))
  return { count, rowHeight: count ? height / count : wanted }
}

/** As many rows as fit without being lower than `least`, stretched so that they fill the body. */
export function wholeRows(height: number, least: number): FittingRows {
  const count = Math.floor(height / least)
  return { count, rowHeight: count ? height / count : least }
}

const hold = (value: number, highest: number) => Math.max(0, Math.min(value, highest))

/** The first row, kept from running past the end of the list. */
export const holdFirst = ({ first, count, total }: RowWindow) => hold(first, total - count)

/** Where a window stands between both ends of its list, from 0 to 1. */
export const ratioOf = ({ first, count, total }: RowWindow) => first && first / (total - count)

/** The first row of the window that stands there. */
export const firstAt = (ratio: number, { count, total }: RowWindow) =>
  Math.round(ratio * Math.max(0, total - count))

/** The rows that a window shows, as `slice` takes them. */
export function inSight(rows: RowWindow): [from: number, to: number] {
  const from = holdFirst(rows)
  return [from, from + rows.count]
}

/** The first row of the nearest window that shows `row`. */
export const reveal = ({ first, count }: RowWindow, row: number) =>
  Math.max(0, Math.min(Math.max(first, row - count + 1), row))

/** Moves the window alone. */
export const scroll = (rows: RowWindow, direction: Direction, size: number) =>
  setIndex(rows.first, direction, size, rows.total - rows.count)

/**
 * Moves the current row, and the window only from its edge. A step of a whole page goes to the
 * edge first.
 */
export function moveCurrent(rows: RowWindow, current: number, direction: Direction, size: number) {
  const last = Math.min(rows.first + rows.count, rows.total) - 1
  const edge = direction === 'up' ? rows.first : last
  if (current !== edge && size === rows.count) return { current: edge, first: rows.first }
  const first = current === edge ? scroll(rows, direction, size) : rows.first
  const next = setIndex(current, direction, size, rows.total - 1)
  return { current: next, first: reveal({ ...rows, first }, next) }
}
