import { ValueAxisSplitOperator } from '../axis/valueAxis'
import { FormatValueWithin } from '../format/values'
import type { AxisTexts, WindowFrame } from '../types'

/** The axis of the volume; beside it stands that of the open interest, where there is one. */
export class VolumeAxisSplitOperator extends ValueAxisSplitOperator {
  override FloatPrecision = 0
  RightFrame: WindowFrame | null = null

  override Operator(): void {
    super.Operator()
    if (!this.RightFrame || !this.IsShowRightText) return
    for (const line of this.Frame.HorizontalInfo)
      line.Message = [line.Message[0], this.rightTextOf(line.Value)]
  }

  override textsAt(volume: number): AxisTexts {
    return [super.textsAt(volume)[0], this.rightTextOf(volume)]
  }

  /** What stands on the right at the height of a volume; nothing where that is the volume too. */
  private rightTextOf(volume: number): string | null {
    const frame = this.RightFrame
    if (!frame) return null
    const value = frame.GetYData(this.Frame.GetYFromData(volume))
    return FormatValueWithin(frame.HorizontalMax - frame.HorizontalMin, value, 0, this.LanguageID)
  }
}
