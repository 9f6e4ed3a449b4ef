// @vitest-environment happy-dom
import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import DropDownSelectBox from './DropDownSelectBox.vue'

// A stub will do, as the tests read what the list contains and not whether it is visible.
HTMLElement.prototype.showPopover = () => {}

const checkboxList = ['国债', '金融债', '企业债'].map((name, value) => ({ name, value }))

async function open(props: object) {
  const box = mount(DropDownSelectBox, {
    props: { checkboxList, noSelectedName: '不限', ...props },
    attachTo: document.body,
  })
  await box.find('button').trigger('click')
  // The list has been opened by now. Input 0 is "全选", so the choices start at input 1.
  return {
    box,
    caption: () => box.find('button').text(),
    click: (index: number) => box.findAll('input')[index]!.trigger('click'),
    reports: () => box.emitted('handleChange')?.map((each) => (each as unknown[])[0]) ?? [],
  }
}

it('names the choices in list order; "全选" completes them, then clears them', async () => {
  // Starting from [2], input 1 adds value 0, reported as [0, 2] in list order and not in order of
  // clicking. "全选" is then half set, so its first click completes the choices and only the second
  // clears them.
  const { box, caption, click, reports } = await open({ defaultSelect: [2] })
  await click(1)
  expect(caption()).toBe('国债,企业债')
  expect(box.find('.all .is-indeterminate').exists()).toBe(true)
  await click(0)
  expect(caption()).toBe('全部')
  await click(0)
  expect(caption()).toBe('不限')
  expect(reports()).toEqual([[0, 2], [0, 1, 2], []])
})

it.each([
  [{ selectAll: true }, '全部'],
  [{}, '不限'],
  [{ defaultSelect: [1] }, '金融债'],
])('begins anew with a new list and %o, without a report', async (props, text) => {
  // Not even the choice of 国债 made here outlives the change of list.
  const { box, caption, reports } = await open({ defaultSelect: [0] })
  await box.setProps({ ...props, checkboxList: checkboxList.slice(0, 2) })
  expect([caption(), reports()]).toEqual([text, []])
})

it('has nothing to select of an empty list', async () => {
  const { box, caption } = await open({ checkboxList: [], selectAll: true })
  // No inputs at all means that "全选" is gone too, and selectAll must not read as 全部.
  expect([caption(), box.findAll('input')]).toEqual(['不限', []])
})
