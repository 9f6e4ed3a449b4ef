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
    // With tabindex -1 the view is found as the nearest heir; without it the search finds nothing
    // and the pressed tab itself takes the keys.
    document.body.innerHTML = `<div id="view" ${focus}>
    <button id="tab" role="tab"></button><div id="table" tabindex="0"></div>
  </div>`
    document.body.onmousedown = keepKeyboard
    find('table').focus()
    const press = new MouseEvent('mousedown', { bubbles: true, cancelable: true })
    find('tab').dispatchEvent(press)
    expect(press.defaultPrevented).toBe(true)
    // Hiding and blurring both happen before the next tick, when passOn checks that the table is
    // invisible and that the body has the focus.
    find('table').style.display = 'none'
    find('table').blur()
    // The handler waits for a tick of its own before it moves the focus.
    await nextTick()
    await nextTick()
    expect(document.activeElement?.id).toBe(heir)
  },
)

// The bar lies in a row outside any control. The menu icon sits in a button that belongs to no tab
// list, and the board is outside the rows, so both presses keep their default.
it.each([
  ['bar', true],
  ['menu', false],
  ['board', false],
])('a press on the %s leaves the keys where they are: %s', (pressed, isKept) => {
  document.body.innerHTML = `<div class="main">
    <header><div id="bar"></div><button><i id="menu"></i></button></header>
    <div id="view" tabindex="-1"><div id="board"></div></div>
  </div>`
  document.body.onmousedown = keepKeyboard
  find('view').focus()
  const press = new MouseEvent('mousedown', { bubbles: true, cancelable: true })
  find(pressed).dispatchEvent(press)
  expect(press.defaultPrevented).toBe(isKept)
})
