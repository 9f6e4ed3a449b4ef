/*
 * Turns a move of the pointer into a cursor position, a mouse shape and a tooltip. The tools are
 * asked for a marker, listeners are told, the chart's cursor moves, and then the tools are asked
 * for a shape. The tooltip comes last and stays hidden where a tool gave one.
 */
import { isBelowLastSubFrame } from '../pixel'
import { REDAROR_EVENT_ID as EVENT } from '../types'
import type { PointerPosition } from './pointerTool'
import type { REDarorContainer } from './redarorContainer'

/** Moves of the pointer over the chart. They never draw more than what follows the pointer. */
export class HoverInput {
  constructor(private readonly chart: REDarorContainer) {}

  move(at: PointerPosition, event: MouseEvent): void {
    const { chart } = this
    if (chart.ChartSplashPaint.IsEnableSplash || chart.DisableMouse) return
    const marker = firstAnswer(chart.tools, (tool) => tool.markerAt?.(at))
    chart.mapEvent.fire(EVENT.ON_CUSTOM_ICON_MOUSEMOVE, marker, event)
    chart.mapEvent.fire(EVENT.IsMouseOnChart, chart.IsMouseOnChart(at.x, at.y))
    chart.OnMouseMove(at.x, at.y, event)

    // A null answer is turned into undefined, as it would otherwise end the search before the
    // remaining tools were asked.
    const shape = firstAnswer(chart.tools, (tool) => tool.hover?.(at) ?? undefined)
    if (!chart.IsOnTouch) chart.UIElement.style.cursor = shape ?? 'default'
    this.showTooltip(at, shape !== undefined)
  }

  /** Takes the cursor to a point in canvas pixels. */
  OnMouseMove(x: number, y: number, _event?: MouseEvent): void {
    const { chart } = this
    chart.cursor.point = { X: x, Y: y }
    chart.DrawDynamicInfo()
    chart.ShowExrightsInfo(x, y)
  }

  setInside(isInside: boolean): void {
    if (this.chart.ChartCorssCursor) this.chart.ChartCorssCursor.DrawXYText = isInside
  }

  private showTooltip(at: PointerPosition, isOnTool: boolean) {
    const { chart } = this
    if (!chart.IsShowTooltip || isOnTool || isBelowLastSubFrame(at.y, chart)) {
      chart.tooltip.hide()
      return
    }
    // The bar is looked up in canvas pixels, but the box is placed in CSS pixels from the
    // element's corner: clientX 130 with left 100 gives 30.
    const { left, top } = chart.UIElement.getBoundingClientRect()
    chart.tooltip.point(at.x, at.y, at.clientX - left, at.clientY - top)
  }
}

/**
 * Only undefined passes the question on; false, 0 or null count as answers.
 */
function firstAnswer<T, A>(list: readonly T[], ask: (item: T) => A | undefined): A | undefined {
  for (const item of list) {
    const answer = ask(item)
    if (answer !== undefined) return answer
  }
  return undefined
}
