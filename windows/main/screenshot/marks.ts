/*
 * Paints the marks of a screenshot onto a canvas. `paintMark` sets the scale and colour, then
 * hands the mark to `write` or to the painter that `shapes` holds for its tool. They all work in
 * page pixels except the arrow, which leaves the scale and converts its points itself.
 */
import { arrowPolygon, between, wrapLines, type Box, type Point } from './geometry'

export type Shape = 'arrow' | 'drawLine' | 'rect' | 'ellipse'
export type DrawingTool = Shape | 'text'

/** Positions and widths are in page pixels, from the corner of the box. */
export type Mark = { colour: string } & (
  { tool: Shape; points: Point[]; lineWidth: number } | { tool: 'text'; text: string; box: Box }
)

export const TEXT_FONT = '16px/18px 宋体, serif'
const FIRST_BASELINE = 15
const LINE_HEIGHT = 18

type Pen = CanvasRenderingContext2D

function trace(pen: Pen, points: Point[]) {
  for (const { x, y } of points) pen.lineTo(x, y)
}

function outlineOf(points: Point[]) {
  return between(points[0]!, points.at(-1)!)
}

const shapes: Record<Shape, (pen: Pen, points: Point[], lineWidth: number, scale: number) => void> =
  {
    /** The head is measured in the picture's own pixels. */
    arrow(pen, points, _, scale) {
      const [start, tip] = [points[0]!, points.at(-1)!].map(({ x, y }) => ({
        x: x * scale,
        y: y * scale,
      }))
      // The points are already scaled, so the pen's own scale must go or it would count twice.
      // `paintMark` restores it afterwards.
      pen.resetTransform()
      trace(pen, arrowPolygon(start!, tip!))
      pen.fill()
    },
    drawLine(pen, points, lineWidth) {
      Object.assign(pen, { lineWidth, lineCap: 'round', lineJoin: 'round' })
      // The first `lineTo` of an empty path merely sets its start. Repeating that point gives a
      // press without a drag a line to stroke.
      trace(pen, [points[0]!, ...points])
      pen.stroke()
    },
    rect(pen, points) {
      const { left, top, width, height } = outlineOf(points)
      // A line through the middle of its pixels is sharp.
      pen.strokeRect(left + 0.5, top + 0.5, width - 1, height - 1)
    },
    ellipse(pen, points) {
      const { left, top, width, height } = outlineOf(points)
      pen.ellipse(left + width / 2, top + height / 2, width / 2, height / 2, 0, 0, 2 * Math.PI)
      pen.stroke()
    },
  }

function write(pen: Pen, text: string, { left, top, width }: Box) {
  // Set before the lines are broken, because `measureText` measures with the current font.
  pen.font = TEXT_FONT
  const lines = wrapLines(text, width, (line) => pen.measureText(line).width)
  for (const [row, line] of lines.entries())
    pen.fillText(line, left, top + FIRST_BASELINE + row * LINE_HEIGHT)
}

/** `scale`: the picture's pixels for one of the page. */
export function paintMark(pen: Pen, mark: Mark, scale: number) {
  pen.save()
  pen.scale(scale, scale)
  pen.fillStyle = pen.strokeStyle = mark.colour
  // `save` and `restore` leave the path alone, so without this the former mark's outline would be
  // painted again.
  pen.beginPath()
  if (mark.tool === 'text') write(pen, mark.text, mark.box)
  else shapes[mark.tool](pen, mark.points, mark.lineWidth, scale)
  pen.restore()
}
