import { GetDevicePixelRatio } from '../pixel'
import type { Pen } from '../types'
import type { LineGeometry } from './line'
import { strokeLine } from './strokes'

/** A small ring at every value. */
export function drawDots(
  pen: Pen,
  values: ArrayLike<number>,
  { start, end, origin, slot, scale }: LineGeometry,
  color: string,
): void {
  const ratio = GetDevicePixelRatio()
  const radius = Math.max(ratio, Math.min(2.5 * ratio, slot / 3))
  strokeLine(pen, color, ratio, (dx, dy) => {
    for (let i = start; i < end; i++) {
      const value = values[i]!
      if (value !== value) continue
      const x = origin + i * slot + dx
      const y = scale.zero + value * scale.perUnit + dy
      pen.moveTo(x + radius, y)
      pen.arc(x, y, radius, 0, 2 * Math.PI)
    }
  })
}
