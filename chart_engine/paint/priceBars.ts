import type { BarColumns, Pen } from '../types'
import type { BarGeometry } from './barGeometry'
import { barsByColor, directionOf, type DirectionColors } from './direction'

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
  const arm = (bodyWidth - wickWidth) >> 1

  barsByColor(geometry, colors, (i) => directionOf(columns, i)).forEach((bars, direction) => {
    pen.fillStyle = colors[direction]!
    for (const i of bars) {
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
