// @vitest-environment happy-dom
import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import SimpleTree from './SimpleTree.vue'

const node = (id: number) => ({ id, title: String(id) })

test('selects by click, Ctrl and Shift; a range takes folded leaves along', async () => {
  const treeData = [
    { ...node(1), isExpand: true, children: [node(11), node(12)] },
    { ...node(2), isExpand: false, children: [node(21)] },
    node(3),
  ]
  const tree = mount(SimpleTree, { props: { treeData } })
  const selection = () =>
    tree
      .emitted<[{ id: number }[]]>('handleClick')!
      .at(-1)![0]
      .map(({ id }) => id)
  // Each step starts from the selection that the one before left. Both ranges run from 12, the
  // last leaf clicked without Shift: down to 3 by way of the folded 21, then up to 11.
  const steps = [
    [12, {}, [12]],
    [3, { shiftKey: true }, [12, 21, 3]],
    [11, { shiftKey: true }, [11, 12]],
    [3, { ctrlKey: true }, [11, 12, 3]],
    [11, { metaKey: true }, [12, 3]],
  ] as const
  for (const [id, keys, expected] of steps) {
    await tree.find(`.root-cell${id}`).trigger('click', keys)
    expect(selection()).toEqual(expected)
  }
  await tree.setProps({ treeData: treeData.slice(1) })
  // Before the new data 12 and 3 were selected. The selection must end up empty although 3 is
  // still in the tree.
  expect(selection()).toEqual([])
})
