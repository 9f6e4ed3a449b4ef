// @vitest-environment happy-dom
import { expect, it } from 'vitest'
import { keepBarKeys } from './keepBarKeys'

// Text fields keep all their keys, even F6. A radio is an input without text, so it gives up
// digits but keeps the arrows that move its choice.
it.each([
  ['<input>', '6', false],
  ['<input>', 'F6', false],
  ['<input type="radio">', '6', true],
  ['<input type="radio">', 'ArrowDown', false],
  ['<button></button>', '6', true],
  ['<button></button>', 'F6', true],
  ['<button></button>', 'Enter', false],
])('a bar hands on of %s the key %s: %s', (control, key, isHeard) => {
  const page = document.createElement('div')
  page.innerHTML = `<header>${control}</header>`
  const bar = page.querySelector('header')!
  bar.addEventListener('keydown', keepBarKeys)
  let heard = false
  page.addEventListener('keydown', () => (heard = true))
  // Only a bubbling event can get from the control past the bar to the page.
  bar.firstElementChild!.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true }))
  expect(heard).toBe(isHeard)
})
