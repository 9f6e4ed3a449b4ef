import { dottedLine, hairline, horizontalLine, lineStart, verticalLine } from '../paint/strokes'
import { textWidth } from '../paint/textWidth'
import { GetDevicePixelRatio } from '../pixel'
import { ChartStyleResource as style } from '../style/resource'
import type { CoordinateInfo, Pen, WindowFrame } from '../types'

/** Distance of axis texts from their window, in CSS pixels. */
const TEXT_GAP = 4
/** A narrower edge has no room for texts. */
const LEAST_EDGE = 10
/** What a line of axis text takes, in CSS pixels. */
const TEXT_HEIGHT = 14
/** Least distance of two labels on the time axis, in CSS pixels. */
const LABEL_GAP = 8

/** Everything within a window that lies below its paints. */
export function drawGridLines(pen: Pen, frame: WindowFrame): void {
  drawTitleGround(pen, frame)
  drawHorizontalLines(pen, frame, frame.HorizontalInfo)
  drawVerticalLines(pen, frame)
  drawBorder(pen, frame)
}

/** The texts beside and below a window. */
export function drawGridTexts(pen: Pen, frame: WindowFrame): void {
  drawHorizontalTexts(pen, frame, frame.HorizontalInfo)
  drawVerticalTexts(pen, frame)
}

/** The lines that an option or the latest price adds; they lie above the paints. */
export function drawCustomLines(pen: Pen, frame: WindowFrame): void {
  drawHorizontalLines(pen, frame, frame.CustomHorizontalInfo)
  drawHorizontalTexts(pen, frame, frame.CustomHorizontalInfo)
}

/** Wipes out the title and draws what lies below it. The border stays, also where it lies between two pixels. */
export function drawTitleGround(pen: Pen, frame: WindowFrame): void {
  const { ChartBorder: border } = frame
  if (border.TitleHeight <= 0) return
  const top = lineStart(border.GetTop()) + hairline()
  const left = border.Left > 0 ? lineStart(border.GetLeft()) + hairline() : 0
  // The buttons of a title stand beside the window, too.
  const right = border.GetChartWidth()
  const strip = [left, top, right - left, Math.round(border.GetTopTitle()) - top] as const
  pen.clearRect(...strip)
  pen.fillStyle = style.FrameTitleBGColor
  pen.fillRect(...strip)
  drawSelectedBar(pen, frame, border.GetTopTitle())
}

/** The selected window has a bar along its left edge, from its top on. */
function drawSelectedBar(pen: Pen, { ChartBorder: border, Selected }: WindowFrame, bottom: number) {
  if (!Selected) return
  const [left, top] = [Math.round(border.GetLeft()), Math.round(border.GetTop())]
  pen.fillStyle = style.FrameSelectBarColor
  pen.fillRect(left, top, Math.round(2 * GetDevicePixelRatio()), Math.round(bottom) - top)
}

function drawBorder(pen: Pen, frame: WindowFrame) {
  const { ChartBorder: border } = frame
  const [left, right, top, bottom] = [
    border.GetLeft(),
    border.GetRight(),
    border.GetTop(),
    border.GetBottom(),
  ]
  pen.fillStyle = style.FrameBorderPen
  horizontalLine(pen, left, right, top)
  horizontalLine(pen, left, right, bottom)
  if (border.Left > 0) verticalLine(pen, left, top, bottom)
  if (border.Right > 0) verticalLine(pen, right, border.GetTopTitle(), bottom)
  drawSelectedBar(pen, frame, bottom)
}

function drawHorizontalLines(pen: Pen, frame: WindowFrame, lines: readonly CoordinateInfo[]) {
  const left = frame.ChartBorder.GetLeft()
  const right = frame.ChartBorder.GetRight()
  for (const line of lines) {
    if (line.LineType === -1) continue
    const draw = line.LineType === 2 ? dottedLine : horizontalLine
    pen.fillStyle = line.LineColor
    draw(pen, left, right, frame.GetYFromData(line.Value))
  }
}

