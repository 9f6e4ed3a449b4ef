/*
 * Paints drawings onto a canvas whose lengths are device pixels, so CSS lengths are multiplied by
 * the sheet's ratio first. `paintFigure` goes from the bottom up: area, solid, lines, guides, then
 * labels, skipping what lies outside the given part. It sets neither clip nor text alignment, so
 * its labels sit right only under the state that `inSheet` sets up around its callback.
 */
import { textWidth } from '../paint/textWidth'
import { ChartStyleResource as style } from '../style/resource'
import type { Pen } from '../types'
import type { ChartDrawing } from './chartDrawing'
import type { Figure } from './figures'
import { boundsOf, overlap, type Box, type Path } from './geometry'
import type { Sheet } from './sheet'

/** The dashes by line type, in widths of the line. */
const DASHES: Readonly<Partial<Record<number, number[]>>> = { 2: [5, 3], 3: [6, 2, 1, 2] }
/** Bars are to be read through an area. */
const AREA_ALPHA = 0.4
/** CSS pixels. */
const HANDLE = 6
/**
 * Widens the part to the left only. A label is painted 2 CSS pixels right of its X, so its end can
 * reach into the part although X plus the text width does not.
 */
const MARGIN = 4

/** Paints into a window alone. */
export function inSheet(pen: Pen, { left, top, right, bottom }: Box, paint: () => void): void {
  pen.save()
  pen.beginPath()
  pen.rect(left, top, right - left, bottom - top)
  pen.clip()
  pen.textAlign = 'left'
  pen.textBaseline = 'bottom'
  pen.lineJoin = 'round'
  paint()
  pen.restore()
}

/** Paints what of a figure reaches into `part` of its window. */
export function paintFigure(
  pen: Pen,
  drawing: ChartDrawing,
  { lines = [], guides = [], extension, area, solid, labels = [] }: Figure,
  { ratio }: Sheet,
  part: Box,
): void {
  const near = { ...part, left: part.left - MARGIN * ratio }
  const isSeen = (path: Path | undefined): path is Path => !!path && overlap(boundsOf(path), near)
  // Width 1 at ratio 1 gives 1 pixel, width 3 at ratio 2 gives 4. The lower bound matters for
  // guides: a LineWidth of 1 arrives as -1 and would give 0.
  const pixels = (width: number) => Math.max(1, Math.round(((width + 1) / 2) * ratio))

  if (isSeen(area)) {
    pen.globalAlpha = AREA_ALPHA
    fill(pen, area, drawing.AreaColor)
    // The alpha is pen state; left at 0.4 it would fade the solid, the lines and the labels that
    // follow.
    pen.globalAlpha = 1
  }
  if (isSeen(solid)) fill(pen, solid, drawing.LineColor)
  stroke(pen, [...lines, extension].filter(isSeen), drawing, pixels(drawing.LineWidth))
  stroke(pen, guides.filter(isSeen), drawing, pixels(drawing.LineWidth - 2))

  for (const { X, Y, text, font = style.TitleFont } of labels) {
    if (X > near.right || X + textWidth(pen, font, text) < near.left) continue
    pen.fillStyle = drawing.LineColor
    pen.fillText(text, Math.round(X + 2 * ratio), Math.round(Y - ratio))
  }
}

export function paintHandles(pen: Pen, drawing: ChartDrawing, sheet: Sheet): void {
  const size = Math.round(HANDLE * sheet.ratio)
  pen.fillStyle = style.DrawPicture.PointColor?.[0] ?? drawing.LineColor
  for (const { X, Y } of drawing.spotsOn(sheet))
    pen.fillRect(Math.round(X - size / 2), Math.round(Y - size / 2), size, size)
}

function fill(pen: Pen, path: Path, color: string) {
  pen.fillStyle = color
  pen.beginPath()
  for (const { X, Y } of path) pen.lineTo(X, Y)
  pen.fill()
}

/**
 * `crisp` moves the edge of a line, not its middle, to a whole pixel: 10.3 becomes 10.5 at width
 * 1, and 10 at width 2.
 */
function stroke(pen: Pen, paths: Path[], { LineColor, LineType }: ChartDrawing, width: number) {
  if (!paths.length) return
  // Level and upright lines are crisp when they fill whole pixels; curves must not be bent for it.
  const crisp = (at: number) => Math.round(at - width / 2) + width / 2
  pen.strokeStyle = LineColor
  pen.lineWidth = width
  // The pen keeps its dashes between calls, so a type without an entry must set an empty list to
  // be solid. Type 2 at width 3 gives dashes of 15 and gaps of 9.
  pen.setLineDash(DASHES[LineType]?.map((length) => length * width) ?? [])
  pen.beginPath()
  for (const path of paths) {
    // Decided by the number of points alone: a path of six or more keeps its exact places.
    const isStraight = path.length <= 5
    path.forEach(({ X, Y }, i) =>
      pen[i ? 'lineTo' : 'moveTo'](isStraight ? crisp(X) : X, isStraight ? crisp(Y) : Y),
    )
  }
  pen.stroke()
}
