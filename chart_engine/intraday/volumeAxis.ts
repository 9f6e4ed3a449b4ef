import { ValueAxisSplitOperator } from '../axis/valueAxis'
import { FormatValueString } from '../format/values'
import type { WindowFrame } from '../types'

/** The axis of the volume; beside it stands that of the open interest, where there is one. */
export class VolumeAxisSplitOperator extends ValueAxisSplitOperator {
  override FloatPrecision = 0
  RightFrame: WindowFrame | null = null

  override Operator(): void {
    super.Operator()
    if (!this.RightFrame || !this.IsShowRightText) return
    for (const line of this.Frame.HorizontalInfo) {
      const value = this.RightFrame.GetYData(this.Frame.GetYFromData(line.Value))
      line.Message = [line.Message[0], FormatValueString(value, 0, this.LanguageID)]
    }
  }
}
