/*
 * Draws each bar as a stem with two arms. drawByColor is given the colour choice and the callback
 * that draws a single bar.
 */
import type { BarColumns, Pen } from '../types'
import type { BarGeometry } from './barGeometry'
import { drawByColor, drawColumn } from './byColor'
import { directionOf, type DirectionColors } from './direction'

/** Bars from low to high, the open marked on the left and the close on the right. */
export function drawPriceBars(
  pen: Pen,
  columns: BarColumns,
  geometry: BarGeometry,
  colors: DirectionColors,
): void {
  const { Open, High, Low, Close } = columns
  const { origin, slot, bodyWidth, wickWidth, scale } = geometry
  const { zero, perUnit } = scale
  // What remains on each side of the stem: widths of 9 and 1 give arms of 4. Below 1 the stem
  // stands alone.
  const arm = (bodyWidth - wickWidth) >> 1

  const directionAt = (i: number) => directionOf(columns, i)
  drawByColor(pen, geometry, colors, directionAt, (i) => {
    // The stem's left edge, half its width before the centre.
    const x = Math.round(origin + i * slot) - (wickWidth >> 1)
    const high = Math.round(zero + High[i]! * perUnit)
    const low = Math.round(zero + Low[i]! * perUnit)
    // A bar whose high equals its low still gets a visible stem.
    const height = Math.max(wickWidth, Math.abs(low - high))
    drawColumn(pen, x, Math.min(high, low), wickWidth, height)
    if (arm < 1) return
    const open = Math.round(zero + Open[i]! * perUnit)
    const close = Math.round(zero + Close[i]! * perUnit)
    pen.fillRect(x - arm, open, arm, wickWidth)
    pen.fillRect(x + wickWidth, close, arm, wickWidth)
  })
}
