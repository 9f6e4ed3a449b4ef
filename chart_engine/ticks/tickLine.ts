import type { MinuteFrame } from '../intraday/minuteFrame'
import { ChartMinutePriceLine } from '../intraday/minuteLine'

/** One of several price lines of a security. */
export class TickLine extends ChartMinutePriceLine {
  constructor(
    frame: MinuteFrame,
    /** Its member in every point. */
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
}
