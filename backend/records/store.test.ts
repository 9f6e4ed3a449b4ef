/*
 * Checks where a new record lands after removals: c keeps sort 3, so numbering by count would give
 * d 2 and put it first.
 */
import { expect, test } from 'vitest'
import { openStorage } from '../storage'
import { createRecordStore } from './store'

test('a new record stands last, also where others have gone', () => {
  const store = createRecordStore(openStorage())
  const add = (name: string) => store.add('user', '7', { name })
  for (const id of ['a', 'b', 'c'].map(add).slice(0, 2)) store.remove('user', '7', id)
  add('d')
  expect(store.list('user', '7').map(({ name }) => name)).toEqual(['c', 'd'])
})
