// @vitest-environment happy-dom
import { mount } from '@vue/test-utils'
import { nextTick } from 'vue'
import { expect, test, vi } from 'vitest'
import { type WidgetHost, setWidgetHost } from '../host'
import RightMenus from './RightMenus.vue'

// Stands for the page around the menu: its channel never calls a subscriber back, and its store
// keeps nothing.
setWidgetHost({ channel: { subscribe: () => () => {} }, store: () => {} } as unknown as WidgetHost)

const parent = (id: number, title: string, child: string) => ({
  id,
  title,
  children: [{ id: `${id}-1`, title: child }],
})
/**
 * One group of three lines. Two have a submenu of one entry each and the last has none, so that
 * the pointer can cross both kinds.
 */
const menus = {
  name: 'chart',
  menus: [[parent(1, '周期', '日线'), parent(2, '复权', '前复权'), { id: 3, title: '翻转' }]],
}

function openMenu() {
  // Attached to the document, as an element outside it cannot take the focus that the tests on
  // keys ask for.
  const menu = mount(RightMenus, {
    props: { menus, clientX: 0, clientY: 0 },
    attachTo: document.body,
  })
  // Searches anew at each call, so it also finds the lines of a submenu that has opened since.
  const line = (title: string) =>
    menu.findAll('.line').find((each) => each.find('.title').text() === title)!
  const submenu = () => menu.findAll('.menu .menu .title').map((each) => each.text())
  return { line, submenu }
}

test('a submenu stays while the pointer passes over other lines, and gives way where it rests', async () => {
  vi.useFakeTimers()
  const { line, submenu } = openMenu()
  // With no submenu open yet, the first one comes without any time passing.
  await line('周期').trigger('pointerenter')
  expect(submenu()).toEqual(['日线'])
  // Each line is left after 100 ms, too early to count as rest.
  for (const title of ['复权', '翻转']) {
    await line(title).trigger('pointerenter')
    vi.advanceTimersByTime(100)
    await line(title).trigger('pointerleave')
  }
  // Another second shows that leaving a line has dropped the change, not just put it off.
  vi.advanceTimersByTime(1000)
  await nextTick()
  expect(submenu()).toEqual(['日线'])

  await line('复权').trigger('pointerenter')
  // Here the pointer stays, and 300 ms are enough for the other submenu.
  vi.advanceTimersByTime(300)
  await nextTick()
  expect(submenu()).toEqual(['前复权'])
  vi.useRealTimers()
})

test('Enter leads into a submenu, and the left arrow back to its line', async () => {
  const { line } = openMenu()
  const reached = () => document.activeElement?.textContent?.trim()
  // A click that comes from the keyboard has the detail 0; one by the mouse counts its presses.
  await line('复权').trigger('click', { detail: 0 })
  await vi.waitFor(() => expect(reached()).toBe('前复权'))
  await line('前复权').trigger('keydown', { key: 'ArrowLeft' })
  expect(reached()).toBe('复权')
})

test('the keys go on from the line under the pointer, and leave its submenu', async () => {
  const { line, submenu } = openMenu()
  const reached = () => document.activeElement?.textContent?.trim()
  await line('周期').trigger('pointerenter')
  // Nothing has the focus yet. Going on from 周期 leads to 复权, while a start from no line would lead
  // to 周期 itself.
  await line('周期').trigger('pointermove')
  expect(submenu()).toEqual(['日线'])
  await line('周期').trigger('keydown', { key: 'ArrowDown' })
  expect(reached()).toBe('复权')
  expect(submenu()).toEqual([])
  await line('复权').trigger('keydown', { key: 'ArrowRight' })
  await vi.waitFor(() => expect(reached()).toBe('前复权'))
})

test('a press beside the menu closes it, and takes the keys from nobody', () => {
  // Nothing is found beneath the press.
  document.elementsFromPoint = () => []
  const menu = mount(RightMenus, { props: { menus, clientX: 0, clientY: 0 } })
  const press = (type: string) =>
    menu.element.dispatchEvent(new MouseEvent(type, { bubbles: true, cancelable: true }))
  // The first event of a press does not close the menu yet; the mousedown after it does, and it is
  // the one whose default would move the focus.
  press('pointerdown')
  expect(menu.emitted('closed')).toBeUndefined()
  // The engine takes the focus away after a press that nobody has prevented, even from where it has just gone.
  expect(press('mousedown')).toBe(false)
  expect(menu.emitted('closed')).toHaveLength(1)
})
