/*
 * Pins down the order of the lists that `selectRange` and `toggleRow` return: the first entry
 * counts as the current row, so a list with the right rows in another order fails.
 */
import { expect, test } from 'vitest'
import { selectRange, toggleRow } from './selection'

test.each([
  ['down from the current row', selectRange([3], 7), [3, 7, 4, 5, 6]],
  ['up from the current row', selectRange([7, 1], 5), [7, 5, 6]],
  ['from the top with nothing selected', selectRange([], 2), [0, 2, 1]],
  ['the current row alone', selectRange([4, 5], 4), [4]],
])('a range: %s', (_, rows, expected) => expect(rows).toEqual(expected))

test('a row joins the selection as the current one and leaves it again', () => {
  expect(toggleRow([1, 2], 5)).toEqual([5, 1, 2])
  expect(toggleRow([5, 1, 2], 1)).toEqual([5, 2])
})
