import type { ChartBorder } from '../types'

/** Width and height of the canvas, in canvas pixels; one record for all windows of a chart. */
export interface CanvasSize {
  width: number
  height: number
}

/** The rectangle of a window, kept as distances from the edges of the canvas. */
export class WindowBorder implements ChartBorder {
  Left = 0
  Right = 0
  Top = 0
  Bottom = 0
  TitleHeight = 0
  TopSpace = 0
  BottomSpace = 0

  constructor(private readonly canvas: CanvasSize) {}

  GetLeft = () => this.Left
  GetRight = () => this.canvas.width - this.Right
  GetTop = () => this.Top
  GetTopTitle = () => this.Top + this.TitleHeight
  GetTopEx = () => this.Top + this.TitleHeight + this.TopSpace
  GetBottom = () => this.canvas.height - this.Bottom
  GetBottomEx = () => this.canvas.height - this.Bottom - this.BottomSpace
  GetWidth = () => this.canvas.width - this.Left - this.Right
  GetHeight = () => this.GetBottom() - this.Top
  GetHeightEx = () => this.GetBottomEx() - this.GetTopEx()
  GetTitleHeight = () => this.TitleHeight
  GetChartWidth = () => this.canvas.width
  GetChartHeight = () => this.canvas.height

  /** The hit tests are strict: a point on the edge is outside. */
  contains(x: number, y: number): boolean {
    return this.spans(x) && y > this.GetTop() && y < this.GetBottom()
  }

  /** Inside, or on the edge. */
  touches(x: number, y: number): boolean {
    const isAcross = x >= this.GetLeft() && x <= this.GetRight()
    return isAcross && y >= this.GetTop() && y <= this.GetBottom()
  }

  /** The nearest point that touches the window. */
  clamp(x: number, y: number): { X: number; Y: number } {
    return {
      X: Math.min(Math.max(x, this.GetLeft()), this.GetRight()),
      Y: Math.min(Math.max(y, this.GetTop()), this.GetBottom()),
    }
  }

  isInTitle(x: number, y: number): boolean {
    return this.spans(x) && y > this.GetTop() && y < this.GetTopTitle()
  }

  isInBody(x: number, y: number): boolean {
    return this.spans(x) && y > this.GetTopTitle() && y < this.GetBottom()
  }

  private spans(x: number) {
    return x > this.GetLeft() && x < this.GetRight()
  }
}
