import type { BarColumns, Pen } from '../types'
import type { BarGeometry } from './barGeometry'
import { barsByColor, directionOf, type DirectionColors } from './direction'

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
  const bodyLeft = -(bodyWidth >> 1)
  const wickLeft = bodyLeft + ((bodyWidth - wickWidth) >> 1)

  barsByColor(geometry, colors, (i) => directionOf(columns, i)).forEach((bars, direction) => {
    pen.fillStyle = colors[direction]!
    const isHollow = direction === 0 && bodyWidth >= LEAST_HOLLOW * wickWidth
    pen.beginPath()
    for (const i of bars) {
      const x = Math.round(origin + i * slot)
      const open = Math.round(zero + Open[i]! * perUnit)
      const close = Math.round(zero + Close[i]! * perUnit)
      const high = Math.round(zero + High[i]! * perUnit)
      const low = Math.round(zero + Low[i]! * perUnit)
      const top = open < close ? open : close
      const height = Math.max(wickWidth, Math.abs(open - close))
      const upper = high < low ? high : low
      const lower = high < low ? low : high

      if (isHollow && height > 2 * wickWidth) {
        if (upper < top) pen.rect(x + wickLeft, upper, wickWidth, top - upper)
        const bottom = top + height
        if (lower > bottom) pen.rect(x + wickLeft, bottom, wickWidth, lower - bottom)
        drawOutline(pen, x + bodyLeft, top, bodyWidth, height, wickWidth)
        continue
      }
      const isTaller = lower - upper > height
      if (isTaller) pen.rect(x + wickLeft, upper, wickWidth, lower - upper)
      if (!isTaller || bodyWidth > wickWidth) pen.rect(x + bodyLeft, top, bodyWidth, height)
    }
    pen.fill()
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
  pen.rect(left, top, width, line)
  pen.rect(left, top + height - line, width, line)
  pen.rect(left, top, line, height)
  pen.rect(left + width - line, top, line, height)
}
