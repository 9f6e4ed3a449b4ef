// @vitest-environment happy-dom
import { expect, it } from 'vitest'
import { keepHeldEnterInPlace } from './heldEnter'

it('lets a held Enter repeat where it was pressed, and press nothing that gets the keyboard since', () => {
  keepHeldEnterInPlace()
  document.body.innerHTML = '<button>确定</button><button>新建</button>'
  const [accept, create] = document.querySelectorAll('button')
  // `dispatchEvent` answers false once a cancelable event has been prevented, so true means that
  // the key got through.
  const reaches = (target: Element, key: string, repeat: boolean) =>
    target.dispatchEvent(new KeyboardEvent('keydown', { key, repeat, cancelable: true }))

  expect(reaches(accept!, 'Enter', false)).toBe(true)
  expect(reaches(accept!, 'Enter', true)).toBe(true)
  // The last press that was no repeat went to the other button, so this repeat is stopped.
  expect(reaches(create!, 'Enter', true)).toBe(false)
  expect(reaches(create!, 'ArrowDown', true)).toBe(true)
  // A fresh press counts wherever it lands, and makes this button the one pressed on.
  expect(reaches(create!, 'Enter', false)).toBe(true)
})
