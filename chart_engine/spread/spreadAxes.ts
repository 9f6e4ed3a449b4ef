import { toFixed } from '@/dictionaries/format/numbers'
import { evenValue } from '@/dictionaries/series/spread'
import { minutesAtEnd, minutesPassed, tradingDay } from '@/dictionaries/time/sessions'
import { AxisSplitOperator, gridLine } from '../axis/axisSplitOperator'
import type { BaseFrame } from '../frame/windowFrame'
import type { ShownDay } from '../intraday/daySubject'
import type { MinuteCoordinateStore, MinuteLabel } from '../intraday/minuteCoordinate'
import { MinuteTimeAxisSplitOperator } from '../intraday/minuteTimeAxis'
import { ChartStyleResource as style } from '../style/resource'
import type { PriceBar } from '../types'
import type { SpreadChart, SpreadDayPacket } from './spreadChart'

/** As many lines above a middle value as below it. */
abstract class CentredAxis extends AxisSplitOperator {
  protected abstract readonly middle: number
  protected abstract readonly decimals: number
  protected readonly unit: string = ''

  /** How far the range reaches from the middle, given how far the values do. */
  protected abstract reach(ofValues: number): number

  Operator(): void {
    const { Frame: frame, middle, decimals } = this
    const side = (Math.max(3, this.fittingLines(5)) - 1) / 2
    const ofValues = Math.max(frame.HorizontalMax - middle, middle - frame.HorizontalMin)
    const reach = Math.max(this.reach(ofValues), side * 10 ** -decimals)
    frame.HorizontalMax = middle + reach
    frame.HorizontalMin = middle - reach
    const step = (frame.HorizontalMax - middle) / side
    frame.HorizontalInfo = Array.from({ length: 2 * side + 1 }, (_, i) => {
      const value = middle + (i - side) * step
      const look =
        i === side
          ? { LineType: 2 as const, LineColor: style.FrameDotSplitPen }
          : { TextColor: i > side ? style.UpTextColor : style.DownTextColor }
      return gridLine(value, this.sides(toFixed(value, decimals) + this.unit), look)
    })
  }
}

/** A difference lies around 0, a ratio around 1. */
export class SpreadValueAxisSplitOperator extends CentredAxis {
  constructor(
    frame: BaseFrame,
    private readonly chart: SpreadChart,
  ) {
    super(frame)
  }

  protected get middle() {
    return evenValue(this.chart.CalculateParams)
  }
  protected get decimals() {
    return this.chart.Px_precision ?? 2
  }
  protected reach(ofValues: number) {
    const isNarrowRatio = this.middle === 1 && ofValues < 0.015
    return (ofValues || 0) + (isNarrowRatio ? 0.01 : 0)
  }
}

/** The legs' changes since the first point on screen. */
export class SpreadPercentAxisSplitOperator extends CentredAxis {
  protected readonly middle = 0
  protected readonly decimals = 2
  protected override readonly unit = '%'

  protected reach(ofValues: number) {
    return Number.isNaN(ofValues) ? 5 : ofValues
  }
}

/**
 * The slot of each minute of the legs' merged sessions, -1 for one that the newest day lacks, as where an exchange
 * rests. Minutes still to come follow its points.
 */
function slotsAmong(points: readonly PriceBar[], { trendTimeRange }: MinuteCoordinateStore) {
  const day = tradingDay(trendTimeRange)
  const passed = points.map(({ Time = 0 }, i) =>
    (i ? minutesAtEnd : minutesPassed)(day, Time % 10_000),
  )
  const last = passed.at(-1) ?? -1
  return (minute: number) => {
    if (minute > last) return points.length - 1 + minute - last
    // A morning without a night before it begins with the minute after its opening.
    return minute + 1 === passed[0] ? 0 : passed.indexOf(minute)
  }
}

/** The days come newest first, and are answered in their order. The newest has room for what is still to come. */
export function spreadDays(
  days: readonly SpreadDayPacket[],
  store: MinuteCoordinateStore,
): ShownDay[] {
  const slotOf = slotsAmong(days[0]?.dataArray ?? [], store)
  const whole = slotOf(store.GetCoordinateData().Count - 1) + 1
  return days
    .map(({ date, dataArray: { length } }, i) => ({ date, count: Math.max(length, i ? 0 : whole) }))
    .reverse()
}

/** The minutes of the legs' merged sessions. */
export class SpreadTimeAxisSplitOperator extends MinuteTimeAxisSplitOperator {
  protected override labels(): readonly MinuteLabel[] {
    const { coordinate, series } = this.Frame.subject
    const slotOf = slotsAmong(series?.Data ?? [], coordinate)
    return super.labels().map(([minute, , , text]) => [slotOf(minute), 0, '', text])
  }
}
