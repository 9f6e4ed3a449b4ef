import type { FrameSet, SubFrameItem, WindowFrame } from '../types'
import { WindowBorder } from './border'
import type { BaseFrame, FrameHost } from './windowFrame'

export interface WindowItem<F extends BaseFrame> extends SubFrameItem {
  Frame: F
}

/** The windows of a chart, one below the other, the main one first. */
export class Windows<F extends BaseFrame = BaseFrame> implements FrameSet {
  readonly ChartBorder: WindowBorder
  readonly SubFrame: WindowItem<F>[] = []

  constructor(private readonly host: Omit<FrameHost, 'Frame'>) {
    this.ChartBorder = new WindowBorder(host.canvasSize)
  }

  get viewport() {
    return this.host.viewport
  }
  get Data() {
    return this.host.subject.series
  }

  /** Puts a window at a position, below the others unless one is named. Its axis has texts where that of the main one has. */
  add(Frame: F, Height: number, at = this.SubFrame.length): F {
    if (at > 0) Frame.IsShowYText = [...this.main.IsShowYText]
    this.SubFrame[at] = { Frame, Height, OverlayIndex: [] }
    return Frame
  }

  get main(): F {
    return this.SubFrame[0]!.Frame
  }
  get XPointCount() {
    return this.viewport.count
  }
  set XPointCount(count: number) {
    this.viewport.count = count
  }

  GetXFromIndex = (slot: number) => this.main.GetXFromIndex(slot)
  GetXData = (x: number) => this.main.GetXData(x)
  GetYFromData = (value: number) => this.main.GetYFromData(value)

  PtInFrame(x: number, y: number): WindowFrame | null {
    return this.SubFrame.find(({ Frame }) => Frame.ChartBorder.contains(x, y))?.Frame ?? null
  }

  /** Shares the height among the windows by their weights. */
  CalculateChartBorder(): void {
    const { Left, Right, Top } = this.ChartBorder
    const height = this.ChartBorder.GetHeight()
    const total = this.SubFrame.reduce((sum, { Height }) => sum + Height, 0)
    let weightAbove = 0
    for (const { Frame, Height } of this.SubFrame) {
      const top = Top + Math.round((height * weightAbove) / total)
      weightAbove += Height
      const bottom = Top + Math.round((height * weightAbove) / total)
      Object.assign(Frame.ChartBorder, {
        Left,
        Right,
        Top: top,
        Bottom: this.ChartBorder.GetChartHeight() - bottom,
      })
    }
  }

  SetSizeChage(changed: boolean): void {
    if (changed) this.CalculateChartBorder()
  }
}
