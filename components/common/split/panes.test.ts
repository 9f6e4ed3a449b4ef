/*
 * Checks the arithmetic and the rules behind split panes: sizes around a dragged line, which lines
 * can move, and which nodes take a pane.
 */
import { expect, it } from 'vitest'
import { createCommentVNode, Fragment, h } from 'vue'
import { canDrag, contentsOf, type Pane, sizesAround } from './panes'

// The room is 900 - 100 - 4 = 796 px. At 352 the first pane gets 352 - 100 - 2 = 250 px, 25 % of
// the whole; beyond either end one pane keeps 48 px.
it.each([
  ['between them', 352, [25, 54.6]],
  ['before the first', -500, [4.8, 74.8]],
  ['beyond the second', 5_000, [74.8, 4.8]],
])('shares the room of two panes for a pointer %s', (_, position, expected) => {
  const sizes = sizesAround(position, { start: 100, end: 900, whole: 1_000 })
  expect(sizes).toEqual(expected.map((size) => expect.closeTo(size)))
})

it.each<[Pane[], boolean]>([
  [['top', 'rest'], true],
  [['top', 'middle'], true],
  [['rest', 'rest'], false],
  [['top', 165], false],
])('the line of %j can be dragged: %s', (pair, expected) => {
  expect(canDrag(pair)).toBe(expected)
})

it('gives a pane to each child of a loop and to one that is not there yet, but none to a remark', () => {
  const [first, second, absent] = [h('a'), h('b'), createCommentVNode('v-if')]
  const children = [createCommentVNode(' boards '), h(Fragment, [first, second]), absent]
  expect(contentsOf(children)).toEqual([first, second, absent])
})