function drawHorizontalTexts(pen: Pen, frame: WindowFrame, lines: readonly CoordinateInfo[]) {
  const border = frame.ChartBorder
  const ratio = GetDevicePixelRatio()
  const [leftShown, rightShown] = frame.IsShowYText
  const hasLeft = leftShown && border.Left >= LEAST_EDGE * ratio
  const hasRight = rightShown && border.Right >= LEAST_EDGE * ratio
  pen.font = style.FrameSplitTextFont
  pen.textBaseline = 'middle'
  // Numbers that are too long for the edge are narrowed.
  for (const { Value, Message, TextColor } of lines) {
    const y = insideWindow(frame.GetYFromData(Value), frame)
    const [leftText, rightText] = Message
    pen.fillStyle = TextColor
    if (hasLeft && leftText) {
      pen.textAlign = 'right'
      pen.fillText(leftText, border.GetLeft() - TEXT_GAP * ratio, y, border.Left - TEXT_GAP * ratio)
    }
    if (hasRight && rightText) {
      pen.textAlign = 'left'
      pen.fillText(
        rightText,
        border.GetRight() + TEXT_GAP * ratio,
        y,
        border.Right - TEXT_GAP * ratio,
      )
    }
  }
}

/** Texts near the edges of a window stay inside it, clear of those of its neighbours. */
function insideWindow(y: number, { ChartBorder: border }: WindowFrame): number {
  const half = (TEXT_HEIGHT / 2) * GetDevicePixelRatio()
  return Math.min(Math.max(y, border.GetTopTitle() + half), border.GetBottom() - half)
}

const timeAxisY = ({ holdsTimes, ChartBorder: border }: WindowFrame) =>
  holdsTimes ? border.GetBottomEx() : border.GetBottom()

function drawVerticalLines(pen: Pen, frame: WindowFrame) {
  const border = frame.ChartBorder
  const right = border.GetRight()
  const xOf = frame.placer()
  for (const line of frame.VerticalInfo) {
    if (line.LineType === -1) continue
    const x = xOf(line.Value)
    if (x > right) break
    pen.fillStyle = line.LineColor
    verticalLine(pen, x, border.GetTopTitle(), timeAxisY(frame))
  }
}

function drawVerticalTexts(pen: Pen, frame: WindowFrame) {
  const { y, labels } = timesOf(pen, frame)
  pen.textAlign = 'left'
  pen.textBaseline = 'top'
  for (const { text, start, TextColor } of labels) {
    pen.fillStyle = TextColor
    pen.fillText(text, start, y)
  }
}

/** Takes away the times below a window that something would cover in part: half a date is a wrong one. */
export function clearTimes(pen: Pen, frame: WindowFrame, from: number, to: number): void {
  if (frame.holdsTimes) return
  const { y, labels } = timesOf(pen, frame)
  const height = TEXT_HEIGHT * GetDevicePixelRatio()
  for (const { start, end } of labels)
    if (start < to && end > from)
      pen.clearRect(Math.floor(start), y, Math.ceil(end) - Math.floor(start), height)
}

/** The texts of the time axis that have room, and their place. */
function timesOf(pen: Pen, frame: WindowFrame) {
  const border = frame.ChartBorder
  const width = frame.holdsTimes ? border.GetRight() : border.GetChartWidth()
  const lowest = border.GetChartHeight() - TEXT_HEIGHT * GetDevicePixelRatio()
  const y = Math.min(timeAxisY(frame) + style.Frame.XBottomOffset, lowest)
  if (frame.XSplitOperator?.ShowText === false) return { y, labels: [] }
  const gap = LABEL_GAP * GetDevicePixelRatio()
  const xOf = frame.placer()
  const all = frame.VerticalInfo.flatMap(({ Value, Message, TextColor, IsFixed }) => {
    const text = Message[0]
    if (!text) return []
    const half = textWidth(pen, style.FrameSplitTextFont, text) / 2
    const start = Math.min(Math.max(0, xOf(Value) - half), width - 2 * half)
    return { text, start, end: start + 2 * half, TextColor, IsFixed }
  })
  const fixed = all.find(({ IsFixed }) => IsFixed)
  let free = 0
  const labels = all.filter((label) => {
    // A label that would touch the one before it is left out.
    const isCrowded = label.start < free || (fixed && label.end + gap > fixed.start)
    if (isCrowded && label !== fixed) return false
    free = label.end + gap
    return true
  })
  return { y, labels }
}
