import { FormatValueString } from '../format/values'
import { GetDevicePixelRatio } from '../pixel'
import type { BarSeries } from '../types'
import { AxisSplitOperator, gridLine } from './axisSplitOperator'
import { fixedLines } from './customLines'
import { linesWithin } from './evenSplit'
import { RoundStepTable, type SplitTable } from './priceSplitTable'

/** Wished distance of two lines, in CSS pixels. */
const DISTANCE = 42

/**
 * The price axis of K-line charts: the range is that of the visible bars, and the lines stand at
 * round prices within it.
 */
export class KLinePriceAxisSplitOperator extends AxisSplitOperator {
  override FrameSplitData: SplitTable = RoundStepTable
  Data: BarSeries | null = null
  Period = 0

  Operator(): void {
    const frame = this.Frame
    const decimals = frame.Px_precision ?? 2
    const least = 10 ** -decimals
    if (!(frame.HorizontalMax > frame.HorizontalMin)) {
      frame.HorizontalMax += least
      frame.HorizontalMin -= least
    }
    const { HorizontalMax: max, HorizontalMin: min } = frame
    const count = Math.max(1, frame.ChartBorder.GetHeightEx() / (DISTANCE * GetDevicePixelRatio()))
    const interval = this.FrameSplitData.Find(Math.max(least, (max - min) / count))?.FixInterval
    const values = interval ? linesWithin(min, max, interval) : []

    frame.HorizontalInfo = values.map((value) => {
      const text = this.CoordinateType === 1 ? this.change(value) : value.toFixed(decimals)
      return gridLine(value, this.sides(text))
    })
    frame.CustomHorizontalInfo = fixedLines(this.Custom, decimals)
  }

  /** Beside overlaid securities prices don't compare, changes since the first visible bar do. */
  private change(value: number): string {
    const first = this.Data?.columns.Close[this.Frame.viewport.offset]
    return first ? `${FormatValueString((value / first - 1) * 100, 2, this.LanguageID)}%` : '--'
  }
}
