/*
 * Merges each run of bars that round to one pixel column into a single rectangle, from the run's
 * highest high to its lowest low, in one pass.
 */
import type { BarColumns, Pen } from '../types'
import type { BarGeometry } from './barGeometry'
import type { DirectionColors } from './direction'

/** Several bars share a pixel column: one stroke spans them all, coloured by the way they went. */
export function drawCrowdedBars(
  pen: Pen,
  { Open, High, Low, Close }: BarColumns,
  { start, end, origin, slot, wickWidth, scale }: BarGeometry,
  [up, down]: DirectionColors,
): void {
  const { zero, perUnit } = scale
  let i = start
  while (i < end) {
    const x = Math.round(origin + i * slot)
    const open = Open[i]!
    let high = High[i]!
    let low = Low[i]!
    let close = Close[i]!
    // This loop moves the shared i, so the outer one resumes at the next column. With origin 0 and
    // slot 0.4, bars 0 and 1 round to 0, bars 2 and 3 to 1.
    for (i++; i < end && Math.round(origin + i * slot) === x; i++) {
      if (High[i]! > high) high = High[i]!
      if (Low[i]! < low) low = Low[i]!
      close = Close[i]!
    }
    const a = Math.round(zero + high * perUnit)
    const b = Math.round(zero + low * perUnit)
    // Compares the run's first open with its last close; equal prices count as up.
    pen.fillStyle = close >= open ? up : down
    pen.fillRect(x, Math.min(a, b), wickWidth, Math.max(wickWidth, Math.abs(a - b)))
  }
}
