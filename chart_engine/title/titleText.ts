import { GetDevicePixelRatio } from '../pixel'
import { textWidth } from '../paint/textWidth'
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
    private readonly font: string,
  ) {
    pen.textAlign = 'left'
    pen.textBaseline = 'middle'
  }

  /** False when the text no longer fits; nothing more should follow then. */
  DrawText(text: string, color: string): boolean {
    if (!text) return true
    const width = textWidth(this.pen, this.font, text)
    if (this.Left + width > this.right) return false
    this.pen.fillStyle = color
    this.pen.fillText(text, this.Left, this.middle)
    this.Left += width + GAP * GetDevicePixelRatio()
    return true
  }
}
