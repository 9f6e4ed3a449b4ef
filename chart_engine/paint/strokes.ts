import { GetDevicePixelRatio } from '../pixel'
import type { Pen } from '../types'

/** Width of the thinnest line, in canvas pixels: one CSS pixel, but a whole number of canvas pixels. */
export const hairline = (): number => Math.max(1, Math.floor(GetDevicePixelRatio()))

/** A crisp horizontal line. Filling is cheaper than stroking, and needs no half pixels. */
export function horizontalLine(pen: Pen, left: number, right: number, y: number): void {
  const width = hairline()
  pen.fillRect(left, Math.round(y - width / 2), right - left, width)
}

export function verticalLine(pen: Pen, x: number, top: number, bottom: number): void {
  const width = hairline()
  pen.fillRect(Math.round(x - width / 2), top, width, bottom - top)
}

/** The same as a dotted line. */
export function dottedLine(pen: Pen, left: number, right: number, y: number): void {
  const width = hairline()
  const dash = 3 * width
  const row = Math.round(y - width / 2)
  for (let x = left; x < right; x += 2 * dash) {
    pen.fillRect(x, row, Math.min(dash, right - x), width)
  }
}
