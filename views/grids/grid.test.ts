import { expect, it } from 'vitest'
import { nextBars, turnPage } from './grid'

it.each([
  [0, 'down', 20, 9],
  [9, 'down', 20, 18],
  [18, 'down', 20, 0],
  [11, 'down', 20, 0],
  [0, 'up', 20, 11],
  [5, 'up', 20, 0],
  [0, 'down', 9, 0],
  [0, 'up', 4, 0],
] as const)('turns nine cells from %i %s in a list of %i to %i', (begin, way, total, expected) => {
  expect(turnPage(begin, way, 9, total)).toBe(expected)
})

it('steps through the periods of bars, and never to or from the minutes', () => {
  expect([6, 9, 5, -1].map(nextBars)).toEqual([7, 1, 6, -1])
})
