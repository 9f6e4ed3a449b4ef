import { GetDevicePixelRatio } from '../pixel'
import type { Pen } from '../types'

/** Free space behind each text, in CSS pixels. */
const GAP = 8

/** Writes texts one after the other, as long as they fit. */
export class TitleText {
  constructor(
    private readonly pen: Pen,
    public Left: number,
    private readonly middle: number,
    private readonly right: number,
    font: string,
  ) {
    pen.font = font
    pen.textAlign = 'left'
    pen.textBaseline = 'middle'
  }

  /** False when the text no longer fits; nothing more should follow then. */
  DrawText(text: string, color: string): boolean {
    if (!text) return true
    const width = this.pen.measureText(text).width
    if (this.Left + width > this.right) return false
    this.pen.fillStyle = color
    this.pen.fillText(text, this.Left, this.middle)
    this.Left += width + GAP * GetDevicePixelRatio()
    return true
  }
}
