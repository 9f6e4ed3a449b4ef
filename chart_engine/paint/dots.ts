import { GetDevicePixelRatio } from '../pixel'
import type { Pen } from '../types'
import type { LineGeometry } from './line'

/** A small ring at every value. */
export function drawDots(
  pen: Pen,
  values: ArrayLike<number>,
  { start, end, origin, slot, scale }: LineGeometry,
  color: string,
): void {
  const ratio = GetDevicePixelRatio()
  const radius = Math.max(ratio, Math.min(2.5 * ratio, slot / 3))
  pen.strokeStyle = color
  pen.lineWidth = ratio
  pen.beginPath()
  for (let i = start; i < end; i++) {
    const value = values[i]!
    if (value !== value) continue
    const x = origin + i * slot
    const y = scale.zero + value * scale.perUnit
    pen.moveTo(x + radius, y)
    pen.arc(x, y, radius, 0, 2 * Math.PI)
  }
  pen.stroke()
}
