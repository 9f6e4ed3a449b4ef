/*
 * Draws the lines through a chart's cursor and writes the labels on its axes. Each Draw reads slot
 * and point from the chart's cursor, finds the window at that height, and hands slot and value to
 * two format objects, whose Operator must run before their texts are read. Status is cleared at
 * the start of a drawing and set again only with the lines; the cursor reads it to decide whether
 * new bars may take the cross along.
 */
import type { REDarorContainer } from '../container/redarorContainer'
import { clearTimes } from '../frame/drawGrid'
import { GetDevicePixelRatio } from '../pixel'
import { horizontalLine, verticalLine } from '../paint/strokes'
import { textWidth } from '../paint/textWidth'
import { ChartStyleResource as style } from '../style/resource'
import type { Pen, Point, WindowFrame } from '../types'
import { OUTSIDE } from './cursor'
import { AxisCursorFormat, type CursorTimeFormat, type CursorValueFormat } from './formats'

/** CSS pixels. */
const LABEL_HEIGHT = 20
const LABEL_PADDING = 4
/** A narrower edge has no room for a label. */
const LEAST_EDGE = 10

/** 0 hides the label of a side. */
export interface TextModes {
  Left: number
  Right: number
  Bottom: number
}

/** The lines through the pointer, with a label on each axis. */
export class CrossCursor {
  /** 1 while the cross is on screen. */
  Status: 0 | 1 = 0
  /**
   * Governs the lines alone: with false, the labels are still written while DrawXYText is set and
   * the cursor has a height.
   */
  IsShowCorss = true
  /** The pointer is over the canvas: the labels are written. */
  DrawXYText = false
  ShowTextMode: TextModes = { Left: 1, Right: 1, Bottom: 1 }
  TextHeight = LABEL_HEIGHT

  constructor(
    private readonly chart: REDarorContainer,
    public StringFormatX: CursorTimeFormat,
    public StringFormatY: CursorValueFormat = new AxisCursorFormat(),
  ) {}

  /** The data window comes and goes with the cross. */
  show(isShown: boolean): void {
    this.IsShowCorss = isShown
    this.chart.KLineInfoBoard?.SetIsShowTooltip(this.chart, isShown)
  }
  ToggleIsShowCorss(): void {
    this.show(!this.IsShowCorss)
  }

  /** The keys move the cross, even one that is yet to be drawn. */
  get isInUse(): boolean {
    // A null height belongs to a held bar without a price. It still has its vertical line, so it
    // counts as in use.
    const { point } = this.chart.cursor
    return this.IsShowCorss && (point.Y === null || !!this.windowAt(point))
  }

  Draw(pen: Pen): void {
    const { cursor, CorssCursorTouchEnd, KLineInfoBoard } = this.chart
    this.Status = 0
    if (CorssCursorTouchEnd) return
    // Comes before the test for a window, so the board is told of the bar even when the pointer is
    // outside all windows.
    if (KLineInfoBoard) this.tellInfoBoard()

    const { slot, point } = cursor
    const y = point.Y
    const frame = this.windowAt(point)
    // A height outside the windows ends the drawing; a null one goes on, with the vertical line
    // and the time but no value.
    if (y !== null && !frame) return

    // Taken from the slot, not from the pointer's X, so the line stands on a bar and not between
    // two.
    const x = this.chart.Frame.GetXFromIndex(slot)
    if (this.IsShowCorss) this.drawCross(pen, x, y)
    // A pointer that rests where the chart came up has not chosen a point yet.
    if (!this.IsShowCorss && (!this.DrawXYText || y === null)) return
    this.drawTimeLabel(pen, x, slot)
    if (frame && y !== null) this.drawValueLabels(pen, frame, y)
  }

  /** Edges count: a day's first and last point stand on them, and so do its highest and lowest price. */
  private windowAt({ X, Y }: Point): WindowFrame | undefined {
    if (Y === null) return undefined
    const { SubFrame } = this.chart.Frame
    return SubFrame.find(({ Frame }) => Frame.ChartBorder.touches(X ?? OUTSIDE, Y))?.Frame
  }

