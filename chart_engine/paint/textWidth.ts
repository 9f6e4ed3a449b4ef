import type { Pen } from '../types'

const MOST_TEXTS = 2000

/** Widths by font and text. The texts of the axes come again with every draw. */
const known = new Map<string, number>()

/** Sets the pen's font and answers the width of a text in canvas pixels. */
export function textWidth(pen: Pen, font: string, text: string): number {
  pen.font = font
  const key = `${font}|${text}`
  const width = known.get(key)
  if (width !== undefined) return width
  if (known.size >= MOST_TEXTS) known.clear()
  const measured = pen.measureText(text).width
  known.set(key, measured)
  return measured
}
