import { gridLine } from '../axis/axisSplitOperator'
import { TimeAxis } from '../axis/timeAxis'
import { FormatDateString, FormatTimeString } from '../format/times'
import { firstOnOrAfter } from '../kline/exrightsByBar'
import { GetDevicePixelRatio } from '../pixel'
import type { PriceBar } from '../types'

/** Least distance of two times, in CSS pixels. */
const DISTANCE = 50

/** Writes below the points what changes from one to another. */
abstract class PointAxis extends TimeAxis {
  Operator(): void {
    const { offset, count } = this.Frame.viewport
    const points = this.Frame.Data?.Data ?? []
    const labels = this.labels(points, offset, Math.min(points.length, offset + count))
    this.Frame.VerticalInfo = labels.map(([index, text]) => gridLine(index - offset, [text]))
  }

  /** The labels of the points in sight. */
  protected abstract labels(points: readonly PriceBar[], from: number, to: number): Label[]
}

type Label = [index: number, text: string]

/** Times at a readable distance from one another, the first one always. */
export class ClockAxis extends PointAxis {
  protected labels(points: readonly PriceBar[], from: number, to: number) {
    const labels: Label[] = []
    const least = DISTANCE * GetDevicePixelRatio()
    let lastX = -Infinity
    for (let i = from; i < to; i++) {
      const x = this.Frame.GetXFromIndex(i - from)
      if (x - lastX <= least) continue
      const text = FormatTimeString(Math.trunc((points[i]!.Time ?? 0) / 100), 'HH:MM')
      if (text === labels.at(-1)?.[1]) continue
      labels.push([i, text])
      lastX = x
    }
    return labels
  }
}

/** A date where its first point stands. */
export class DateAxis extends PointAxis {
  protected labels(points: readonly PriceBar[], from: number, to: number) {
    const labels: Label[] = []
    for (let i = from; i < to; i = Math.max(i + 1, firstOnOrAfter(points, points[i]!.Date + 1)))
      labels.push([i, FormatDateString(points[i]!.Date, 'MM-DD')])
    return labels
  }
}
