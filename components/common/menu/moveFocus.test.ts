// @vitest-environment happy-dom
import { expect, it } from 'vitest'
import { moveFocus } from './moveFocus'

it.each([
  ['', 'ArrowDown', 'a'],
  ['', 'ArrowUp', 'd'],
  ['b', 'ArrowDown', 'c'],
  ['b', 'ArrowUp', 'a'],
  ['b', 'ArrowDown ArrowDown', 'd'],
  ['d', 'ArrowDown', 'a'],
  ['b', 'End', 'd'],
])('in a list opened at "%s", %s leads to "%s"', (chosen, keys, reached) => {
  // Replacing the buttons also drops the focus of the case before.
  document.body.innerHTML = [...'abcd']
    .map((name) => `<button aria-current="${name === chosen}">${name}</button>`)
    .join('')
  // After the first key the focus counts and no longer the chosen line: two ArrowDown from "b"
  // reach "c", then "d". One from "d" gives 4, which wraps to 0, the "a".
  for (const key of keys.split(' '))
    moveFocus(new KeyboardEvent('keydown', { key }), document.querySelectorAll('button'))
  expect(document.activeElement?.textContent).toBe(reached)
})
