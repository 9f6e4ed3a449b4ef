import { offScreenCanvas } from '../offScreen'
import type { Pen } from '../types'

/**
 * What does not follow the pointer, drawn off screen. A move of the pointer copies it onto the
 * visible canvas instead of drawing it again.
 */
export class StaticLayer {
  private readonly canvas = offScreenCanvas()
  readonly pen: Pen = this.canvas.getContext('2d')!
  /** Something was drawn since the last change of size. */
  isDrawn = false

  /** Starts a new picture of the given size. */
  clear(width: number, height: number): void {
    if (this.canvas.width !== width || this.canvas.height !== height) {
      this.canvas.width = width
      this.canvas.height = height
    } else this.pen.clearRect(0, 0, width, height)
    this.isDrawn = true
  }

  /** Replaces everything on the visible canvas. */
  copyTo(pen: Pen): void {
    pen.globalCompositeOperation = 'copy'
    pen.drawImage(this.canvas, 0, 0)
    pen.globalCompositeOperation = 'source-over'
  }

  /** Frees the picture's memory at once. */
  dispose(): void {
    this.canvas.width = 0
    this.canvas.height = 0
    this.isDrawn = false
  }
}
