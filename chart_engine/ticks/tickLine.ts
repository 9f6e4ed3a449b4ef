import type { MinuteFrame } from '../intraday/minuteFrame'
import { ChartMinutePriceLine } from '../intraday/minuteLine'
import type { BarSeries, ValueRange } from '../types'
import type { TickPoint } from './types'

/** One of several price lines of a security. A newer point costs the same, however many days lie before it. */
export class TickLine extends ChartMinutePriceLine {
  /** The line's values, with room for those to come. */
  private values = new Float64Array()
  /** The extremes of the first values: all but the newest one, which may still change. */
  private settled = { count: 0, Max: -Infinity, Min: Infinity }

  constructor(
    frame: MinuteFrame,
    /** The member of every point that has the line's value. */
    readonly LineName: string,
    private readonly colorNow: () => string,
  ) {
    super(frame)
    this.ReloadResource()
  }

  override ReloadResource(): void {
    // The base asks before there is an answer.
    this.Color = this.colorNow?.() ?? ''
  }

  /** Takes the line's values from the points; those before an index it has already. */
  read({ Data: points, viewport }: BarSeries, from: number): void {
    if (points.length > this.values.length) {
      const grown = new Float64Array(2 * points.length)
      grown.set(this.values)
      this.values = grown
    }
    if (from < this.settled.count) this.settled = { count: 0, Max: -Infinity, Min: Infinity }
    const { values, settled } = this
    for (let i = from; i < points.length; i++)
      values[i] = ((points[i] as TickPoint)[this.LineName] as number | undefined) ?? NaN
    for (; settled.count < points.length - 1; settled.count++)
      include(settled, values[settled.count]!)
    this.Data = {
      Data: values.subarray(0, points.length),
      get DataOffset() {
        return viewport.offset
      },
    }
  }

  override GetMaxMin(): ValueRange | null {
    const { offset, count } = this.ChartFrame.viewport
    const { Max, Min, count: newest } = this.settled
    if (offset > 0 || count <= newest || Max < Min) return super.GetMaxMin()
    return include({ Max, Min }, this.values[newest]!)
  }
}

function include(range: ValueRange, value: number): ValueRange {
  if (value > range.Max) range.Max = value
  if (value < range.Min) range.Min = value
  return range
}
