import type { Subject } from '../data/subject'
import type {
  AxisSplitOperator,
  CoordinateInfo,
  TimeAxisOperator,
  ValueScale,
  Viewport,
  WindowFrame,
} from '../types'
import { WindowBorder, type CanvasSize } from './border'

/** What a chart shares with its windows. */
export interface FrameHost<S extends Subject = Subject> {
  /** All windows, the main one first. */
  readonly Frame: { readonly SubFrame: readonly { Frame: WindowFrame }[] }
  readonly canvasSize: CanvasSize
  readonly viewport: Viewport
  readonly subject: S
}

/** What the windows of every chart kind have in common; the kinds differ in how x is mapped. */
export abstract class BaseFrame<S extends Subject = Subject> implements WindowFrame {
  readonly ChartBorder: WindowBorder
  HorizontalMax = 0
  HorizontalMin = 0
  HorizontalInfo: CoordinateInfo[] = []
  CustomHorizontalInfo: CoordinateInfo[] = []
  VerticalInfo: CoordinateInfo[] = []
  YSplitOperator: AxisSplitOperator | null = null
  XSplitOperator: TimeAxisOperator | null = null
  YSpecificMaxMin: WindowFrame['YSpecificMaxMin'] = null
  YSplitScale: number[] | null = null
  Selected = false
  CoordinateType = 0
  IsShowYText: [boolean, boolean] = [true, true]
  ModifyIndex = true
  ChangeIndex = true
  CloseIndex = true

  constructor(private readonly host: FrameHost<S>) {
    this.ChartBorder = new WindowBorder(host.canvasSize)
  }

  get Identify(): number {
    return this.host.Frame.SubFrame.findIndex(({ Frame }) => Frame === this)
  }
  /** Only the bottom window of a chart writes the times. */
  get writesTimes(): boolean {
    return !this.host.Frame.SubFrame[this.Identify + 1]
  }
  get subject() {
    return this.host.subject
  }
  get viewport() {
    return this.host.viewport
  }
  get Data() {
    return this.subject.series
  }
  get Px_precision() {
    return this.subject.Px_precision
  }

  abstract GetXFromIndex(slot: number): number
  abstract GetXData(x: number): number
  abstract slotAt(cursorIndex: number): number

  placer(): (slot: number) => number {
    return (slot) => this.GetXFromIndex(slot)
  }

  get XPointCount() {
    return this.viewport.count
  }
  set XPointCount(count: number) {
    this.viewport.count = count
  }
  get DataOffset() {
    return this.viewport.offset
  }
  set DataOffset(offset: number) {
    this.viewport.offset = offset
  }

  valueScale(): ValueScale {
    const top = this.ChartBorder.GetTopEx()
    const bottom = this.ChartBorder.GetBottomEx()
    const range = this.HorizontalMax - this.HorizontalMin
    if (!(range > 0)) return { zero: (top + bottom) / 2, perUnit: 0 }
    return this.CoordinateType === 1
      ? scaleThrough(this.HorizontalMin, top, (bottom - top) / range)
      : scaleThrough(this.HorizontalMin, bottom, (top - bottom) / range)
  }

  /** Values outside the range stand on its edge. */
  GetYFromData(value: number): number {
    const { zero, perUnit } = this.valueScale()
    const inRange = Math.min(Math.max(value, this.HorizontalMin), this.HorizontalMax)
    return zero + inRange * perUnit
  }

  GetYData(y: number): number {
    const { zero, perUnit } = this.valueScale()
    return perUnit === 0 ? this.HorizontalMin : (y - zero) / perUnit
  }

  /** Brings the axes up to date, those of the main window first: the others have its times. */
  split(): void {
    this.YSplitOperator?.Operator()
    const main = this.host.Frame.SubFrame[0]!.Frame
    if (main === this) this.XSplitOperator?.Operator()
    else this.VerticalInfo = main.VerticalInfo
  }
}

const scaleThrough = (value: number, y: number, perUnit: number): ValueScale => ({
  zero: y - value * perUnit,
  perUnit,
})
