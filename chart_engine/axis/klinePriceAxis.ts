import { percentOf } from '@/dictionaries/market/values'
import { FormatValueString } from '../format/values'
import { GetDevicePixelRatio } from '../pixel'
import { AxisSplitOperator, gridLine } from './axisSplitOperator'
import { fixedLines } from './customLines'
import { linesWithin } from './evenSplit'
import { RoundStepTable, type SplitTable } from './priceSplitTable'

/** Wished distance of two lines, in CSS pixels. */
const DISTANCE = 42

/** What the lines of an axis stand for. */
interface Unit {
  of(price: number): number
  toPrice(value: number): number
  text(value: number): string
  /** The smallest step that the texts can tell apart. */
  least: number
}

const prices = (decimals: number): Unit => ({
  of: (price) => price,
  toPrice: (value) => value,
  text: (value) => value.toFixed(decimals),
  least: 10 ** -decimals,
})

const changesSince = (first: number, language: number): Unit => ({
  of: (price) => percentOf(price - first, first),
  toPrice: (value) => first + (Math.abs(first) * value) / 100,
  text: (value) => `${FormatValueString(value, 2, language)}%`,
  least: 0.01,
})

/**
 * The price axis of K-line charts: the range is that of the visible bars, and the lines stand at
 * round prices within it.
 */
export class KLinePriceAxisSplitOperator extends AxisSplitOperator {
  override FrameSplitData: SplitTable = RoundStepTable

  Operator(): void {
    const frame = this.Frame
    const decimals = frame.Px_precision ?? 2
    if (!(frame.HorizontalMax > frame.HorizontalMin)) {
      frame.HorizontalMax += 10 ** -decimals
      frame.HorizontalMin -= 10 ** -decimals
    }
    const unit = this.unit(decimals)
    const [min, max] = [unit.of(frame.HorizontalMin), unit.of(frame.HorizontalMax)]
    const count = Math.max(1, frame.ChartBorder.GetHeightEx() / (DISTANCE * GetDevicePixelRatio()))
    const wished = Math.max(unit.least, (max - min) / count)
    const linesFor = (distance: number) => {
      const interval = this.FrameSplitData.Find(distance)?.FixInterval ?? 0
      return { interval, values: interval ? linesWithin(min, max, interval) : [] }
    }
    const { interval, values } = linesFor(wished)
    // A single line tells no scale, so the next finer step takes its place.
    const isLone = interval > unit.least && values.length < 2
    const shown = isLone ? linesFor(interval / 2.5).values : values
    frame.HorizontalInfo = shown.map((value) =>
      gridLine(unit.toPrice(value), this.sides(unit.text(value))),
    )
    frame.CustomHorizontalInfo = fixedLines(this.Custom, decimals)
  }

  override textsAt(price: number): [string] {
    const unit = this.unit(this.priceDecimals)
    return [unit.text(unit.of(price))]
  }

  /** Beside overlaid securities prices don't compare, changes since the first visible bar do. */
  private unit(decimals: number): Unit {
    const first = this.Frame.Data?.columns.Close[this.Frame.viewport.offset]
    return this.CoordinateType === 1 && first
      ? changesSince(first, this.LanguageID)
      : prices(decimals)
  }
}
