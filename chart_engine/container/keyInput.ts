import { OUTSIDE } from './drawChart'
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

  private get hasCross(): boolean {
    const cursor = this.chart.ChartCorssCursor
    return cursor !== null && cursor.IsShowCorss && cursor.IsPointerInClient
  }

  private left() {
    const { chart } = this
    if (!this.hasCross) return this.showCross(chart.GetLastDataIndex(chart.viewport.count))
    if (chart.CursorIndex <= 0.99999) this.scroll(chart.DataMoveLeft())
    else this.moveTo(chart.CursorIndex - 1)
  }

  private right() {
    const { chart } = this
    if (!this.hasCross) return this.showCross(0)
    const next = chart.CursorIndex + 1
    if (next >= chart.viewport.count) this.scroll(chart.DataMoveRight())
    else if (chart.viewport.offset + next < chart.mainLength) this.moveTo(next)
  }

  private scroll(isMoved: boolean) {
    if (!isMoved) return
    this.chart.refreshView()
    this.chart.onViewMoved()
  }

  private moveTo(slot: number) {
    this.chart.CursorIndex = slot
    this.chart.UpdatePointByCursorIndex()
    this.chart.DrawDynamicInfo()
  }

  private showCross(slot: number) {
    const { ChartCorssCursor, KLineInfoBoard } = this.chart
    if (ChartCorssCursor) ChartCorssCursor.IsShowCorss = true
    this.moveTo(slot)
    KLineInfoBoard?.SetIsShowTooltip(this.chart, true)
  }

  private hideCross() {
    const { ChartCorssCursor, KLineInfoBoard } = this.chart
    if (!ChartCorssCursor?.IsShowCorss) return
    ChartCorssCursor.IsShowCorss = false
    KLineInfoBoard?.SetIsShowTooltip(this.chart, false)
    // As when the pointer leaves: the titles go back to the newest point, and follow it.
    this.chart.OnMouseMove(OUTSIDE, 0)
  }

  /** A double click shows the cross or hides it. */
  toggleCross(): void {
    const { ChartCorssCursor, KLineInfoBoard } = this.chart
    if (!ChartCorssCursor) return
    ChartCorssCursor.ToggleIsShowCorss()
    KLineInfoBoard?.SetIsShowTooltip(this.chart, ChartCorssCursor.IsShowCorss)
  }
}
