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

/** The same as a dotted line. */
export function dottedLine(pen: Pen, left: number, right: number, y: number): void {
  const width = hairline()
  const dash = 3 * width
  const row = lineStart(y, width)
  for (let x = left; x < right; x += 2 * dash) {
    pen.fillRect(x, row, Math.min(dash, right - x), width)
  }
}
