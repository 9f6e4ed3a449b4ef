// @vitest-environment happy-dom
import { beforeAll, expect, it, vi } from 'vitest'
import { keepDecimalPoints } from './keepDecimalPoints'

const field = document.createElement('input')
field.type = 'number'

const tell = (type: string) => field.dispatchEvent(new Event(type, { bubbles: true }))

/** As the engine types: what is no part of a number is dropped. */
function type(data: string) {
  if (data === '>') return void tell('focusout')
  if (data === '<') {
    field.value = field.value.slice(0, -1)
    return void tell('input')
  }
  const event = new InputEvent('beforeinput', { data, bubbles: true, cancelable: true })
  if (!field.dispatchEvent(event) || !/[\d.]/.test(data)) return
  field.value += data
  tell('input')
}

beforeAll(() => {
  document.body.append(field)
  document.execCommand = (_command, _ui, text) => (type(text!), true)
  keepDecimalPoints()
})

it.each([
  ['12。5', '12.5'],
  ['12,5', '12.5'],
  ['12，55', '12.55'],
  ['1500,5', '1500.5'],
  ['1500,125', '1500.125'],
  ['1,500', '1500'],
  ['1,500.25', '1500.25'],
  ['1,000,000', '1000000'],
  ['0,125', '0.125'],
  ['12,<<125', '125'],
  ['12,>5', '125'],
])(
  '%s is %s, where < takes a character back and > leaves the field and comes again',
  (typed, value) => {
    field.value = ''
    let heard = ''
    field.oninput = () => (heard = field.value)
    for (const character of typed) type(character)
    tell('change')
    expect([field.value, heard]).toEqual([value, value])
  },
)

it.each([
  ['12,5', '12.5'],
  ['0,125', '0.125'],
  ['1,500', '1,500'],
  ['1,234.5', '1,234.5'],
])('pasted, %s is read as %s', (pasted, read) => {
  const typed = vi.spyOn(document, 'execCommand').mockReturnValue(true)
  const event = new InputEvent('beforeinput', { data: pasted, bubbles: true, cancelable: true })
  field.dispatchEvent(event)
  expect(event.defaultPrevented ? typed.mock.calls[0]![2] : pasted).toBe(read)
  typed.mockRestore()
})
