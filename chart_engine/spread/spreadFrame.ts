/*
 * Turns slots into x and x back into slots. hasSlots chooses between the inherited minute layout
 * and equal slots inside margins; both directions take their measures from the same slots(), so
 * that the cursor meets the drawn points.
 */
import { MinuteFrame } from '../intraday/minuteFrame'
import { ChartStyleResource as style } from '../style/resource'

/** A window of a spread: minutes run from edge to edge, days stand in slots as bars do. */
export class SpreadAnalysisFrame extends MinuteFrame {
  readonly holdsTimes = true
  hasSlots = false

  override get writesTimes(): boolean {
    return this.Identify === 0
  }

  private slots() {
    const border = this.ChartBorder
    // At least 1, so an empty view does not divide by zero.
    const width = (border.GetWidth() - style.FrameMargin) / Math.max(1, this.viewport.count)
    return { width, first: border.GetLeft() + style.FrameLeftMargin + width / 2 }
  }

  override placer(): (slot: number) => number {
    if (!this.hasSlots) return super.placer()
    const { first, width } = this.slots()
    return (slot) => first + slot * width
  }

  override GetXData(x: number): number {
    if (!this.hasSlots) return super.GetXData(x)
    const { first, width } = this.slots()
    return Math.max(0, Math.min((x - first) / width, this.viewport.count - 1))
  }
}
