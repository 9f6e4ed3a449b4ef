/*
 * Draws values as bars from the zero line, either one for each value or, where slots are narrow,
 * one for each pixel column. In a shared column the value furthest from zero stands for the
 * others. Zero and NaN draw nothing, and any other bar is at least one pixel high.
 */
import type { Pen } from '../types'
import type { BarGeometry } from './barGeometry'
import { drawByColor, drawColumn } from './byColor'

/** Bars from the zero line to the values. */
export function drawSticks(
  pen: Pen,
  values: ArrayLike<number>,
  geometry: BarGeometry,
  colors: readonly string[],
  colorOf: (i: number) => number,
  width = geometry.bodyWidth,
): void {
  const { origin, slot, scale } = geometry
  const { zero, perUnit } = scale
  const base = Math.round(zero)
  const left = -(width >> 1)
  drawByColor(pen, geometry, colors, colorOf, (i) => {
    const value = values[i]!
    // Not a number, or nothing to draw.
    if (!value) return
    const height = Math.max(1, Math.abs(base - Math.round(zero + value * perUnit)))
    // Rows grow downwards, so a positive bar starts above the base: with zero at 100 and perUnit
    // -2, a value of 3 covers 94 to 100.
    const top = value > 0 ? base - height : base
    drawColumn(pen, Math.round(origin + i * slot) + left, top, width, height)
  })
}

/** The largest values of the bars that share a pixel column, as strokes. */
export function drawCrowdedSticks(
  pen: Pen,
  values: ArrayLike<number>,
  { start, end, origin, slot, wickWidth, scale }: BarGeometry,
  colors: readonly string[],
  colorOf: (i: number) => number,
): void {
  const { zero, perUnit } = scale
  const base = Math.round(zero)
  let i = start
  while (i < end) {
    const x = Math.round(origin + i * slot)
    let largest = i
    for (i++; i < end && Math.round(origin + i * slot) === x; i++) {
      if (Math.abs(values[i]!) > Math.abs(values[largest]!)) largest = i
    }
    const value = values[largest]!
    // The inner loop has already moved i past this column, so skipping it can't stall the outer
    // loop.
    if (!value) continue
    const y = Math.round(zero + value * perUnit)
    // The bar with the largest value also decides the colour; an index outside the list takes the
    // first one.
    pen.fillStyle = colors[colorOf(largest)] ?? colors[0]!
    pen.fillRect(x, Math.min(base, y), wickWidth, Math.max(1, Math.abs(base - y)))
  }
}
