import type { Pen } from '../types'
import type { BarGeometry } from './barGeometry'

export type LineGeometry = Pick<BarGeometry, 'start' | 'end' | 'origin' | 'slot' | 'scale'>

/**
 * Traces the values as one path, with a gap where a value is missing. Of the points that share a
 * pixel column the first is taken. Answers whether there is anything to stroke.
 */
export function traceLine(pen: Pen, values: ArrayLike<number>, geometry: LineGeometry): boolean {
  const { end, origin, slot, scale } = geometry
  const { zero, perUnit } = scale
  // The bar before the first one leads the line in from the edge.
  const start = Math.max(0, geometry.start - 1)
  const isCrowded = slot < 1
  let isOpen = false
  let hasLine = false
  let column = NaN
  pen.beginPath()
  for (let i = start; i < end; i++) {
    const value = values[i]!
    if (value !== value) {
      isOpen = false
      continue
    }
    const x = origin + i * slot
    if (isCrowded) {
      const pixel = Math.round(x)
      if (pixel === column) continue
      column = pixel
    }
    const y = zero + value * perUnit
    if (isOpen) pen.lineTo(x, y)
    else pen.moveTo(x, y)
    hasLine ||= isOpen
    isOpen = true
  }
  return hasLine
}

export function drawLine(
  pen: Pen,
  values: ArrayLike<number>,
  geometry: LineGeometry,
  color: string,
  width: number,
): void {
  if (!traceLine(pen, values, geometry)) return
  pen.strokeStyle = color
  pen.lineWidth = width
  pen.lineJoin = 'round'
  pen.stroke()
}
