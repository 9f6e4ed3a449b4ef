/*
 * Checks on one small tree how a box passes its state down and which nodes get a line.
 */
import { expect, test } from 'vitest'
import { checkNode, treeLines } from './treeNodes'

const leaf = (id: number) => ({ id, name: String(id) })
const branch = {
  ...leaf(1),
  isExpand: true,
  children: [leaf(2), { ...leaf(3), children: [leaf(4)] }],
}

test('checking a node takes along all below it, unchecking a child leaves its parent', () => {
  expect(checkNode([9], branch, true)).toEqual([9, 1, 2, 3, 4])
  expect(checkNode([1, 2, 3, 4], leaf(2), false)).toEqual([1, 3, 4])
  // Node 3 was not checked, which makes no difference; 9 lies outside the branch and stays.
  expect(checkNode([9, 1, 2, 4], branch, false)).toEqual([9])
})

test('only the children of expanded nodes have lines', () => {
  const lines = treeLines([branch]).map(({ node, level, isParent }) => [node.id, level, isParent])
  // Node 3 is folded, so 4 has no line, yet 3 still counts as a parent.
  expect(lines).toEqual([
    [1, 1, true],
    [2, 2, false],
    [3, 2, true],
  ])
})
