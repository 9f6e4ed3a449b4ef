/*
 * Tables of plain numbers check how many rows fit a body, how a step moves the current row and its
 * window, and that a window stays inside its list.
 */
import { expect, test } from 'vitest'
import { fitRows, holdFirst, moveCurrent, reveal, type Direction } from './rowWindow'

// 320 / 26 rounds to 12 rows, stretched to 320 / 12 = 26.67 px. 12 / 26 rounds to no row, and the
// wanted height is kept instead of dividing by 0.
test.each([
  [300, 12, 25],
  [320, 12, 26.67],
  [12, 0, 26],
])('a body %i px high shows %i rows of %f px', (height, count, rowHeight) => {
  const fitted = fitRows(height, 26)
  expect(fitted.count).toBe(count)
  expect(fitted.rowHeight).toBeCloseTo(rowHeight, 2)
})

const rows = (first: number) => ({ first, count: 10, total: 100 })

// The numbers are the window's first row, the current row and the step's size. Three down from 8
// is 11, so ten rows must begin at 2 to show it.
test.each<[string, number, number, Direction, number, object]>([
  ['an arrow scrolls at the edge', 0, 9, 'down', 1, { first: 1, current: 10 }],
  ['an arrow stays inside the window', 5, 7, 'up', 1, { first: 5, current: 6 }],
  ['a page goes to the edge first', 0, 5, 'down', 10, { first: 0, current: 9 }],
  ['a page scrolls from the edge', 0, 9, 'down', 10, { first: 10, current: 19 }],
  ['a page up scrolls from the top', 30, 30, 'up', 10, { first: 20, current: 20 }],
  ['a step over the edge takes the window along', 0, 8, 'down', 3, { first: 2, current: 11 }],
  ['a row out of sight is brought back', 50, 3, 'down', 1, { first: 4, current: 4 }],
  ['the end of the list holds', 90, 98, 'down', 3, { first: 90, current: 99 }],
])('%s', (_, first, current, direction, size, expected) => {
  expect(moveCurrent(rows(first), current, direction, size)).toEqual(expected)
})

test('a window never runs past the list', () => {
  expect(holdFirst({ first: 95, count: 10, total: 100 })).toBe(90)
  // 3 - 10 is below 0, so a list shorter than its window is held at row 0.
  expect(holdFirst({ first: 5, count: 10, total: 3 })).toBe(0)
  expect(reveal({ first: 0, count: 5, total: 3 }, 2)).toBe(0)
})
