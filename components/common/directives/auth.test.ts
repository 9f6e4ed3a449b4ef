// @vitest-environment happy-dom
import { flushPromises, mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import { vAuth, type AuthBinding } from './auth'

/**
 * Passes its prop straight to the directive, so a test changes the rights by setting props, as a
 * parent would.
 */
const area = {
  directives: { auth: vAuth },
  props: ['rights'],
  template: '<div v-auth="rights"><table /></div>',
}

async function show(rights?: AuthBinding) {
  const view = mount(area, { props: { rights } })
  // The panel is looked for only after pending promises have settled, here and after each change.
  await flushPromises()
  // Queries anew at each call, so a panel that was removed or replaced is not mistaken for the
  // present one.
  const panel = () => view.element.querySelector('.no-auth')
  const change = async (next: AuthBinding) => {
    await view.setProps({ rights: next })
    await flushPromises()
  }
  return { view, panel, change }
}

test('an area is locked without rights and free with them', async () => {
  const { view, panel, change } = await show()
  expect(panel()!.querySelector('[role=img]')!.getAttribute('title')).toContain('无权限访问此数据')
  // The panel lies in the last child, and so after the area's own content.
  expect(view.element.lastElementChild!.contains(panel())).toBe(true)
  await change({ auth: true })
  expect(panel()).toBeNull()
})

test('a free area keeps its positioning', async () => {
  const { view, panel } = await show({ auth: true })
  expect([panel(), (view.element as HTMLElement).style.position]).toEqual([null, ''])
})

test('empty texts keep the old ones, and there is never a second panel', async () => {
  const { view, panel, change } = await show({ title: '没有关联的商品', tip: '一' })
  // The empty title leaves the earlier one standing, while the new tip "二" replaces "一".
  await change({ title: '', tip: '二' })
  expect(view.element.querySelectorAll('.no-auth')).toHaveLength(1)
  expect(panel()!.textContent).toContain('没有关联的商品')
  expect(panel()!.querySelector('[role=img]')!.getAttribute('title')).toBe('二')
})
