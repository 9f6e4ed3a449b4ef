import type { REDarorContainer } from '../container/redarorContainer'
import type { Point } from '../types'

/** Further right than any window, in canvas pixels: the pointer is there while it is not on the chart. */
export const OUTSIDE = 100000

/** A bar by its index. The cursor is on its price, unless the pointer has left it at another height. */
interface HeldBar {
  bar: number
  Y?: number | null
}

/**
 * Where the cursor of a chart is: at a point of the pointer, or on a bar. Its slot and its height are computed from
 * that when somebody asks, so that they fit whatever is in view by then.
 */
export class Cursor {
  private held: Point | HeldBar = { X: OUTSIDE, Y: 0 }

  constructor(private readonly chart: REDarorContainer) {}

  /** The cursor is on a bar, wherever the pointer is. */
  get isHeld(): boolean {
    return 'bar' in this.held
  }
  get isOnChart(): boolean {
    const { held } = this
    return 'bar' in held || this.chart.IsMouseOnChart(held.X, held.Y)
  }

  /** The slot from the first visible one, with a fraction under the pointer. Beside the chart it is the newest one. */
  get position(): number {
    const { chart, held } = this
    const { Frame, mainLength, viewport } = chart
    if ('bar' in held)
      return Frame.main.slotAt(Math.min(held.bar, mainLength - 1) - viewport.offset)
    return Frame.GetXData(chart.IsMouseOnChart(held.X, 0) ? held.X! : OUTSIDE)
  }
  get slot(): number {
    return this.chart.Frame.main.slotAt(this.position)
  }

  /** Canvas pixels; a bar without a price has no height. */
  get point(): Point {
    const { chart, held } = this
    if (!('bar' in held)) return held
    const { slot } = this
    const X = chart.Frame.GetXFromIndex(slot)
    const close = chart.closeAt(chart.viewport.offset + slot)
    if (held.Y !== undefined || close === undefined) return { X, Y: held.Y ?? null }
    // Rounding must not take a point on the edge out of its window.
    return chart.Frame.main.ChartBorder.clamp(X, chart.Frame.GetYFromData(close))
  }
  set point(point: Point) {
    this.held = point
  }

  leave(): void {
    this.held = { X: OUTSIDE, Y: 0 }
  }

  /** Puts the cursor on a bar. From the last one of a full view, it goes on to those that follow. */
  hold(index: number, Y?: number | null): void {
    const { mainLength, viewport } = this.chart
    const isLast = index + 1 >= Math.max(mainLength, viewport.offset + viewport.count)
    this.held = { bar: isLast ? Infinity : index, Y }
  }

  /** Puts the cursor on another bar, where it is on the chart already. */
  move(index: number): void {
    if (this.isOnChart) this.hold(index)
  }

  /** Moves a held bar on: bars have got other indexes, or the cursor goes on with the view. */
  shift(bars: number): void {
    if ('bar' in this.held) this.held.bar += bars
  }

  /** Runs a change after which other points may stand in front: a held bar stays at its moment. */
  keepMoment(change: () => void): void {
    const { held, chart } = this
    const isOnPoint = 'bar' in held && held.bar < chart.mainLength
    const moment = isOnPoint ? chart.anchors.at(held.bar) : undefined
    change()
    if (moment && 'bar' in held) held.bar = chart.anchors.indexOf(moment) ?? held.bar
  }

  /** New bars have moved the view: a cross leaves the pointer and stays on its bar, or on the newest one. */
  follow(moved: number): void {
    const { ChartCorssCursor, mainLength, viewport } = this.chart
    if ('bar' in this.held || !ChartCorssCursor?.Status) return
    const index = viewport.offset + this.slot
    if (index === mainLength - 1) this.hold(index)
    else if (moved > 0) this.hold(index - moved, this.held.Y)
  }
}