  private drawCross(pen: Pen, x: number, y: number | null) {
    const border = this.chart.Frame.ChartBorder
    this.Status = 1
    pen.fillStyle = style.CorssCursorVPenColor
    verticalLine(pen, x, border.GetTop(), border.GetBottom())
    pen.fillStyle = style.CorssCursorHPenColor
    if (y !== null) horizontalLine(pen, border.GetLeft(), border.GetRight(), y)
  }

  private drawTimeLabel(pen: Pen, x: number, slot: number) {
    const border = this.chart.Frame.ChartBorder
    this.StringFormatX.Value = slot
    if (this.ShowTextMode.Bottom === 0 || !this.StringFormatX.Operator()) return
    const text = this.StringFormatX.Text
    const width = labelWidth(pen, text)
    // Centred on the line, then pushed inside. With a left border of 10, x = 30 and a width of 80,
    // the centred start of -10 becomes 10. The right limit is applied last and wins.
    const left = Math.min(Math.max(border.GetLeft(), x - width / 2), border.GetChartWidth() - width)
    const lowest = border.GetChartHeight() - this.TextHeight * GetDevicePixelRatio()
    for (const { Frame } of this.chart.Frame.SubFrame) clearTimes(pen, Frame, left, left + width)
    this.drawLabel(pen, text, left, Math.min(border.GetBottom(), lowest), width)
  }

  private drawValueLabels(pen: Pen, frame: WindowFrame, y: number) {
    const border = this.chart.Frame.ChartBorder
    const format = this.StringFormatY
    // Value and FrameID go in before Operator, which finds the window's axis by the one and writes
    // the other.
    format.Value = frame.GetYData(y)
    format.FrameID = frame.Identify
    if (!format.Operator(this.chart)) return

    const ratio = GetDevicePixelRatio()
    const height = this.TextHeight * ratio
    // The title above has buttons.
    const highest = Math.max(frame.ChartBorder.GetTopTitle(), y - height / 2)
    // With a title top at 100, y = 101 and a height of 20, the label starts at 100 instead of 91.
    // The canvas bottom is applied last and wins.
    const top = Math.min(highest, border.GetChartHeight() - height)
    const [showsLeft, showsRight] = frame.IsShowYText
    if (showsLeft && this.ShowTextMode.Left !== 0 && border.Left >= LEAST_EDGE * ratio) {
      const width = labelWidth(pen, format.Text)
      // The label ends at the border. One wider than the edge starts at 0 and covers part of the
      // plot.
      this.drawLabel(pen, format.Text, Math.max(0, border.GetLeft() - width), top, width)
    }
    if (showsRight && this.ShowTextMode.Right !== 0 && border.Right >= LEAST_EDGE * ratio) {
      const text = format.RText ?? format.Text
      const width = labelWidth(pen, text)
      const left = Math.min(border.GetRight(), border.GetChartWidth() - width)
      this.drawLabel(pen, text, left, top, width)
    }
  }

  private drawLabel(pen: Pen, text: string, left: number, top: number, width: number) {
    const ratio = GetDevicePixelRatio()
    const height = this.TextHeight * ratio
    pen.fillStyle = style.CorssCursorBGColor
    pen.fillRect(Math.round(left), Math.round(top), Math.round(width), height)
    pen.fillStyle = style.CorssCursorTextColor
    pen.textAlign = 'left'
    pen.textBaseline = 'middle'
    pen.fillText(text, left + LABEL_PADDING * ratio, top + height / 2)
  }

  private tellInfoBoard() {
    const bar = this.chart.cursorRecord
    // Without a record the spread adds nothing, and isEmpty tells the board so.
    const point = { ...bar, chartType: this.chart.ClassName, isEmpty: bar === undefined }
    this.chart.KLineInfoBoard!.CreateInfoBoard(point, this.chart)
  }
}

const labelWidth = (pen: Pen, text: string) =>
  textWidth(pen, style.CorssCursorTextFont, text) + 2 * LABEL_PADDING * GetDevicePixelRatio()
