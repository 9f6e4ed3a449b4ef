// @vitest-environment happy-dom
import { expect, it } from 'vitest'
import { nextTick } from 'vue'
import { keepKeyboard } from './keepKeyboard'

const find = (id: string) => document.getElementById(id)!

it.each([
  ['tabindex="-1"', 'view'],
  ['', 'tab'],
])(
  'a table that a tab replaces in a view with %s leaves the keys to the %s',
  async (focus, heir) => {
    document.body.innerHTML = `<div id="view" ${focus}>
    <button id="tab" role="tab"></button><div id="table" tabindex="0"></div>
  </div>`
    document.body.onmousedown = keepKeyboard
    find('table').focus()
    const press = new MouseEvent('mousedown', { bubbles: true, cancelable: true })
    find('tab').dispatchEvent(press)
    expect(press.defaultPrevented).toBe(true)
    find('table').style.display = 'none'
    find('table').blur()
    await nextTick()
    await nextTick()
    expect(document.activeElement?.id).toBe(heir)
  },
)
