/*
 * Checks the order of titles, the choice of a neighbour on closing, and how many titles a strip
 * holds. Tabs are named by single letters, so an order reads as a word.
 */
import { expect, it } from 'vitest'
import { countFitting } from './countFitting'
import type { Tab } from './tab'
import { createTabList } from './tabList'

/**
 * Each added tab is selected and widens the strip by one, so the last letter is in front and all
 * titles are in sight until a test lowers `showTabNumber`.
 */
function listOf(names: string) {
  const list = createTabList()
  for (const name of names) list.add({ id: name, name, code: name, menu_open_time: '' })
  return list
}

const titles = ({ tabConfig }: ReturnType<typeof listOf>) =>
  tabConfig.names.map(({ name }) => name).join('')

it.each([
  ['the shown tab in the middle', 'b', 'b', 'a'],
  ['the shown tab at the end', 'd', 'd', 'c'],
  ['the shown first tab', 'a', 'a', 'b'],
  ['a tab before the shown one', 'c', 'a', 'c'],
])('closing %s', (_, shown, closed, next) => {
  const list = listOf('abcd')
  list.select(shown)
  list.remove(closed)
  expect(list.selectedId.value).toBe(next)
})

it('brings a chosen title into sight and moves no content', () => {
  const list = listOf('abcde')
  list.tabConfig.showTabNumber = 3
  // The title moves from position 4 to 2, the last of three places.
  list.select('e')
  expect(titles(list)).toBe('abecd')
  expect(list.tabConfig.tabs.map(({ id }: Tab) => id).join('')).toBe('abcde')
  list.change('c', { name: 'C' })
  expect([titles(list), list.find('c')?.name]).toEqual(['abeCd', 'C'])
})

it('puts a new title last in sight', () => {
  const list = listOf('abcd')
  list.tabConfig.showTabNumber = 2
  list.add({ id: 'n', name: 'n', code: '', menu_open_time: '' })
  expect(titles(list)).toBe('abncd')
})

// Four titles of 170 make 680, yet 700 holds three: more than their bare widths counts. A single
// title counts even without room.
it.each([
  [[60, 60], 1000, 2],
  [[60, 60, 60], 300, 2],
  [[170, 170, 170, 170], 703, 4],
  [[170, 170, 170, 170], 700, 3],
  [[170], 100, 1],
])('of titles %j a strip of %i shows %i', (widths, room, shown) => {
  expect(countFitting(widths, room)).toBe(shown)
})
