/*
 * Checks the index picker's list operations on short lists whose ids are single digits, and the
 * ids and defaults of the real index tree.
 */
import { expect, it } from 'vitest'
import { defaultIndices, indexTree } from './indexTree'
import { pickClone, refusalOf, shift } from './moves'

const entries = (ids: string) => [...ids].map((id) => ({ id: Number(id) }))

it.each([
  ['2', -1, '02134'],
  ['2', 1, '01324'],
  ['0', -1, '01234'],
  ['4', 1, '01234'],
  ['31', 1, '02314'],
  ['42', -1, '04213'],
  ['', 1, '01234'],
] as const)('moves "%s" by %i', (selection, step, order) => {
  // For "31" by 1, the first member in the list is 1, at place 1. Without both, 0, 2, 4 remain,
  // and 3, 1 go in at place 2: 02314.
  expect(shift(entries('01234'), entries(selection), step)).toEqual(entries(order))
})

it.each([
  [18, 20, undefined],
  [18, 21, '已选指数超过20个，请重新选择'],
  [3, 2, undefined],
  [3, 1, '已选指数最少保留2个，请重新选择'],
  [0, 1, undefined],
  [22, 21, undefined],
])('from %i to %i indices: %s', (before, after, refusal) => {
  // The limits apply to the direction of the change: 22 to 21 is allowed although it is still
  // above 20.
  expect(refusalOf(before, after)).toBe(refusal)
})

it('takes selected entries out wherever they stand, and keeps an emptied group', () => {
  const tree = [{ id: 9, note: null, children: entries('12') }, ...entries('34')]
  expect(pickClone(tree, entries('123'))).toEqual([{ id: 9, note: null, children: [] }, { id: 4 }])
  // The tree passed in must stay whole, since pickClone returns a copy.
  expect(tree).toHaveLength(3)
})

it('gives every node an id of its own, and the defaults those that users have stored', () => {
  const ids = indexTree().flatMap((group) => [group.id, ...group.children.map(({ id }) => id)])
  expect(new Set(ids).size).toBe(ids.length)
  expect(defaultIndices().map(({ id, title }) => `${id} ${title}`)).toEqual([
    '2 上证指数',
    '3 深证成指',
    '6 创业板指',
    '5 科创50',
  ])
})
