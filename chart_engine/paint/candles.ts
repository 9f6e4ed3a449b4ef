/*
 * Draws a range of bars as candles, one direction's colour after another. For each bar, prices
 * become whole pixels through the value scale, then wick and body are drawn around the slot's
 * centre. Parts one pixel wide join the path that drawByColor strokes after each colour; wider
 * ones are filled at once.
 */
import type { BarColumns, Pen } from '../types'
import type { BarGeometry } from './barGeometry'
import { drawByColor, drawColumn } from './byColor'
import { directionOf, type DirectionColors } from './direction'

/** Narrower rising bodies are filled: there is nothing to see inside them. */
const LEAST_HOLLOW = 5

export function drawCandles(
  pen: Pen,
  columns: BarColumns,
  geometry: BarGeometry,
  colors: DirectionColors,
): void {
  const { Open, High, Low, Close } = columns
  const { origin, slot, bodyWidth, wickWidth, scale } = geometry
  const { zero, perUnit } = scale
  // Offsets from the centre: a body of 7 with a wick of 1 gives -3 and 0.
  const bodyLeft = -(bodyWidth >> 1)
  const wickLeft = bodyLeft + ((bodyWidth - wickWidth) >> 1)
  const canBeHollow = bodyWidth >= LEAST_HOLLOW * wickWidth

  const directionAt = (i: number) => directionOf(columns, i)
  drawByColor(pen, geometry, colors, directionAt, (i, direction) => {
    const x = Math.round(origin + i * slot)
    const open = Math.round(zero + Open[i]! * perUnit)
    const close = Math.round(zero + Close[i]! * perUnit)
    const high = Math.round(zero + High[i]! * perUnit)
    const low = Math.round(zero + Low[i]! * perUnit)
    const top = open < close ? open : close
    // Equal open and close still leave a visible dash.
    const height = Math.max(wickWidth, Math.abs(open - close))
    const upper = high < low ? high : low
    const lower = high < low ? low : high

    // The outline's two edges need room between them. The wick comes in two pieces, or it would
    // show inside the hollow body.
    if (direction === 0 && canBeHollow && height > 2 * wickWidth) {
      if (upper < top) drawColumn(pen, x + wickLeft, upper, wickWidth, top - upper)
      const bottom = top + height
      if (lower > bottom) drawColumn(pen, x + wickLeft, bottom, wickWidth, lower - bottom)
      return drawOutline(pen, x + bodyLeft, top, bodyWidth, height, wickWidth)
    }
    const isTaller = lower - upper > height
    if (isTaller) drawColumn(pen, x + wickLeft, upper, wickWidth, lower - upper)
    // A body no wider than its wick is already covered by it, unless no wick was drawn.
    if (!isTaller || bodyWidth > wickWidth) drawColumn(pen, x + bodyLeft, top, bodyWidth, height)
  })
}

function drawOutline(
  pen: Pen,
  left: number,
  top: number,
  width: number,
  height: number,
  line: number,
) {
  pen.fillRect(left, top, width, line)
  pen.fillRect(left, top + height - line, width, line)
  pen.fillRect(left, top, line, height)
  pen.fillRect(left + width - line, top, line, height)
}
