import type { BarAnchor, ChartContainer, PriceBar } from '../types'
import { compareTime } from './order'

type Moment = BarAnchor['DateTime']

/** Translates between the indexes of a chart's points and their dates. */
export class Anchors {
  constructor(private readonly chart: Pick<ChartContainer, 'Frame' | 'IsKLineContainer'>) {}

  get bars(): readonly PriceBar[] {
    return this.chart.Frame.Data?.Data ?? []
  }

  /** The anchor of an index, which may lie beyond the bars. There must be some. */
  at(index: number): BarAnchor {
    const { bars } = this
    const { Date, Time } = bars[Math.min(Math.max(0, index), bars.length - 1)]!
    const DateTime = Time === undefined ? { Date } : { Date, Time }
    const Shift = index - (this.find(DateTime) ?? index)
    return Shift ? { DateTime, Shift } : { DateTime }
  }

  /** The index of an anchor; nothing while its bar is not loaded. */
  indexOf({ DateTime, Shift = 0 }: BarAnchor): number | undefined {
    const index = this.find(DateTime)
    return index === undefined ? undefined : index + Shift
  }

  private find(moment: Moment): number | undefined {
    if (this.chart.IsKLineContainer()) return barHolding(this.bars, moment)
    // The minutes of a night come before those of its day, whatever the clock says.
    const index = this.bars.findIndex((point) => compareTime(point, moment) === 0)
    return index < 0 ? undefined : index
  }
}

/** A bar is dated by its end, and the date of a running week moves on with every day. */
function barHolding(bars: readonly PriceBar[], { Date, Time }: Moment): number | undefined {
  const [first, last] = [bars[0], bars.at(-1)]
  if (!first || !last) return undefined
  const moment = first.Time || last.Time ? { Date, Time } : { Date }
  if (compareTime(moment, first) < 0 || compareTime(moment, last) > 0) return undefined
  let [low, high] = [0, bars.length - 1]
  while (low < high) {
    const middle = (low + high) >> 1
    if (compareTime(bars[middle]!, moment) < 0) low = middle + 1
    else high = middle
  }
  return low
}
