// @vitest-environment happy-dom
import { beforeAll, expect, it, vi } from 'vitest'
import { keepDoubleClicksWhole } from './doubleClicks'

// The listeners stay on the window, and the last press is remembered from one test to the next. So
// a test starts far from where the one before it ended: at 300 after 90, at 600 after 300.
beforeAll(keepDoubleClicksWhole)

// In a plain row the second press finds its button gone, so its click is swallowed and three rows
// stay; the press at 90 is 85 px away and deletes again. Inside a tab the button is not
// remembered, so all three clicks count.
it.each([
  ['li', [3, 3, 2]],
  ['div', [3, 3, 2]],
  ['div role="tab"', [3, 2, 1]],
])('a double-click and a click elsewhere leave of four %s %j', (row, left) => {
  document.body.innerHTML = `<${row}><button>删除</button></${row.split(' ')[0]}>`.repeat(4)
  const rows = document.querySelectorAll('li, div')
  for (const row of rows) row.firstElementChild!.addEventListener('click', () => row.remove())

  const press = (clientX: number, detail: number) => {
    // The first button left is the one that would have moved up beneath the pointer.
    const button = document.querySelector('button')!
    button.dispatchEvent(new PointerEvent('pointerdown', { bubbles: true, clientX }))
    button.dispatchEvent(new MouseEvent('click', { bubbles: true, clientX, detail }))
    return document.querySelectorAll('li, div').length
  }
  expect([press(5, 1), press(5, 2), press(90, 1)]).toEqual(left)
})

it('leaves a right click to the row on which a menu has just been used', () => {
  document.body.innerHTML = '<p>row</p><div class="floating">menu</div>'
  const [row, menu] = [document.querySelector('p')!, document.querySelector('div')!]
  const heard: number[] = []
  row.addEventListener('pointerdown', ({ button }) => heard.push(button))

  const press = (target: Element, button: number) =>
    target.dispatchEvent(new PointerEvent('pointerdown', { bubbles: true, clientX: 300, button }))
  press(menu, 0)
  menu.remove()
  press(row, 0)
  // A stray press does not replace the remembered one, so this is still compared with that on the
  // menu, from which it differs by its button alone.
  press(row, 2)
  expect(heard).toEqual([2])
})

it('keeps a double-click on the button of a dialog from what lies beneath while that fades', () => {
  document.body.innerHTML = '<p>row</p><div class="floating"><button>确定</button></div>'
  const [row, button] = [document.querySelector('p')!, document.querySelector('button')!]
  const dialog = button.parentElement!
  const heard = vi.fn()
  row.addEventListener('pointerdown', heard)

  const press = (target: Element, clientX: number) =>
    target.dispatchEvent(new PointerEvent('pointerdown', { bubbles: true, clientX }))
  press(button, 600)
  // The dialog is still in the document; its style alone makes it count as gone.
  dialog.style.pointerEvents = 'none'
  press(row, 600)
  expect(heard).not.toHaveBeenCalled()
  press(row, 700)
  expect(heard).toHaveBeenCalledOnce()
})
