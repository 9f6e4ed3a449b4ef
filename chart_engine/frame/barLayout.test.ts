/*
 * Checks both directions of the bar layout: how many bars of a zoom level fit a width, and which
 * slot and width a given number of bars receives. The second test feeds the result of the first
 * into the other for each level.
 */
import { expect, test } from 'vitest'
import { KLineZoomTable, zoomTableAt } from '../constants/zoom'
import { barLayout, barsThatFit } from './barLayout'

test.each([
  [1, 14, 1136, 568],
  [1, 0, 1136, 4],
  [1, 19, 1136, 18176],
  [2, 14, 2276, 569],
  [1, 0, 100, 1],
])('at ratio %d and level %d, %d pixels hold %d bars', (ratio, level, width, count) => {
  expect(barsThatFit(width, zoomTableAt(ratio)[level]!)).toBe(count)
})

test('bars have the width of their level and fill the window', () => {
  for (const [level, [width, gap]] of KLineZoomTable.entries()) {
    const count = barsThatFit(1136, [width, gap])
    const layout = barLayout(1136, count, KLineZoomTable)
    expect(layout.width, `level ${level}`).toBe(width)
    expect(layout.slot).toBeGreaterThanOrEqual(width + gap)
    expect(layout.slot * count).toBeLessThanOrEqual(1136.001)
    // At most one bar more would have fitted, or what is left over is too little to be seen.
    expect(1136 - layout.slot * count).toBeLessThan(Math.max(1, width + gap))
  }
})

// 20 bars get 50 pixels each. For 100,000 the slot of 0.01 is narrower than any level, so the bar
// fills it without a gap.
test('a number of bars that belongs to no level is spread evenly', () => {
  expect(barLayout(1000, 20, KLineZoomTable)).toEqual({ slot: 50, width: 24 })
  expect(barLayout(1000, 100_000, KLineZoomTable)).toEqual({ slot: 0.01, width: 0.01 })
})
