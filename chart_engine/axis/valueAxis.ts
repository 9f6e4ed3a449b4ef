import { FormatValueWithin } from '../format/values'
import type { AxisTexts } from '../types'
import { AxisSplitOperator, gridLine } from './axisSplitOperator'
import { fixedLines } from './customLines'
import { evenLines } from './evenSplit'

const MOST_LINES = 3

/** Small values get more decimals, so that they don't all read 0.00. */
function decimalsFor(size: number, wanted: number): number {
  if (size > 1) return wanted
  for (let n = wanted < 0 ? 2 : wanted; n < 5; n++) if (size >= 10 ** -n) return n
  return 5
}

/** The axis of indicator windows: a few lines at even values. */
export class ValueAxisSplitOperator extends AxisSplitOperator {
  override SplitCount = MOST_LINES
  FloatPrecision = 2

  Operator(): void {
    const frame = this.Frame
    frame.HorizontalInfo = frame.CustomHorizontalInfo = []
    if (isNaN(frame.HorizontalMax)) return
    if (frame.HorizontalMax === frame.HorizontalMin) this.openRange()
    const { HorizontalMax: max, HorizontalMin: min, YSplitScale } = frame
    const most = this.fittingLines(Math.min(MOST_LINES, this.SplitCount))
    const values = YSplitScale ?? evenLines(min, max, most, this.FrameSplitData)
    frame.HorizontalInfo = values.map((value) => gridLine(value, this.sides(this.text(value))))
    frame.CustomHorizontalInfo = fixedLines(this.Custom, 2)
  }

  /** All values are the same: there has to be some height to draw in. */
  private openRange() {
    const { HorizontalMax: value, Px_precision } = this.Frame
    const half = value === 0 ? 10 ** -(Px_precision ?? 2) : Math.abs(value) / 10
    this.Frame.HorizontalMax = value + half
    this.Frame.HorizontalMin = value - half
  }

  private text(value: number): string {
    const size = Math.abs(value)
    if (size < 1e-10) return '0'
    if (this.StringFormat === 1 && !this.Frame.YSplitScale)
      return this.shortened(value, size > 1000 ? 0 : this.FloatPrecision)
    if (size < 1e-4) return value.toExponential(2)
    return this.shortened(value, decimalsFor(size, this.FloatPrecision))
  }

  private get range(): number {
    return this.Frame.HorizontalMax - this.Frame.HorizontalMin
  }

  private shortened(value: number, decimals: number): string {
    return FormatValueWithin(this.range, value, decimals, this.LanguageID)
  }

  /** Writes a value as finely as the pointer can choose it. */
  override textsAt(value: number): AxisTexts {
    return [this.shortened(value, decimalsFor(this.range / 100, this.FloatPrecision))]
  }
}
