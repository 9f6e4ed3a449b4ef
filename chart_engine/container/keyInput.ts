import { OUTSIDE } from '../cursor/cursor'
import type { REDarorContainer } from './redarorContainer'

/** What the keys do on a chart; each answers whether it made use of the key. */
export class KeyInput {
  private readonly actions: Record<string, () => void> = {
    ArrowLeft: () => this.left(),
    ArrowRight: () => this.right(),
    ArrowUp: () => this.chart.zoomByKey('in'),
    ArrowDown: () => this.chart.zoomByKey('out'),
  }

  constructor(private readonly chart: REDarorContainer) {}

  OnKeyDownProcess(event: KeyboardEvent): void {
    const action = this.actions[event.key]
    if (action) {
      event.preventDefault()
      action()
      return
    }
    const isUsed = this.chart.tools.some((tool) => tool.key?.(event))
    // On the page around the chart these keys go back, or delete a security.
    if (isUsed) event.stopPropagation()
    if (event.key === 'Escape') this.hideCross()
    else if (isUsed) event.preventDefault()
  }

  private left() {
    const { chart } = this
    const { offset, count } = chart.viewport
    if (!chart.ChartCorssCursor?.isInUse)
      return this.showCross(offset + chart.GetLastDataIndex(count))
    if (chart.cursor.slot > 0) this.moveTo(chart.cursorDataIndex - 1)
    else if (chart.DataMoveLeft()) chart.showScrolled()
  }

  private right() {
    const { chart } = this
    const { offset, count } = chart.viewport
    if (!chart.ChartCorssCursor?.isInUse) return this.showCross(offset)
    const next = chart.cursorDataIndex + 1
    if (next < offset + count) {
      if (next < chart.mainLength) this.moveTo(next)
    } else if (chart.DataMoveRight()) chart.showScrolled()
  }

  private moveTo(index: number) {
    // The tooltip tells of the bar under the pointer, and would lie over those that the cross walks.
    this.chart.tooltip.hide()
    this.chart.cursor.hold(index)
    this.chart.DrawDynamicInfo()
  }

  private showCross(index: number) {
    this.chart.ChartCorssCursor?.show(true)
    this.moveTo(index)
  }

  private hideCross() {
    const { ChartCorssCursor: cursor } = this.chart
    if (!cursor?.IsShowCorss) return
    cursor.show(false)
    // As when the pointer leaves: the titles go back to the newest point, and follow it.
    this.chart.OnMouseMove(OUTSIDE, 0)
  }
}
