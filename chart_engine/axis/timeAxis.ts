import type { BaseFrame } from '../frame/windowFrame'
import type { TimeAxisOperator } from '../types'

/** What the time axes of all windows share. */
export abstract class TimeAxis<F extends BaseFrame = BaseFrame> implements TimeAxisOperator {
  constructor(protected readonly Frame: F) {}

  get ShowText(): boolean {
    return this.Frame.writesTimes
  }

  abstract Operator(): void
}
