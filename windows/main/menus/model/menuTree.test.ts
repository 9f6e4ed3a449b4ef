/*
 * Checks the two walks through the scene menus: cutting the tree down to chosen entries and
 * collecting the ids of new leaves. Ids appear both as numbers and as texts, since both must
 * match.
 */
import { expect, test } from 'vitest'
import type { MenuNode } from '@/contract/account'
import { filterMenusByThirdLevelIds, getNew1LeafIds } from './menuTree'

const node = (id: number | string, menus?: MenuNode[]): MenuNode => ({
  id,
  menuCnCaption: `${id}`,
  menus,
})

const scenes = [
  node(1, [node(10, [node(12), node('13')]), node(11, [node(14)])]),
  node(2, [node(20, [node('15', [node(99)])])]),
]

const shape = (nodes: MenuNode[] = []): unknown[] =>
  nodes.map(({ id, menus }) => (menus?.length ? [id, shape(menus)] : id))

test('the chosen entries stay with what stands above them, in the order of the scene menus', () => {
  expect(shape(filterMenusByThirdLevelIds(['15', 'x', 12], scenes))).toEqual([
    [1, [[10, [12]]]],
    [2, [[20, ['15']]]],
  ])
  // 10 is the id of a group, not of an entry, so it chooses nothing.
  expect(filterMenusByThirdLevelIds(['x', undefined, 10], scenes)).toEqual([])
})

test('new scene menus are leaves, whether their mark is a number or a text', () => {
  const isNew = { newScene: 1 }
  // Node 1 is marked but has children, so only they are looked at; node 5 has an empty list and
  // counts as a leaf.
  const tree = [
    { ...node(1, [{ ...node(2), ...isNew }, { ...node(3), newScene: '1' }, node(4)]), ...isNew },
    { ...node(5, []), ...isNew },
  ]
  expect(getNew1LeafIds(tree)).toEqual([2, 3, 5])
})
