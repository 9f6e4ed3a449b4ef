// @vitest-environment happy-dom
import { mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { h } from 'vue'
import ScreenFrame from './ScreenFrame.vue'

// Each case gives the expected table and whether the board holds a selected row. A selected row
// wins over document order, so the board hears ArrowDown although the news comes first. Without
// one the first table takes the focus and hears "begin" in place of the key.
it.each([
  ['board', true],
  ['news', false],
])('leaves the keys of tables to the %s, until another has the keyboard', (first, isSelected) => {
  // Fills the method in just where the test DOM lacks it.
  Element.prototype.checkVisibility ??= () => true
  const heard = vi.fn()
  const table = (name: string, isSelected: boolean) =>
    h(
      'div',
      {
        class: name,
        role: 'rowgroup',
        tabindex: 0,
        onKeydown: ({ key }: KeyboardEvent) => heard(name, key),
        onBegin: () => heard(name, 'begin'),
      },
      h('div', { 'aria-selected': isSelected }),
    )
  const screen = mount(ScreenFrame, {
    slots: { default: () => [table('news', false), table('board', isSelected)] },
    attachTo: document.body,
  })
  const press = (part: Element, key: string) =>
    part.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true }))
  // F5 must reach neither table, so it is missing from the calls expected below.
  press(screen.element, 'F5')
  press(screen.element, 'ArrowDown')
  expect(document.activeElement?.className).toBe(first)
  press(screen.find('.news').element, 'ArrowUp')
  expect(heard.mock.calls).toEqual([
    [first, isSelected ? 'ArrowDown' : 'begin'],
    ['news', 'ArrowUp'],
  ])
})
