import type { REDarorContainer } from '../container/redarorContainer'
import type { Viewport } from '../types'

const FEWEST_POINTS = 16

/**
 * Shows half or twice as many trades of `all`. The one under the cross cursor stays in the middle
 * where it can; without a cross the view begins at the first trade, or ends at the newest one where it
 * follows that.
 */
export function zoomTicks(
  view: Viewport,
  all: number,
  direction: 'in' | 'out',
  cursor: number | null,
  followsNewest = false,
): void {
  const count =
    direction === 'in'
      ? Math.max(FEWEST_POINTS, Math.floor(view.count / 2))
      : Math.min(all, view.count * 2)
  const latest = Math.max(0, all - count)
  const free = followsNewest ? latest : 0
  const offset = cursor === null ? free : Math.floor(cursor - count / 2)
  view.count = Math.min(count, Math.max(all, 1))
  view.offset = Math.min(Math.max(0, offset), latest)
}

/** Zooms a chart around its cross. Without one, the labels stay where the pointer is. */
export function zoomAtCursor(
  chart: REDarorContainer,
  all: number,
  direction: 'in' | 'out',
  followsNewest = false,
): void {
  const held = chart.ChartCorssCursor?.isInUse ? chart.cursorDataIndex : null
  zoomTicks(chart.viewport, all, direction, held, followsNewest)
  if (held !== null) chart.cursor.hold(held)
  chart.refreshView()
}

/** What is told of a view. All points are told as 0: given back with a later packet, it still means all. */
export const tickZoomOf = ({ offset: DataOffset, count }: Viewport, all: number) => ({
  XPointCount: DataOffset === 0 && count >= all ? 0 : count,
  DataOffset,
})
