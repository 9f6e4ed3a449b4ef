import type { BarSeries } from './bars'
import type { OverlayIndicator } from './container'
import type { Viewport } from './viewport'

/** A line across a window, or a text at its edge. */
export interface CoordinateInfo {
  /** A value on the axis, or a slot for vertical lines. */
  Value: number
  /** Left and right text; for vertical lines the first is the label. */
  Message: [left?: string | null, right?: string | null]
  TextColor: string
  LineColor: string
  /** 1 solid, 2 dotted, -1 text only. */
  LineType: 1 | 2 | -1
  /** Where labels lie too close together, the others give way to this one. */
  IsFixed?: boolean
  /** Custom horizontal lines: 0 the latest price, 1 a fixed line. */
  Type?: 0 | 1
}

/** The rectangle of a window, in canvas pixels. */
export interface ChartBorder {
  /** Distances from the edges of the canvas. */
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
  /** The width of the whole canvas. */
  GetChartWidth(): number
  GetChartHeight(): number
  contains(x: number, y: number): boolean
  isInTitle(x: number, y: number): boolean
  isInBody(x: number, y: number): boolean
}

/** A linear scale: the canvas y of a value is `zero + value * perUnit`. */
export interface ValueScale {
  zero: number
  perUnit: number
}

/** One window of a chart: its rectangle, its value range, its axes. */
export interface WindowFrame {
  /** Position among the windows; 0 is the main one. */
  readonly Identify: number
  /** The window's times stand in the free space at its bottom, not below it. */
  readonly holdsTimes?: boolean
  readonly ChartBorder: ChartBorder
  readonly viewport: Viewport
  HorizontalMax: number
  HorizontalMin: number
  HorizontalInfo: CoordinateInfo[]
  CustomHorizontalInfo: CoordinateInfo[]
  VerticalInfo: CoordinateInfo[]
  YSplitOperator: AxisSplitOperator | null
  XSplitOperator: TimeAxisOperator | null
  /** A range that the window's indicator demands. */
  YSpecificMaxMin: { Max: number; Min: number; Count?: number } | null
  /** Values at which the window's indicator wants its lines. */
  YSplitScale: number[] | null
  readonly Data: BarSeries | null
  readonly Px_precision?: number | null
  /** Slots on screen: `viewport.count`. */
  XPointCount: number
  /** Index of the first visible point: `viewport.offset`. */
  DataOffset: number
  Selected: boolean
  /** 1 puts the highest value at the bottom. */
  CoordinateType: number
  /** Whether the axis texts of the left and of the right side are written. */
  IsShowYText: [left: boolean, right: boolean]
  /** What the window's toolbar offers. */
  ModifyIndex: boolean
  ChangeIndex: boolean
  CloseIndex: boolean
  /** The centre of a slot. */
  GetXFromIndex(slot: number): number
  /** Gives the x of a slot, also of one that is out of view. */
  placer(): (slot: number) => number
  /** The position under x in slots, with its fraction. */
  GetXData(x: number): number
  /** The slot in which a cursor position lies. */
  slotAt(cursorIndex: number): number
  GetYFromData(value: number): number
  GetYData(y: number): number
  valueScale(): ValueScale
}

export type AxisTexts = [left: string, right?: string | null]

/** Splits one axis: fills the lines of its window, and may round the window's value range. */
export interface AxisSplitOperator {
  SplitCount: number
  StringFormat: number
  IsShowLeftText: boolean
  IsShowRightText: boolean
  /** K-line windows: 1 writes changes in percent beside overlaid securities. */
  CoordinateType: number
  RightTextFormat: number
  Custom: CustomLine[]
  Operator(): void
  /**
   * A value as it is written beside the window, by the cross too. The right text is the left one unless there is
   * another; with null the lines have none there.
   */
  textsAt(value: number): AxisTexts
}

export interface TimeAxisOperator {
  /** Only the bottom window of a chart writes the texts. */
  readonly ShowText: boolean
  Operator(): void
}

/** Lines that an option adds to a window. */
export interface CustomLine {
  /** 0 the latest price, 1 fixed lines. */
  Type: 0 | 1
  Position?: 'left' | 'right'
  IsShowLine?: boolean
  Data?: {
    Value?: number
    /** Change from the previous close, as a fraction, instead of a value. */
    Increase?: number
    Text?: string
    TextColor?: string
    Color?: string
  }[]
}

export interface SubFrameItem {
  Frame: WindowFrame
  /** Weight among the windows' heights. */
  Height: number
  OverlayIndex: OverlayIndicator[]
}

/** All windows of a chart. */
export interface FrameSet {
  readonly ChartBorder: ChartBorder
  readonly SubFrame: SubFrameItem[]
  readonly Data: BarSeries | null
  XPointCount: number
  GetXFromIndex(slot: number): number
  GetXData(x: number): number
  GetYFromData(value: number): number
  /** The window under a point. */
  PtInFrame(x: number, y: number): WindowFrame | null
  /** Lays out the windows. */
  CalculateChartBorder(): void
  SetSizeChage(changed: boolean): void
}
