/*
 * Runs the pick list on six entries, a to f, which are made anew with their list before each test.
 * The tests click, move or drag by position, then read the order back as one string and the picked
 * ids beside it. Steps within a test build on one another, since each pick also sets where the
 * next Shift click begins.
 */
import { ref } from 'vue'
import { beforeEach, expect, it } from 'vitest'
import { usePickList } from './usePickList'

const plain = { ctrlKey: false, metaKey: false, shiftKey: false }
const ctrl = { ...plain, ctrlKey: true }
const shift = { ...plain, shiftKey: true }

const items = ref<{ id: string }[]>([])
let list: ReturnType<typeof usePickList<{ id: string }>>
const order = () => items.value.map(({ id }) => id).join('')

beforeEach(() => {
  items.value = [...'abcdef'].map((id) => ({ id }))
  list = usePickList(items)
})

it('picks with Ctrl and Shift', () => {
  list.pick(1, plain)
  list.pick(3, ctrl)
  expect(list.picked.value).toEqual(['b', 'd'])
  list.pick(1, ctrl)
  expect(list.picked.value).toEqual(['d'])
  // The Ctrl click that dropped b still left the anchor at 1, so the range runs from b to e.
  list.pick(4, shift)
  expect(list.picked.value).toEqual(['b', 'c', 'd', 'e'])
  list.pick(0, plain)
  expect(list.picked.value).toEqual(['a'])
})

it('moves what is picked, in the order in which it was', () => {
  list.pick(4, plain)
  list.pick(1, ctrl)
  list.moveToTop()
  expect(order()).toBe('ebacdf')
  list.moveToBottom()
  expect(order()).toBe('acdfeb')
  expect(list.remove()).toEqual([{ id: 'e' }, { id: 'b' }])
  expect([order(), list.picked.value]).toEqual(['acdf', []])
})

// The second number is a height in rows: 3.4 counts as the gap below the third row, so a lands
// behind c. Values outside the list end at its edges.
it.each([
  ['down', 0, 3.4, 'bcadef'],
  ['to the top', 3, -5, 'dabcef'],
  ['beyond the end', 0, 99, 'bcdefa'],
  ['onto its own place', 2, 3, 'abcdef'],
])('drags an entry %s', (_, from, rows, expected) => {
  list.startDrag(from)
  list.dragOver(rows)
  list.endDrag()
  expect(order()).toBe(expected)
  list.dragOver(1)
  expect(list.dropPosition.value, 'nothing is dragged any more').toBe(-2)
})

it.each([
  ['Escape above the list leaves it as it was', 'none', 50, 'abcdef'],
  ['a release below the list counts as one at its end', 'none', 200, 'bcdefa'],
  ['a release above the list is taken', 'copy', 50, 'bcdefa'],
])('%s', (_, dropEffect, clientY, expected) => {
  // The list is 100 high, so a release at 50 is within it and one at 200 below.
  const getBoundingClientRect = () => ({ left: 0, right: 80, top: 0, bottom: 100 })
  const target = { parentElement: { getBoundingClientRect } }
  list.startDrag(0)
  list.dragOver(99)
  list.endDrag({ dataTransfer: { dropEffect }, target, clientX: 9, clientY } as never)
  expect(order()).toBe(expected)
})
