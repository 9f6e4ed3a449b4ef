import type { Windows } from '../frame/frameSet'
import { IndicatorPaint } from '../paint/indicatorPaint'
import { ChartStyleResource as style } from '../style/resource'
import type { BarSeries, OverlayIndicator } from '../types'
import type { MinuteFrame } from './minuteFrame'
import { VolumeAxisSplitOperator } from './volumeAxis'

/** The least range, in contracts: the lines of a smaller one would name the same number. */
const LEAST_RANGE = 10

/** The open interest of futures and options: a line over their volume, in a range of its own. */
export class OpenInterest {
  constructor(private readonly windows: Windows<MinuteFrame>) {}

  private get window() {
    return this.windows.SubFrame[1]
  }

  bind(series: BarSeries) {
    if (!this.window) return
    // The line stands in the same window, with a range of values of its own.
    const frame: MinuteFrame = Object.create(this.window.Frame)
    const output = {
      Name: '持仓量',
      Type: 0,
      kind: 'line' as const,
      values: series.columns.Position,
    }
    const look = { color: style.Minute.PositionColor, lineWidth: 1 }
    const paint = new IndicatorPaint(frame, output, series, look)
    const overlay: OverlayIndicator = {
      Identify: 'open-interest',
      Frame: frame,
      ChartPaint: [paint],
      UpdateFrameMaxMin() {
        const range = paint.GetMaxMin()
        if (!range) return
        const more = Math.max(0, LEAST_RANGE - (range.Max - range.Min)) / 2
        frame.HorizontalMax = range.Max + more
        frame.HorizontalMin = range.Min - more
      },
    }
    this.window.OverlayIndex = [overlay]
    this.showOnAxis(frame)
  }

  clear() {
    if (!this.window) return
    this.window.OverlayIndex = []
    this.showOnAxis(null)
  }

  private showOnAxis(frame: MinuteFrame | null) {
    const axis = this.window?.Frame.YSplitOperator
    if (axis instanceof VolumeAxisSplitOperator) axis.RightFrame = frame
  }
}
