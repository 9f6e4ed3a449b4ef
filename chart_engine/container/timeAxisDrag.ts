/*
 * Turns a drag that begins below the last window into scrolling. The press notes the x that the
 * first drag is measured from, and hover shows a resize pointer over the same area.
 */
import { isBelowLastSubFrame } from '../pixel'
import { LEAST_MOVE, type PointerPosition, type PointerTool } from './pointerTool'
import type { REDarorContainer } from './redarorContainer'

type Chart = Pick<REDarorContainer, 'Frame' | 'DataMove' | 'showScrolled'>

/** A drag along the time axis scrolls the chart. */
export class TimeAxisDrag implements PointerTool {
  private lastX = 0

  constructor(private readonly chart: Chart) {}

  press(at: PointerPosition): boolean {
    this.lastX = at.clientX
    return isBelowLastSubFrame(at.y, this.chart)
  }

  drag({ clientX }: PointerPosition): void {
    const distance = clientX - this.lastX
    // Returns before lastX changes, so small moves add up until they reach the least distance.
    if (Math.abs(distance) < LEAST_MOVE) return
    this.lastX = clientX
    const isTowardsNewer = distance < 0
    if (this.chart.DataMove(Math.abs(distance), isTowardsNewer)) this.chart.showScrolled()
  }

  hover(at: PointerPosition): string | null {
    return isBelowLastSubFrame(at.y, this.chart) ? 'ew-resize' : null
  }
}
