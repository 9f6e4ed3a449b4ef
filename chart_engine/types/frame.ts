import type { Viewport } from './viewport'

/** A line across a window, or a text at its edge. */
export interface CoordinateInfo {
  /** A value on the axis, or a slot for vertical lines. */
  Value: number
  /** Left and right text; for vertical lines the first is the label. */
  Message: [left?: string | null, right?: string | null]
  TextColor: string
  Font: string
  LineColor: string
  /** 1 solid, 2 dotted, -1 text only. */
  LineType: 1 | 2 | -1
  /** Custom horizontal lines: 0 the latest price, 1 a fixed line. */
  Type?: 0 | 1
}

/** The rectangle of a window, in canvas pixels. */
export interface ChartBorder {
  Left: number
  Right: number
  Top: number
  Bottom: number
  TitleHeight: number
  /** Free space between title and values, and between values and bottom. */
  TopSpace: number
  BottomSpace: number
  GetLeft(): number
  GetRight(): number
  GetTop(): number
  /** Below the title. */
  GetTopTitle(): number
  /** Below the title and the free space: where the highest value stands. */
  GetTopEx(): number
  GetBottom(): number
  /** Where the lowest value stands. */
  GetBottomEx(): number
  GetWidth(): number
  GetHeight(): number
  GetHeightEx(): number
  GetTitleHeight(): number
  /** Of the whole canvas. */
  GetChartWidth(): number
  GetChartHeight(): number
}

/** One window of a chart: its rectangle, its value range, its axes. */
export interface WindowFrame {
  /** Position among the windows; 0 is the main one. */
  Identify: number
  readonly Canvas: CanvasRenderingContext2D
  readonly ChartBorder: ChartBorder
  readonly viewport: Viewport
  HorizontalMax: number
  HorizontalMin: number
  HorizontalInfo: CoordinateInfo[]
  VerticalInfo: CoordinateInfo[]
  /** Slots on screen: `viewport.count`. */
  XPointCount: number
  /** Index of the first visible point: `viewport.offset`. */
  DataOffset: number
  /** The axes have to be split again before the next draw. */
  XYSplit: boolean
  SizeChange: boolean
  Selected: boolean
  ModifyIndex: boolean
  ChangeIndex: boolean
  CloseIndex: boolean
  GetXFromIndex(slot: number): number
  /** The slot under x, with its fraction. */
  GetXData(x: number): number
  GetYFromData(value: number): number
  GetYData(y: number): number
}

/** Splits one axis: fills `HorizontalInfo` or `VerticalInfo` of its window. */
export interface AxisSplitOperator {
  Operator(): void
}
