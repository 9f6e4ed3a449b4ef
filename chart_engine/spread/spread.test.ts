/*
 * Checks the parts of the spread chart that need no canvas: cutting a line at a level, the changes
 * of a leg, the cursor's labels, and the formula and time in the title. Inputs are plain objects
 * and the expected values are written out.
 */
import { describe, expect, test } from 'vitest'
import { SpreadCursorTimeFormat, SpreadCursorValueFormat } from './spreadFormats'
import { legChanges } from './spreadPaints'
import { cutAtLevel } from './spreadSegments'
import { GetDateStr, GetStockStr } from './spreadTitle'

/**
 * The numbers cutAtLevel gives the sides. Here y grows downwards, so a y below 10 in number lies
 * above the level and counts as up.
 */
const [equal, up, down] = [0, 1, 2]
/**
 * Points stand 10 apart, so x tells how far along the line a cut lies.
 */
const at = (...ys: number[]) => ys.map((y, i) => ({ x: i * 10, y }))

test.each([
  [
    'crosses half way',
    at(5, 15),
    [
      [up, 0, 5],
      [down, 5, 10],
    ],
  ],
  [
    'crosses nearer to the closer point',
    at(4, 12),
    [
      [up, 0, 7.5],
      [down, 7.5, 10],
    ],
  ],
  ['stays on one side', at(12, 13, 11), [[down, 0, 20]]],
  [
    'touches the level',
    at(5, 10, 5),
    [
      [up, 0, 10],
      [equal, 10, 10],
      [up, 10, 20],
    ],
  ],
  [
    'runs along the level',
    at(10, 10, 15),
    [
      [equal, 0, 10],
      [down, 10, 20],
    ],
  ],
] as const)('a line that %s is cut there', (_name, line, expected) => {
  // From 4 to 12 the level of 10 is reached after 6 of 8, so that cut lies at x = 7.5.
  const segments = cutAtLevel(line, 10)
  expect(segments.map(({ side, places }) => [side, places[0]!.x, places.at(-1)!.x])).toEqual(
    expected,
  )
})

test('a leg’s changes begin with the first visible point', () => {
  // Index 1 is the first visible point, so its 10 is the base: 5 gives -50 and 12 gives 20. The
  // point without a price keeps its place as NaN.
  const points = [{ Data1: 5 }, { Data1: 10 }, {}, { Data1: 12 }]
  expect(Array.from(legChanges(points, 'Data1', 1))).toEqual([-50, 0, NaN, 20])
})

describe('labels', () => {
  const value = (FrameID: number, Value: number, more = {}) => {
    const format = Object.assign(new SpreadCursorValueFormat(), { FrameID, Value, ...more })
    // Where Operator answers false there is no label, and that false is returned instead of the
    // texts.
    return format.Operator({ Px_precision: 3, LanguageID: 0 }) && [format.Text, format.RText]
  }

  test('of values', () => {
    expect(value(0, 1.23456)).toEqual(['1.235', null])
    expect(value(0, -0.0004)).toEqual(['0.000', null])
    expect(value(1, -2.5, { RValue: 7 })).toEqual(['-2.50%', '7.000'])
    expect(value(2, 5, { RValue: 'x' })).toEqual(['5.000', 'x'])
    expect(value(0, 0)).toBe(false)
  })

  test.each([
    [1, 0, '10:30'],
    [1, 9, '10:31'],
    [1, -1, '10:31'],
    [2, 0, '2024-03-15'],
  ])('of times: kind %d, position %d is %s', (ChartType, Value, text) => {
    const times = ChartType === 1 ? [202403151030, 202403151031] : [20240315]
    const SpreadData = times.map((Time) => ({ Time }))
    const viewport = { offset: 0, count: times.length, rightGap: 0 }
    const format = new SpreadCursorTimeFormat({ ChartType, SpreadData, viewport })
    // With two points, 9 is held to the last one, and -1 counts as 1 by its absolute value.
    format.Value = Value
    expect(format.Operator()).toBe(true)
    expect(format.Text).toBe(text)
  })
})

test.each([
  [{}, '[A]-[B]:'],
  [{ calculateType: 2, multiW: 2, multiC: 10 }, '[2*A+10]/[B]:'],
  [{ shortC: 3 }, '[A]-[B+3]:'],
])('the formula %j is written %s', (change, text) => {
  const usual = { calculateType: 1, multiW: 1, multiC: 0, shortW: 1, shortC: 0 }
  const chart = { StockName1: 'A', StockName2: 'B', DefaultCalculateParams: usual }
  expect(GetStockStr({ ...chart, CalculateParams: { ...usual, ...change } })).toBe(text)
})

test.each([
  ['20240315 930', '2024/03/15 09:30'],
  ['20240315 5', '2024/03/15 00:05'],
  ['20240315', '2024/03/15'],
  [undefined, ''],
])('the time %s is written %s', (dateTime, text) => {
  expect(GetDateStr(dateTime)).toBe(text)
})
