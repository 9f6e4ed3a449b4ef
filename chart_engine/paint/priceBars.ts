import type { BarColumns, Pen } from '../types'
import type { BarGeometry } from './barGeometry'
import { directionOf, type DirectionColors } from './direction'

/** Bars from low to high, the open marked on the left and the close on the right. */
export function drawPriceBars(
  pen: Pen,
  columns: BarColumns,
  geometry: BarGeometry,
  colors: DirectionColors,
): void {
  const { Open, High, Low, Close } = columns
  const { start, end, origin, slot, bodyWidth, wickWidth, scale } = geometry
  const { zero, perUnit } = scale
  const arm = (bodyWidth - wickWidth) >> 1

  colors.forEach((color, direction) => {
    pen.fillStyle = color
    for (let i = start; i < end; i++) {
      if (directionOf(columns, i) !== direction) continue
      const x = Math.round(origin + i * slot) - (wickWidth >> 1)
      const high = Math.round(zero + High[i]! * perUnit)
      const low = Math.round(zero + Low[i]! * perUnit)
      const top = Math.min(high, low)
      pen.fillRect(x, top, wickWidth, Math.max(wickWidth, Math.abs(low - high)))
      if (arm < 1) continue
      const open = Math.round(zero + Open[i]! * perUnit)
      const close = Math.round(zero + Close[i]! * perUnit)
      pen.fillRect(x - arm, open, arm, wickWidth)
      pen.fillRect(x + wickWidth, close, arm, wickWidth)
    }
  })
}
