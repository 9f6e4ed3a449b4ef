import { gridLine } from '../axis/axisSplitOperator'
import { TimeAxis } from '../axis/timeAxis'
import { FormatDateString, FormatTimeString } from '../format/times'
import { firstOnOrAfter } from '../kline/exrightsByBar'
import { GetDevicePixelRatio } from '../pixel'

/** Least distance of two times, in CSS pixels. */
const DISTANCE = 50

/** Writes below the points what changes from one to another. */
abstract class PointAxis extends TimeAxis {
  Operator(): void {
    this.Frame.VerticalInfo = this.labels().map(({ slot, text }) => gridLine(slot, [text]))
  }

  protected abstract labels(): { slot: number; text: string }[]

  protected *visible() {
    const { offset, count } = this.Frame.viewport
    const points = this.Frame.Data?.Data ?? []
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
    const { offset, count } = this.Frame.viewport
    const points = this.Frame.Data?.Data ?? []
    const end = Math.min(points.length, offset + count)
    for (let i = offset; i < end; i = Math.max(i + 1, firstOnOrAfter(points, points[i]!.Date + 1)))
      labels.push({ slot: i - offset, text: FormatDateString(points[i]!.Date, 'MM-DD') })
    return labels
  }
}
