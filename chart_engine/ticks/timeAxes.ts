import { gridLine } from '../axis/axisSplitOperator'
import { FormatDateString, FormatTimeString } from '../format/times'
import type { BaseFrame } from '../frame/windowFrame'
import { GetDevicePixelRatio } from '../pixel'
import type { BarSeries, TimeAxisOperator } from '../types'

/** Least distance of two times, in CSS pixels. */
const DISTANCE = 50

/** Writes below the points what changes from one to another. */
abstract class PointAxis implements TimeAxisOperator {
  Symbol = ''
  Period = 0
  ShowText = true
  Data: BarSeries | null = null

  constructor(protected readonly Frame: BaseFrame) {}

  Operator(): void {
    this.Frame.VerticalInfo = this.labels().map(({ slot, text }) =>
      gridLine(slot, [this.ShowText ? text : null]),
    )
  }

  protected abstract labels(): { slot: number; text: string }[]

  protected *visible() {
    const { offset, count } = this.Frame.viewport
    const points = this.Data?.Data ?? []
    for (let i = offset; i < Math.min(points.length, offset + count); i++)
      yield { slot: i - offset, point: points[i]! }
  }
}

/** Times at a readable distance from one another, the first one always. */
export class ClockAxis extends PointAxis {
  protected labels() {
    const labels: { slot: number; text: string }[] = []
    const least = DISTANCE * GetDevicePixelRatio()
    let lastX = -Infinity
    for (const { slot, point } of this.visible()) {
      const x = this.Frame.GetXFromIndex(slot)
      if (x - lastX <= least) continue
      const text = FormatTimeString(Math.trunc((point.Time ?? 0) / 100), 'HH:MM')
      if (text === labels.at(-1)?.text) continue
      labels.push({ slot, text })
      lastX = x
    }
    return labels
  }
}

/** A date where its first point stands. */
export class DateAxis extends PointAxis {
  protected labels() {
    const labels: { slot: number; text: string }[] = []
    let date: number | undefined
    for (const { slot, point } of this.visible()) {
      if (point.Date === date) continue
      date = point.Date
      labels.push({ slot, text: FormatDateString(date, 'MM-DD') })
    }
    return labels
  }
}
