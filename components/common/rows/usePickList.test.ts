/*
 * Plays clicks as calls with an index and the held keys, then reads back the picked ids and the
 * order of the list. No component is mounted. The tests that use the shared list get a new one
 * each time, so no picks carry over.
 */
import { ref } from 'vue'
import { beforeEach, expect, it } from 'vitest'
import { usePickList } from './usePickList'
import { plain, usePicks } from './usePicks'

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
  // Ctrl took b out but left row 1 active, so the range runs from 1 to 4 and replaces the picks.
  list.pick(4, shift)
  expect(list.picked.value).toEqual(['b', 'c', 'd', 'e'])
  list.pick(0, plain)
  expect(list.picked.value).toEqual(['a'])
})

it('begins every range at the row that was picked alone, where the list wants it so', () => {
  const picks = usePicks(() => [...'abcdef'], { keepsStart: true })
  picks.pick(4, ctrl)
  // A Ctrl click sets no start, so this Shift click picks b alone and makes row 1 the start; the
  // last range therefore spans 0 to 1.
  picks.pick(1, shift)
  expect(picks.picked.value, 'no row was picked alone').toEqual(['b'])
  picks.pick(4, shift)
  picks.pick(5, ctrl)
  picks.pick(0, shift)
  expect(picks.picked.value).toEqual(['a', 'b'])
})

it('moves what is picked, in the order in which it was', () => {
  list.pick(4, plain)
  list.pick(1, ctrl)
  list.moveToTop()
  expect(order()).toBe('ebacdf')
  list.moveToBottom()
  expect(order()).toBe('acdfeb')
  // The first picked entry, e, now stands at 4, and `followMove` made that row active: 0 to 4 is
  // acdfe.
  list.pick(0, shift)
  expect(list.picked.value, 'a range begins where the moved entries stand').toEqual([...'acdfe'])
  list.pick(4)
  list.pick(5, ctrl)
  list.remove()
  expect([order(), list.picked.value]).toEqual(['acdf', []])
})
