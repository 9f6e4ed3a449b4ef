/*
 * Strokes a ring for each number between start and end, one CSS pixel wide, all in one path.
 */
import { GetDevicePixelRatio } from '../pixel'
import type { Pen } from '../types'
import type { LineGeometry } from './line'
import { addRing, strokeLine } from './strokes'

/** A small ring at every value. */
export function drawDots(
  pen: Pen,
  values: ArrayLike<number>,
  { start, end, origin, slot, scale }: LineGeometry,
  color: string,
): void {
  // May run three times with different offsets for one stroke, so it only adds to the path.
  strokeLine(pen, color, GetDevicePixelRatio(), (dx, dy) => {
    for (let i = start; i < end; i++) {
      const value = values[i]!
      // Only NaN differs from itself: a missing value gets no ring.
      if (value !== value) continue
      addRing(pen, origin + i * slot + dx, scale.zero + value * scale.perUnit + dy, slot)
    }
  })
}
