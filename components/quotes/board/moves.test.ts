/*
 * Checks paging and single steps through 95 rows in a window of 20, where the last page starts at
 * row 75. Tables of cases give the start, the direction and the expected result, with and without
 * looping.
 */
import { expect, it } from 'vitest'
import { step, turnPage } from './moves'

/** 95 rows, 20 of them in sight. */
const from = (first: number) => ({ first, count: 20, total: 95 })

it.each<[boolean, 'up' | 'down', number[]]>([
  [true, 'down', [0, 20, 40, 60, 75, 0]],
  [true, 'up', [0, 75, 55]],
  [false, 'down', [60, 75, 75]],
  [false, 'up', [20, 0, 0]],
])('pages (looping: %s) %s through %j', (loops, direction, [start, ...expected]) => {
  // Each page starts where the former one ended, so 60 goes to 75 and stays there unless the list
  // loops.
  let first = start!
  const seen = expected.map(() => (first = turnPage(from(first), direction, loops)))
  expect(seen).toEqual(expected)
})

// Row 29 is the last of a window that starts at 10, so going on to 30 moves the window by one row.
it.each<[string, number, number, 'up' | 'down', boolean, object]>([
  ['within the window', 10, 12, 'down', true, { selected: 13, first: 10 }],
  ['over the edge of the window', 10, 29, 'down', true, { selected: 30, first: 11 }],
  ['above the window', 10, 10, 'up', true, { selected: 9, first: 9 }],
  ['from the start to the end', 0, 0, 'up', true, { selected: 94, first: 75 }],
  ['from the end to the start', 75, 94, 'down', true, { selected: 0, first: 0 }],
  ['against the start', 0, 0, 'up', false, { selected: 0, first: 0 }],
  ['against the end', 75, 94, 'down', false, { selected: 94, first: 75 }],
])('steps %s', (_, first, selected, direction, loops, expected) => {
  expect(step(from(first), selected, direction, loops)).toEqual(expected)
})

// From row 9 the wanted row 10 lies past the end, and 10 rows fit into 20, so row 0 follows
// although looping is off.
it('always loops in a list that fits into its window', () => {
  const rows = { first: 0, count: 20, total: 10 }
  expect(step(rows, 9, 'down', false)).toEqual({ selected: 0, first: 0 })
})
