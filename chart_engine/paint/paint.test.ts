/*
 * Checks painting helpers without a canvas. The pens are stubs that have just the members their
 * case needs; most write down the calls, so that the expectations are coordinates, colours or
 * texts in drawing order.
 */
import { expect, test, vi } from 'vitest'
import { drawExtremes } from './extremes'
import { openGaps } from './gaps'
import { traceLine } from './line'
import { strokeLine } from './strokes'
import { drawTower } from './tower'

/**
 * Takes the low first, then the high: the only two columns that openGaps reads.
 */
const columns = (bars: [low: number, high: number][]) => ({
  Low: Float64Array.from(bars, ([low]) => low),
  High: Float64Array.from(bars, ([, high]) => high),
})

// The search goes back from the newest bar. In the narrowed case the lowest low since bar 1 is 3,
// still above the high of 2 before it. In the closed case it is 2, and merely touching the old
// high closes the gap.
test.each([
  [
    'a gap up that is still open',
    [
      [1, 2],
      [4, 5],
      [4, 6],
    ],
    [{ index: 1, top: 4, bottom: 2 }],
  ],
  [
    'one that a later bar narrowed',
    [
      [1, 2],
      [4, 5],
      [3, 6],
    ],
    [{ index: 1, top: 3, bottom: 2 }],
  ],
  [
    'one that a later bar closed',
    [
      [1, 2],
      [4, 5],
      [2, 6],
    ],
    [],
  ],
  [
    'a gap down',
    [
      [7, 9],
      [4, 5],
      [3, 6],
    ],
    [{ index: 1, top: 7, bottom: 6 }],
  ],
] as [string, [number, number][], object[]][])('price gaps: %s', (_name, bars, gaps) => {
  expect(openGaps(columns(bars), 0, bars.length, 5)).toEqual(gaps)
})

test('only as many gaps as asked for, the newest first', () => {
  const rising = columns([
    [1, 2],
    [4, 5],
    [7, 8],
    [10, 11],
  ])
  // Bar 3 leaves a gap from 8 to 10 and bar 2 one from 5 to 7; then the limit ends the search
  // before bar 1.
  expect(openGaps(rising, 0, 4, 2).map(({ index }) => index)).toEqual([3, 2])
  expect(openGaps(rising, 0, 4, 0)).toEqual([])
})

/**
 * Bars lie 10 pixels apart and y is 100 minus the value, so a price of 10 is drawn at y = 90.
 */
const lineGeometry = { start: 0, end: 5, origin: 0, slot: 10, scale: { zero: 100, perUnit: -1 } }

// A ring starts with a move to its right edge, here 2.5 pixels from the centre. The 4 after the
// gap gets a plain move, because it has a neighbour on its right.
test.each([
  ['is broken where values are missing', [1, 2, NaN, 4, 5], 'M0,99 L10,98 M30,96 L40,95'],
  ['of a single day is a ring', [NaN, NaN, 3], 'M22.5,97 O20,97'],
])('a line %s', (_name, values, drawn) => {
  const calls: string[] = []
  const pen = {
    moveTo: (x: number, y: number) => calls.push(`M${x},${y}`),
    lineTo: (x: number, y: number) => calls.push(`L${x},${y}`),
    arc: (x: number, y: number) => calls.push(`O${x},${y}`),
  } as unknown as CanvasRenderingContext2D
  traceLine(pen, values, { ...lineGeometry, end: values.length })
  expect(calls.join(' ')).toBe(drawn)
})

test.each([
  ['#1166cc', 1, 1],
  ['#1166cc', 1.25, 3],
  ['#1166cc', 2, 3],
  ['#1166cc', 3, 1],
  ['rgba(17, 102, 204, 0.5)', 2, 1],
])('a line of %s, %d pixels wide, is drawn %i times', (color, width, times) => {
  // A plain object keeps strokeStyle as it was set, so the colour's spelling alone decides whether
  // the line counts as opaque.
  const pen = { beginPath() {}, stroke() {} } as unknown as CanvasRenderingContext2D
  const trace = vi.fn()
  strokeLine(pen, color, width, trace)
  expect(trace).toHaveBeenCalledTimes(times)
})

test('a tower keeps its colour until the price leaves the bar before', () => {
  const fills: string[] = []
  const pen = {
    fillStyle: '',
    fillRect(this: { fillStyle: string }, _x: number, top: number, _width: number, height: number) {
      // Turns canvas rows back into prices: a top of 86 and a height of 4 read as 10-14.
      fills.push(`${this.fillStyle} ${100 - top - height}-${100 - top}`)
    },
  } as unknown as CanvasRenderingContext2D
  const Close = Float64Array.from([10, 14, 12, 5])
  const geometry = { ...lineGeometry, end: 4, bodyWidth: 4, wickWidth: 1 }
  drawTower(pen, { Close } as never, geometry, ['up', 'down', ''])
  // Four closes give three blocks. The fall to 12 stays within 10-14 and keeps the colour; 5 lies
  // below 12-14 and changes it.
  expect(fills).toEqual(['up 10-14', 'up 12-14', 'down 5-12'])
})

test.each([
  ['towards the middle', () => Infinity, 20, ['← 10.0', 50, 90]],
  ['beside what stands at the foot of the window', mark(50, 90), 20, ['10.0 →', 50, 90]],
  ['above what stands on both sides', mark(10, 90), 20, ['← 10.0', 50, 86]],
  ['beside a wide body that ends there', () => Infinity, 10, ['← 10.0', 58, 90]],
])('the lowest price is written %s', (_name, room, close, written) => {
  const texts: unknown[][] = []
  const pen = {
    measureText: () => ({ width: 40 }),
    fillText: (...text: unknown[]) => texts.push(text),
  } as unknown as CanvasRenderingContext2D
  // Only bar 5 reaches down to 10. It stands at x = 50, just left of the middle at 55, so its text
  // prefers the right side.
  const Low = Float64Array.from({ length: 11 }, (_, i) => (i === 5 ? 10 : 20))
  const Close = Low.map(() => close)
  const geometry = { ...lineGeometry, end: 11, bodyWidth: 16, wickWidth: 1 }
  drawExtremes(
    pen,
    { High: Low, Low, Open: Close, Close } as never,
    geometry,
    1,
    { left: 0, right: 110 },
    room,
  )
  // The highest price is written first, so the lowest is the second text. Over a mark at 92 it
  // rises by half its height, 6, to 86.
  expect(texts[1]).toEqual(written)
})

/** Something that takes the place between two x, from y = 92 on. */
function mark(left: number, right: number) {
  // Touching edges don't collide: a text from 10 to 50 fits beside a mark from 50. Being a hoisted
  // declaration, mark can be called in the table above.
  return (from: number, to: number) => (left < to && right > from ? 92 : Infinity)
}
