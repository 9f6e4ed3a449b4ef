// @vitest-environment happy-dom
import { beforeAll, expect, it } from 'vitest'
import { keepDecimalPoints } from './keepDecimalPoints'

const field = document.createElement('input')
field.type = 'number'

/** As the engine types: what is no part of a number is dropped. */
function type(data: string) {
  const event = new InputEvent('beforeinput', { data, bubbles: true, cancelable: true })
  if (!field.dispatchEvent(event) || !/[\d.]/.test(data)) return
  field.value += data
  field.dispatchEvent(new Event('input', { bubbles: true }))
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
])('%s is %s', (typed, value) => {
  field.value = ''
  let heard = ''
  field.oninput = () => (heard = field.value)
  for (const character of typed) type(character)
  field.dispatchEvent(new Event('change', { bubbles: true }))
  expect([field.value, heard]).toEqual([value, value])
})
