import type { Pen } from '../types'
import type { BarGeometry } from './barGeometry'
import { addRing, strokeLine } from './strokes'

export type LineGeometry = Pick<BarGeometry, 'start' | 'end' | 'origin' | 'slot' | 'scale'>

const isMissing = (value: number | undefined) => value === undefined || value !== value

/**
 * Adds the values to the path, moved by so many pixels, with a gap where a value is missing, and a ring where both its
 * neighbours are. Of the points that share a pixel column the first is taken.
 */
export function traceLine(
  pen: Pen,
  values: ArrayLike<number>,
  geometry: LineGeometry,
  dx = 0,
  dy = 0,
): void {
  const { end, origin, slot, scale } = geometry
  const { zero, perUnit } = scale
  // The bar before the first one leads the line in from the edge.
  const start = Math.max(0, geometry.start - 1)
  const isCrowded = slot < 1
  let isOpen = false
  let column = NaN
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
    const y = zero + value * perUnit + dy
    if (isOpen) pen.lineTo(x + dx, y)
    else if (isMissing(values[i - 1]) && isMissing(values[i + 1])) addRing(pen, x + dx, y, slot)
    else pen.moveTo(x + dx, y)
    isOpen = true
  }
}

export function drawLine(
  pen: Pen,
  values: ArrayLike<number>,
  geometry: LineGeometry,
  color: string,
  width: number,
): void {
  strokeLine(pen, color, width, (dx, dy) => traceLine(pen, values, geometry, dx, dy))
}

/** A place on the canvas. */
export interface Place {
  x: number
  y: number
}

/** A line through places. With an area, what lies between it and a level is filled. */
export function drawPlaces(
  pen: Pen,
  places: readonly Place[],
  color: string,
  width: number,
  area?: { color: string; level: number },
): void {
  const trace = (dx: number, dy: number) =>
    places.forEach(({ x, y }, i) => pen[i ? 'lineTo' : 'moveTo'](x + dx, y + dy))
  strokeLine(pen, color, width, trace)
  if (!area) return
  pen.beginPath()
  trace(0, 0)
  pen.lineTo(places.at(-1)!.x, area.level)
  pen.lineTo(places[0]!.x, area.level)
  pen.fillStyle = area.color
  pen.fill()
}
