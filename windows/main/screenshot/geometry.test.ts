/*
 * Pins the arithmetic of the screenshot tool with plain numbers, mostly at the limits where a
 * result changes its form; no canvas or page is needed.
 */
import { expect, it } from 'vitest'
import {
  arrowPolygon,
  brushWidth,
  moved,
  resized,
  textBox,
  toolbarPosition,
  wrapLines,
} from './geometry'

const page = { width: 1000, height: 600 }
const box = (left: number, top: number, width: number, height: number) => ({
  left,
  top,
  width,
  height,
})
const at = (x: number, y: number) => ({ x, y })

// The toolbar needs 35 pixels: 600 - 100 - 465 leaves just that, while 34 below sends it up. Its
// right edge meets the box's: 400 + 300 - 290 = 410.
it.each([
  ['below, with just enough room', box(400, 100, 300, 465), [410, 570]],
  ['above', box(400, 35, 300, 531), [410, 0]],
  ['inside', box(400, 34, 300, 560), [410, 39]],
  ['at the left edge of the page', box(0, 100, 120, 50), [0, 155]],
])('stands the toolbar %s', (_, selection, corner) => {
  const { left, top } = toolbarPosition(selection, 290, page)
  expect([left, top]).toEqual(corner)
})

// At length 100 the head's side is held at 20, at length 20 it is 11; the half widths are 0.4 and
// 0.2 of it.
it.each([
  ['a long one', at(100, 0), '0,0 81.7,4 81.7,8 100,0 81.7,-8 81.7,-4'],
  ['a short one has a smaller head', at(0, 20), '0,0 -2.2,9.9 -4.4,9.9 0,20 4.4,9.9 2.2,9.9'],
  ['a slanted one', at(-60, 80), '0,0 -52.2,62.9 -55.4,60.5 -60,80 -42.6,70.1 -45.8,67.7'],
  ['none without a length', at(0, 0), ''],
])('outlines an arrow: %s', (_, tip, outline) => {
  const corners = arrowPolygon(at(0, 0), tip).map(({ x, y }) =>
    [x, y].map((value) => +value.toFixed(1)),
  )
  expect(corners.join(' ')).toBe(outline)
})

// For 'w' the pointer's height does not count. For 'n' the pointer passes the bottom edge at 200,
// and the box turns over.
it.each([
  ['se', at(300, 200), at(350, 260), box(100, 100, 250, 160)],
  ['w', at(100, 150), at(40, 10), box(40, 100, 260, 100)],
  ['n', at(200, 100), at(0, 250), box(100, 200, 200, 50)],
] as const)('sizes the box by its handle %s', (handle, press, pointer, result) => {
  expect(resized(box(100, 100, 200, 100), handle, press, pointer)).toEqual(result)
})

// Unclamped, the corner would be at 980, -5.
it('keeps a moved box on the page', () => {
  expect(moved(box(100, 100, 200, 100), at(110, 110), at(990, 5), page)).toEqual(
    box(800, 0, 200, 100),
  )
})

it('makes room for a text near an edge, and breaks its lines before the edge', () => {
  // The least room is 60 by 36, so the text begins at 200 - 60 and 100 - 36. Three characters
  // measure 30, which already reaches the width.
  expect(textBox(at(190, 90), { width: 200, height: 100 })).toEqual(box(140, 64, 60, 36))
  expect(wrapLines('abcde\n\nf', 30, (line) => line.length * 10)).toEqual([
    'ab',
    'cd',
    'e',
    '',
    'f',
  ])
})

it('holds the width of the brush between 1 and 20', () => {
  expect([25, 0, -3, 7.9, Number.NaN].map(brushWidth)).toEqual([20, 1, 1, 7, 1])
})
