import {
  isRightButton,
  type PointerPosition,
  type PointerTool,
  type PressEvent,
} from '../container/pointerTool'
import type { REDarorContainer } from '../container/redarorContainer'
import type { Box } from '../drawings/geometry'
import { GetDevicePixelRatio } from '../pixel'
import { REDAROR_EVENT_ID as EVENT, type BarAnchor } from '../types'
import { indexAt, ordered, selectData, visibleInterval, xOf, type Interval } from './selectData'
import { SelectRectView } from './selectRectView'

/** How near the pointer has to come to a border, in CSS pixels. */
const REACH = 8

type Part = 'start' | 'end' | 'band'

/**
 * The interval that the user chose: a rectangle at first, for the statistics a band over all windows whose
 * borders can be moved. It holds on to its bars wherever they go.
 */
export class SelectRect implements PointerTool {
  readonly isTouchable = true
  isInStatisticsStatus = false
  private ends: BarAnchor[] = []
  /** The edges of the rectangle, in canvas pixels. */
  private heights = { top: 0, bottom: 0 }
  /** What a press took hold of: a point that stays, and for the band the bar at which it is held. */
  private grip: { fixed: BarAnchor } | { heldAt: number } | null = null
  private shownView?: SelectRectView

  constructor(private readonly chart: REDarorContainer) {}

  private get view(): SelectRectView {
    return (this.shownView ??= new SelectRectView(this.chart.UIElement, () =>
      this.chart.HideSelectRect(),
    ))
  }

  /** The selected bars; nothing without a selection, and when its bars are gone. */
  get interval(): Interval | null {
    const [start, end] = this.ends.map((anchor) => this.chart.anchors.indexOf(anchor))
    return start === undefined || end === undefined ? null : [start, end]
  }

  private set(interval: Interval) {
    this.ends = interval.map((index) => this.chart.anchors.at(index))
    this.follow()
  }

  /** Shows the rectangle of a drag between two heights. */
  Show(interval: Interval, y1: number, y2: number): void {
    const border = this.chart.Frame.main.ChartBorder
    const [top, bottom] = ordered(y1, y2)
    this.heights = {
      top: Math.max(top, border.GetTop()),
      bottom: Math.min(bottom, border.GetBottom()),
    }
    this.set(interval)
  }

  /** Begins the statistics. While they are open, their interval stays. */
  ShowResizeableModal(interval: Interval): void {
    if (this.isInStatisticsStatus) return
    this.isInStatisticsStatus = true
    this.set(interval)
    this.emit()
  }

  Hide(): void {
    if (!this.ends.length) return
    this.ends = []
    this.grip = null
    this.isInStatisticsStatus = false
    this.view.Hide()
    this.chart.mapEvent.fire(EVENT.ON_SELECT_RECT_CLOSE)
  }

  /** Moves a border to a date, without a bar of that date inwards. One left of the view is refused. */
  ChangeSelectBorderPosition(which: 'start' | 'end', date: string, before?: string): void {
    const { chart, interval } = this
    const { bars } = chart.anchors
    const day = Number(date.replaceAll('-', ''))
    if (!this.isInStatisticsStatus || !interval || !day) return
    const [start, end] = interval
    if (bars[which === 'start' ? start : end]!.Date === day) return
    const index =
      which === 'start'
        ? bars.findIndex(({ Date }) => Date >= day)
        : bars.findLastIndex(({ Date }) => Date <= day)
    if (index < chart.viewport.offset || day < bars[0]!.Date) {
      chart.mapEvent.fire(EVENT.CHANGE_INTERVALSTATISTICS_TIME, which, before)
      return
    }
    this.set(which === 'start' ? [Math.min(index, end), end] : [start, Math.max(index, start)])
    this.emit()
  }

  private emit() {
    const { chart, interval } = this
    if (!interval) return
    const told = { SelectData: selectData(chart, interval), SourceData: chart.SourceData?.Data }
    chart.mapEvent.fireWithRegistration(EVENT.ON_SELECT_RECT, told, this)
  }

  /** Takes what is seen to where the bars are now. */
  follow(): void {
    if (!this.ends.length) return
    const { chart, interval } = this
    if (!interval) return chart.HideSelectRect()
    const border = chart.Frame.ChartBorder
    const [from, to] = [xOf(chart, interval[0]), xOf(chart, interval[1])]
    const [left, right] = [Math.max(from, border.GetLeft()), Math.min(to, border.GetRight())]
    if (left > right) return this.view.Hide()
    if (!this.isInStatisticsStatus) return this.view.showRectangle({ left, right, ...this.heights })
    const bands = chart.Frame.SubFrame.map(({ Frame: { ChartBorder } }): Box => {
      return { left, right, top: ChartBorder.GetTopTitle(), bottom: ChartBorder.GetBottom() }
    })
    this.view.showBands(bands, [left === from, right === to])
  }

  private partAt({ x, y }: PointerPosition): Part | null {
    const { chart } = this
    const interval = this.isInStatisticsStatus ? this.interval : null
    const border = chart.Frame.ChartBorder
    if (!interval || y < border.GetTop() || y > border.GetBottom()) return null
    const [toStart, toEnd] = [x - xOf(chart, interval[0]), xOf(chart, interval[1]) - x]
    const nearest = Math.min(Math.abs(toStart), Math.abs(toEnd))
    if (nearest <= REACH * GetDevicePixelRatio()) return toStart < toEnd ? 'start' : 'end'
    return toStart > 0 && toEnd > 0 ? 'band' : null
  }

  /** Any press beside the band ends the selection. */
  press(at: PointerPosition, event: PressEvent): boolean {
    const part = isRightButton(event) ? null : this.partAt(at)
    if (!part) this.chart.HideSelectRect()
    else if (part === 'band') this.grip = { heldAt: indexAt(this.chart, at.x) - this.interval![0] }
    else this.grip = { fixed: this.ends[part === 'start' ? 1 : 0]! }
    return part !== null
  }

  drag({ x }: PointerPosition): void {
    const { chart, grip, interval } = this
    if (!grip || !interval) return
    const index = indexAt(chart, x)
    if ('fixed' in grip) return this.set(ordered(chart.anchors.indexOf(grip.fixed) ?? index, index))
    // The band keeps its width, and goes no further out of view than it is.
    const [start, end] = interval
    const [first, last] = visibleInterval(chart)
    const [least, most] = [Math.min(0, first - start), Math.max(0, last - end)]
    const bars = Math.min(Math.max(least, index - grip.heldAt - start), most)
    this.set([start + bars, end + bars])
  }

  release(): void {
    if (this.grip) this.emit()
    this.grip = null
  }

  hover(at: PointerPosition): string | null {
    const part = this.partAt(at)
    return part && (part === 'band' ? 'move' : 'col-resize')
  }
}
