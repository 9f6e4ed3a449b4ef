/*
 * Turns a marker's glyph or a text into a figure at a spot, with a box for the pointer. A marker
 * is a filled shape, not a letter: its glyph only selects a table row, whose half outline is
 * turned and mirrored. A text is split into lines, the widest of which sets the width of the box.
 * Marker sizes arrive in canvas pixels, while text sizes are multiplied by the ratio here.
 */
import { textWidth } from '../paint/textWidth'
import { FONT_FAMILY } from '../style/defaults'
import type { DrawingFont, Pen } from '../types'
import type { Figure } from './figures'
import { boundsOf, type Spot } from './geometry'

export const MARKER_FONT = { Family: 'vyr-iconfont', Size: 16 }
export const TEXT_FONT = { Family: FONT_FAMILY, Size: 14, Style: 'normal', Weight: 'normal' }

/** Half of an outline, as [aside, back] from its tip, in units of the marker's size. */
type Outline = readonly [aside: number, back: number][]
const arrow: Outline = [
  [0.45, 0.5],
  [0.17, 0.5],
  [0.17, 1.1],
]
const tag: Outline = [
  [0.35, 0.4],
  [0.35, 0.9],
]

/**
 * Y grows downwards on a canvas, so up is −1.
 */
const [UP, DOWN, LEFT, RIGHT] = [
  { X: 0, Y: -1 },
  { X: 0, Y: 1 },
  { X: -1, Y: 0 },
  { X: 1, Y: 0 },
]
const [RED, GREEN] = ['#db563e', '#318757']

export const TRADE_GLYPHS = ['\ue79e', '\ue79f'] as const

/** The glyphs are what is stored. */
export const markers = [
  { name: 'icon-arrow_up', glyph: '\ue672', color: RED, outline: arrow, towards: UP },
  { name: 'icon-arrow_down', glyph: '\ue673', color: GREEN, outline: arrow, towards: DOWN },
  { name: 'icon-arrow_left', glyph: '\ue674', color: GREEN, outline: arrow, towards: LEFT },
  { name: 'icon-arrow_right', glyph: '\ue675', color: GREEN, outline: arrow, towards: RIGHT },
  { name: 'icon-sala_point_up', glyph: TRADE_GLYPHS[0], color: GREEN, outline: tag, towards: UP },
  {
    name: 'icon-sala_point_down',
    glyph: TRADE_GLYPHS[1],
    color: GREEN,
    outline: tag,
    towards: DOWN,
  },
]

export const markerOf = (glyph: unknown) => markers.find((marker) => marker.glyph === glyph)

/** A marker that points at a spot; its size is in canvas pixels. */
export function markerFigure(glyph: string, tip: Spot, size: number): Figure {
  // The glyph must be in the table: taking fields from undefined would throw.
  const { outline, towards } = markerOf(glyph)!
  // For UP with its tip at (100, 100) and size 16, [0.45, 0.5] gives (92.8, 108) for sign 1 and
  // (107.2, 108) for −1.
  const side = (sign: number) =>
    outline.map(([aside, back]) => ({
      X: tip.X + (sign * aside * towards.Y - back * towards.X) * size,
      Y: tip.Y + (sign * aside * towards.X - back * towards.Y) * size,
    }))
  // The second side runs backwards, so that the outline goes round without crossing itself.
  const solid = [tip, ...side(1), ...side(-1).toReversed()]
  return { solid, body: boundsOf(solid) }
}

const LINE_HEIGHT = 1.25

/** The lines of a text, below and right of a spot. */
export function textFigure(
  text: string,
  { X, Y }: Spot,
  option: DrawingFont | undefined,
  { pen, ratio }: { pen: Pen; ratio: number },
): Figure {
  const { Family, Size, Style, Weight } = { ...TEXT_FONT, ...option }
  const font = `${Style} ${Weight} ${Size * ratio}px ${Family}`
  const height = Size * ratio * LINE_HEIGHT
  const lines = text.split('\n')
  const width = Math.max(...lines.map((line) => textWidth(pen, font, line)))
  // A label stands on its spot, so the first is one line height down: at size 14 and ratio 1, two
  // lines stand at Y + 17.5 and Y + 35.
  return {
    labels: lines.map((line, i) => ({ X, Y: Y + (i + 1) * height, text: line, font })),
    body: { left: X, right: X + width, top: Y, bottom: Y + lines.length * height },
  }
}
