import type { Pen } from '../types'

/** Draws bars colour by colour: the pen changes it once for each of them, and `drawColumn` gathers what it draws. */
export function drawByColor(
  pen: Pen,
  { start, end }: { start: number; end: number },
  colors: readonly string[],
  colorOf: (i: number) => number,
  drawBar: (i: number, color: number) => void,
): void {
  pen.lineWidth = 1
  colors.forEach((name, color) => {
    pen.fillStyle = pen.strokeStyle = name
    pen.beginPath()
    for (let i = start; i < end; i++) if (colorOf(i) === color) drawBar(i, color)
    pen.stroke()
  })
}

/**
 * A part of a bar, from its top left corner. Those of a single pixel become lines of one path, which take the engine
 * half as long as rectangles. A path of rectangles would take it twice as long.
 */
export function drawColumn(pen: Pen, x: number, top: number, width: number, height: number): void {
  if (width !== 1) return pen.fillRect(x, top, width, height)
  pen.moveTo(x + 0.5, top)
  pen.lineTo(x + 0.5, top + height)
}
