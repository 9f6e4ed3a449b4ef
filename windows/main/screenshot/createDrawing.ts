import type { Box } from './geometry'
import { paintMark, type Mark } from './marks'

/** A part of the window's picture on a canvas, with the marks on it. What it shows is what it hands over. */
export function createDrawing(canvas: HTMLCanvasElement, capture: ImageBitmap, scale: number) {
  const pen = canvas.getContext('2d')!
  /** The picture with the finished marks, so that a moving pointer redraws one mark alone. */
  const finished = new OffscreenCanvas(1, 1)
  const marks: Mark[] = []
  let corner = { x: 0, y: 0 }

  const keep = () => finished.getContext('2d')!.drawImage(canvas, 0, 0)

  function repaint() {
    pen.drawImage(capture, -corner.x, -corner.y)
    for (const mark of marks) paintMark(pen, mark, scale)
    keep()
  }

  /** A mark that is being drawn; without one, what is finished. */
  function preview(mark?: Mark) {
    pen.drawImage(finished, 0, 0)
    if (mark) paintMark(pen, mark, scale)
  }

  return {
    preview,
    /** Begins anew with another part. */
    crop({ left, top, width, height }: Box) {
      const pixels = (length: number) => Math.round(length * scale)
      corner = { x: pixels(left), y: pixels(top) }
      finished.width = canvas.width = Math.max(pixels(width), 1)
      finished.height = canvas.height = Math.max(pixels(height), 1)
      marks.length = 0
      repaint()
    },
    add(mark: Mark) {
      marks.push(mark)
      preview(mark)
      keep()
    },
    /** Answers whether marks are left. */
    undo() {
      marks.pop()
      repaint()
      return marks.length > 0
    },
    toDataURL: () => canvas.toDataURL('image/png'),
  }
}

export type Drawing = ReturnType<typeof createDrawing>
