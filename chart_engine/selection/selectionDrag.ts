/*
 * Turns a press, moves and a release, in that order, into a selected span of bars in the main
 * window. The press keeps its place, moves that go far enough redraw the rectangle between that
 * place and the pointer, and the release opens the menu only while the rectangle still has an
 * interval.
 */
import { Feature } from '@/dictionaries/features'
import { DragMode } from '../constants/states'
import { isFarFrom, type PointerPosition, type PointerTool } from '../container/pointerTool'
import type { REDarorContainer } from '../container/redarorContainer'
import { intervalBetween } from './selectData'

/** A drag across the main window selects its bars, and ends with the menu for them. */
export class SelectionDrag implements PointerTool {
  private from: PointerPosition | null = null
  private to: PointerPosition | null = null

  constructor(private readonly chart: REDarorContainer) {}

  press(at: PointerPosition): boolean {
    const { chart } = this
    const isOffered = chart.DragMode === DragMode.Select && chart.FeatureType === Feature.QuotePage
    this.from = at
    this.to = null
    return isOffered && chart.hasStatistics && chart.Frame.main.ChartBorder.isInBody(at.x, at.y)
  }

  drag(at: PointerPosition): void {
    const { chart, from } = this
    // The distance counts only until `to` is set; after that the drag may come back close to its
    // start and still be followed.
    if (!from || (!this.to && !isFarFrom(from, at))) return
    this.to = at
    const interval = intervalBetween(chart, from.x, at.x)
    if (interval) chart.SelectRect.Show(interval, from.y, at.y)
    else chart.SelectRect.Hide()
  }

  release(): void {
    const { chart, from, to } = this
    if (!from || !to || !chart.SelectRect.interval) return
    const { X: x, Y: y } = chart.Frame.main.ChartBorder.clamp(
      Math.max(from.x, to.x),
      Math.max(from.y, to.y),
    )
    chart.SelectRectRightMenu?.DoModal({ x, y })
  }
}
