import { GetDevicePixelRatio } from '../pixel'
import type { Pen } from '../types'

/** Width of the thinnest line, in canvas pixels: one CSS pixel, but a whole number of canvas pixels. */
export const hairline = (): number => Math.max(1, Math.floor(GetDevicePixelRatio()))

/** The first canvas pixel of a thinnest line at a coordinate. */
export const lineStart = (at: number, width = hairline()): number => Math.round(at - width / 2)

/** A crisp horizontal line. Filling is cheaper than stroking, and needs no half pixels. */
export function horizontalLine(pen: Pen, left: number, right: number, y: number): void {
  const width = hairline()
  pen.fillRect(left, lineStart(y, width), right - left, width)
}

export function verticalLine(pen: Pen, x: number, top: number, bottom: number): void {
  const width = hairline()
  pen.fillRect(lineStart(x, width), top, width, bottom - top)
}

/** A crisp horizontal line of dots. */
export function dottedLine(pen: Pen, left: number, right: number, y: number): void {
  const width = hairline()
  const dash = 3 * width
  const row = lineStart(y, width)
  for (let x = left; x < right; x += 2 * dash) {
    pen.fillRect(x, row, Math.min(dash, right - x), width)
  }
}

/** Adds a small ring to the path, which leaves its neighbours' slots free. */
export function addRing(pen: Pen, x: number, y: number, slot: number): void {
  const ratio = GetDevicePixelRatio()
  const radius = Math.max(ratio, Math.min(2.5 * ratio, slot / 3))
  pen.moveTo(x + radius, y)
  pen.arc(x, y, radius, 0, 2 * Math.PI)
}

/** The corners of a triangle around the middle of a line. */
const AROUND = [
  [0, 1],
  [-0.87, -0.5],
  [0.87, -0.5],
] as const

/**
 * Strokes what `trace` puts into the path, moved by so many pixels. Without a graphics card, a line of one pixel takes
 * the engine a quarter as long as any wider one: up to two pixels wide, three thin ones stand for it.
 */
export function strokeLine(
  pen: Pen,
  color: string,
  width: number,
  trace: (dx: number, dy: number) => void,
): void {
  pen.strokeStyle = color
  pen.lineJoin = 'round'
  pen.beginPath()
  // The pen writes translucent colours in another way. They would be darker where the three lie over one another.
  const isOpaque = String(pen.strokeStyle).startsWith('#')
  if (isOpaque && width > 1 && width <= 2) {
    // The width and the distance were tried out: so the three are as dark as the line, at any slope.
    const thin = Math.min(1, width / 2 + 0.075)
    const distance = 0.55 * (width - thin)
    pen.lineWidth = thin
    for (const [x, y] of AROUND) trace(x * distance, y * distance)
  } else {
    pen.lineWidth = width
    trace(0, 0)
  }
  pen.stroke()
}
