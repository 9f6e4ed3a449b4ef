import type { BaseFrame } from '../frame/windowFrame'
import type { CoordinateInfo, TimeAxisOperator } from '../types'
import { gridLine } from './axisSplitOperator'

/** What the time axes of all windows share. */
export abstract class TimeAxis<F extends BaseFrame = BaseFrame> implements TimeAxisOperator {
  constructor(protected readonly Frame: F) {}

  get ShowText(): boolean {
    return this.Frame.writesTimes
  }

  abstract Operator(): void

  /** A line with its text, where the window writes texts. */
  protected line(slot: number, text: string, other?: Partial<CoordinateInfo>): CoordinateInfo {
    return gridLine(slot, [this.ShowText ? text : null], other)
  }
}
