// @vitest-environment happy-dom
import { mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { computed, nextTick, ref } from 'vue'
import PickList from './PickList.vue'
import { usePickList } from './usePickList'

const ROW = 10

function show() {
  const items = ref([...'abcdef'].map((id) => ({ id })))
  const picks = usePickList(items)
  const { pick: onPick, grab: onGrab, moveBehind: onMove } = picks
  const list = mount(PickList, { props: { picks, rowHeight: ROW, onPick, onGrab, onMove } })
  return { list, picks, order: computed(() => items.value.map(({ id }) => id).join('')) }
}

// The columns are the dragged row's index, the pointer's height, the drop effect and the expected
// order. Row 0 let go at 34 px lands behind c: bcadef.
it.each([
  ['down', 0, 34, 'copy', 'bcadef'],
  ['to the top', 3, -50, 'copy', 'dabcef'],
  ['beyond the end', 0, 990, 'copy', 'bcdefa'],
  ['onto its own place', 2, 30, 'copy', 'abcdef'],
  ['but for Escape', 0, 90, 'none', 'abcdef'],
  ['to the end, let go below the list', 0, 990, 'none', 'bcdefa'],
])('drags an entry %s', async (_, from, clientY, dropEffect, expected) => {
  const { list, order } = show()
  // Nothing is laid out here, so the list is given a box from 0 to 100 px. With a drop effect of
  // none, 90 lies inside it and cancels the drag, while 990 lies below it and still moves the
  // entry.
  vi.spyOn(list.element, 'getBoundingClientRect').mockReturnValue(new DOMRect(0, 0, 80, 100))
  const row = list.findAll('li')[from]!
  await row.trigger('dragstart')
  await list.trigger('dragover', { clientY })
  await row.trigger('dragend', { dataTransfer: { dropEffect }, clientX: 9, clientY })
  expect(order.value).toBe(expected)
  await list.trigger('dragover', { clientY: 10 })
  expect(list.find('.drop-below').exists(), 'nothing is dragged any more').toBe(false)
})

it('is walked by keys, from where the picked row has gone', async () => {
  const { list, picks } = show()
  vi.spyOn(list.element, 'clientHeight', 'get').mockReturnValue(3 * ROW)
  const press = (key: string, held = {}) => list.trigger('keydown', { key, ...held })
  await press('ArrowDown')
  expect(picks.picked.value).toEqual(['a'])
  // The entry a now stands at 5 and the keys go on from there: up leads to 4, which is f. A scroll
  // of 30 px puts rows 3 to 5 in sight.
  picks.moveToBottom()
  await nextTick()
  await press('ArrowUp')
  expect([picks.picked.value, list.element.scrollTop]).toEqual([['f'], 3 * ROW])
  // The page step ends on e, the uppermost row in sight; with Ctrl, the arrow leaves the pick as
  // it is.
  await press('PageUp')
  await press('ArrowUp', { ctrlKey: true })
  expect(picks.picked.value).toEqual(['e'])
  await press('a', { ctrlKey: true })
  expect(picks.picked.value).toEqual([...'bcdefa'])
})
