// @vitest-environment happy-dom
import { beforeAll, expect, it } from 'vitest'
import { keepDecimalPoints } from './keepDecimalPoints'

const field = document.createElement('input')
field.type = 'number'
let isMarked = false
field.select = () => (isMarked = true)

/**
 * The event bubbles so that the listeners on the document hear it, as they would hear the engine's
 * own.
 */
function put(value: string, inputType: string) {
  field.value = value
  field.dispatchEvent(new InputEvent('input', { inputType, bubbles: true }))
}

/** Types as the engine does: over what is marked, and without a second point or what else is no part of a number. */
function insert(data: string, inputType = 'insertText') {
  // It has to be cancelable, because `keepDecimalPoints` leaves other events alone. Once it has
  // prevented one, `dispatchEvent` returns false and nothing is inserted here.
  const event = new InputEvent('beforeinput', { data, bubbles: true, cancelable: true })
  if (!field.dispatchEvent(event)) return
  const before = isMarked ? '' : field.value
  isMarked = false
  put((before + data).replace(/[^-\d.]/g, '').replace(/(\..*)\./, '$1'), inputType)
}

const keys: Record<string, () => unknown> = {
  '<': () => put(field.value.slice(0, -1), 'deleteContentBackward'),
  '>': () => field.dispatchEvent(new Event('focusout', { bubbles: true })),
  '*': () => field.select(),
}

beforeAll(() => {
  document.body.append(field)
  // Text put in by the code under test takes the same way as typed text, so its own `beforeinput`
  // and `input` events are fired as well.
  document.execCommand = (_command, _ui, text) => (insert(text!), true)
  keepDecimalPoints()
})

// In 7,1255 the field shows 7.1, 7.12 and then 7125, as three digits look like thousands; the
// fourth makes it 7.1255. In 1500,5 four digits stand before the comma, so it becomes a point at
// once.
it.each([
  ['12。5', '12.5'],
  ['12,5', '12.5'],
  ['12，55', '12.55'],
  ['7,1255', '7.1255'],
  ['0,125', '0.125'],
  ['1500,5', '1500.5'],
  ['1500,125', '1500.125'],
  ['1,500', '1500'],
  ['1,500.25', '1500.25'],
  ['1,000,000', '1000000'],
  ['12,5,3', '12.53'],
  ['12,<<125', '125'],
  ['12,>5', '125'],
  ['12,57>1', '12.571'],
  ['1,5*125', '125'],
])(
  '%s is %s as soon as it is typed, where < takes a character back, > leaves the field and comes again, and * marks all',
  (typed, value) => {
    field.value = ''
    let heard = ''
    // The document's capturing listener corrects the field before the event arrives here, so the
    // last value heard has to be the corrected one.
    field.oninput = () => (heard = field.value)
    for (const character of typed) (keys[character] ?? (() => insert(character)))()
    expect([field.value, heard]).toEqual([value, value])
    // All cases share one field; leaving it drops a comma that is still remembered.
    keys['>']!()
  },
)

it.each([
  ['12,5', '12.5'],
  ['0,125', '0.125'],
  ['1,500', '1500'],
  ['1,234.5', '1234.5'],
])('pasted, %s is %s', (pasted, value) => {
  field.value = ''
  insert(pasted, 'insertFromPaste')
  expect(field.value).toBe(value)
})
