import type { Viewport } from './types'

/** Where the oldest point is that a view may show. */
const earliestOffset = ({ first = 0 }: Viewport) => first

/** The latest first index that a view of `length` points may have, its right gap filled with space. */
const latestOffset = (view: Viewport, length: number) =>
  Math.max(earliestOffset(view), length - (view.count - view.rightGap))

/** Every point is on screen; there may be room for more. */
export const showsAll = (view: Viewport, length: number): boolean =>
  view.offset === earliestOffset(view) && view.offset + view.count - view.rightGap >= length

/** The slots of a view in which so many points would fit. */
export const slotsFor = (view: Viewport, fitting: number): number =>
  (view.held?.count ?? fitting) + view.rightGap

/** Lets exactly the points from `first` to `last` fill the width. */
export function holdRange(view: Viewport, first: number, last: number): void {
  view.held = { count: last - first + 1, isRange: true }
  view.count = view.held.count + view.rightGap
  view.offset = first
}

/** The points of a range give way to the user, unless the range is locked; a count that was set never does. */
export const isPinned = ({ held }: Viewport, isLocked: boolean): boolean =>
  held !== undefined && (isLocked || !held.isRange)

/** Shows the newest points. */
export function showNewest(view: Viewport, length: number): void {
  view.offset = latestOffset(view, length)
}

export const isNewestInView = (view: Viewport, length: number): boolean =>
  view.offset + view.count >= length

/** Moves towards newer points, with a negative number towards older ones; false at the end. */
export function scrollBy(view: Viewport, length: number, points: number): boolean {
  const before = view.offset
  const last = latestOffset(view, length)
  // A view may lie further right than its newest page, after a range was chosen: it never jumps back.
  const target = points > 0 ? Math.min(before + points, Math.max(before, last)) : before + points
  view.offset = Math.max(earliestOffset(view), target)
  return view.offset !== before
}

/**
 * Shows `count` points instead, the one in slot `anchor` staying in its place. Answers its new slot.
 * A view that ends at the newest point keeps ending there.
 */
export function zoomTo(view: Viewport, length: number, count: number, anchor: number): number {
  const point = view.offset + anchor
  const shownSlots = Math.max(1, Math.min(view.count - view.rightGap, length - view.offset))
  const atRightEnd = anchor >= shownSlots - 1
  const share = (anchor + 0.5) / view.count

  view.offset = atRightEnd
    ? point + 1 - (count - view.rightGap)
    : Math.round(point + 0.5 - share * count)
  view.count = count
  view.offset = Math.min(Math.max(earliestOffset(view), view.offset), latestOffset(view, length))
  return Math.min(Math.max(0, point - view.offset), count - 1)
}

/** Takes a new number of slots after a change of width; the newest visible point stays in view. */
export function resizeTo(view: Viewport, length: number, count: number): void {
  const first = earliestOffset(view)
  const before = Math.min(view.count, length - first)
  view.offset = Math.max(first, view.offset + before - Math.min(count, length - first))
  view.count = count
}

/** Older points were put in front: they fill the room that the view had, otherwise the same ones stay in it. */
export function shiftForOlder(view: Viewport, length: number, added: number, first = 0): void {
  view.first = first
  view.offset = Math.min(view.offset + added, latestOffset(view, length))
}

/** Points were appended: the view follows only when it showed the newest one and has no room left. */
export function followNewest(view: Viewport, lengthBefore: number, added: number): void {
  if (!isNewestInView(view, lengthBefore)) return
  if (view.held?.isRange) return holdRange(view, view.offset, lengthBefore + added - 1)
  const end = view.offset + view.count - view.rightGap
  view.offset += Math.max(0, lengthBefore + added - end)
}
