import { ChartOperatorId as OP } from '../constants/states'
import { LAST_ZOOM_LEVEL } from '../constants/zoom'
import type { ZoomRecord } from '../frame/klineWindows'
import { isPinned, showNewest, slotsFor } from '../viewport'
import type { KLineChartContainer } from './klineChartContainer'

/** Wheel events within this time count as one, in ms. */
const WHEEL_PAUSE = 80
/** Share of the screen that one turn of the wheel scrolls. */
const WHEEL_SCROLL = 0.1

export interface OperatorCommand {
  ID: number
  Step?: number
}

/** Zooming and scrolling of a K-line chart. */
export class KLineView {
  private wheelTimer: ReturnType<typeof setTimeout> | null = null

  constructor(private readonly chart: KLineChartContainer) {}

  /** Answers whether the view is free. It goes on from the level that is nearest to what it shows. */
  release(): boolean {
    const { chart } = this
    const { held } = chart.viewport
    if (!held) return true
    if (isPinned(chart.viewport, chart.ranges.ToolbarRangeState.Locked)) return false
    chart.viewport.held = undefined
    this.takeLevelFor(held.count)
    return true
  }

  /** The widest bars of which so many fit. */
  private takeLevelFor(count: number): number {
    const { chart } = this
    let level = 0
    while (level < LAST_ZOOM_LEVEL && chart.Frame.main.CalculateCount(level) < count) level++
    return (chart.ZoomIndex = chart.Frame.ZoomIndex = level)
  }

  /** One level on, or to the chart's own level when the windows are at another. The cross keeps its bar. */
  zoom(direction: 'in' | 'out'): boolean {
    const { chart } = this
    if (!this.release()) return false
    const { cursorDataIndex: index, viewport } = chart
    const record: ZoomRecord = { Index: index - viewport.offset }
    const isZoomed =
      direction === 'in' ? chart.Frame.ZoomUp(record, chart) : chart.Frame.ZoomDown(record, chart)
    if (!isZoomed) return false
    chart.ZoomIndex = chart.Frame.ZoomIndex
    chart.cursor.move(index)
    chart.refreshView()
    return true
  }

  setLevel(level: number): void {
    const { chart } = this
    if (level === chart.ZoomIndex || level < 0 || level > LAST_ZOOM_LEVEL) return
    if (!this.release() || level === chart.ZoomIndex) return
    const direction = level < chart.ZoomIndex ? 'in' : 'out'
    chart.ZoomIndex = level
    this.zoom(direction)
  }

  operate({ ID, Step }: OperatorCommand): void {
    if (ID === OP.OP_ZOOM_IN) this.zoom('in')
    else if (ID === OP.OP_ZOOM_OUT) this.zoom('out')
    else if (ID === OP.OP_GOTO_HOME) this.goToNewest()
    else if (ID === OP.OP_SCROLL_LEFT || ID === OP.OP_SCROLL_RIGHT)
      this.scroll(Step && Step > 0 ? Step : 1, ID === OP.OP_SCROLL_LEFT)
  }

  private scroll(steps: number, towardsNewer: boolean) {
    const { chart } = this
    if (chart.DataMove(steps * chart.StepPixel, towardsNewer)) chart.showScrolled()
  }

  private goToNewest() {
    const { chart } = this
    if (!chart.Frame.Data) return
    chart.viewport.count = slotsFor(chart.viewport, chart.PageSize)
    showNewest(chart.viewport, chart.mainLength)
    chart.cursor.leave()
    chart.refreshView()
  }

  /** Shows a range of bars with the widest bars at which all of it fits. */
  showRange(start: number, end: number): void {
    const { chart } = this
    if (!this.release()) return
    const wanted = end - start + 1
    const level = this.takeLevelFor(wanted)
    chart.viewport.count = Math.max(wanted, chart.Frame.main.CalculateCount(level))
    chart.viewport.offset = start
    chart.cursor.move(start)
    chart.refreshView()
  }

  wheel(event: WheelEvent): void {
    this.wheelTimer ??= setTimeout(() => {
      this.wheelTimer = null
      this.turn(event)
    }, WHEEL_PAUSE)
  }

  /** Up and down zoom; with Shift, or sideways, the wheel scrolls. */
  private turn({ deltaX, deltaY, shiftKey }: WheelEvent) {
    const { chart } = this
    const isSideways = shiftKey || Math.abs(deltaX) > Math.abs(deltaY)
    if (!isSideways) return chart.zoomByKey(deltaY < 0 ? 'in' : 'out')
    const bars = Math.max(1, Math.round(chart.viewport.count * WHEEL_SCROLL))
    if (chart.scroll((deltaX || deltaY) > 0 ? bars : -bars)) chart.showScrolled()
  }

  dispose(): void {
    if (this.wheelTimer !== null) clearTimeout(this.wheelTimer)
  }
}
