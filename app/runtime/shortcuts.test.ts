/*
 * Checks which texts count as accelerators: case matters, and the plus key is spelled Plus.
 */
import { expect, it } from 'vitest'
import { isAccelerator } from './shortcuts'

it.each([
  ['Ctrl+Shift+F5', true],
  ['F24', true],
  ['Shift+Plus', true],
  ['Ctrl+Shift', false],
  ['A+B', false],
  ['ctrl+a', false],
  ['Ctrl++', false],
  ['F25', false],
])('%s is an accelerator: %s', (text, expected) => {
  expect(isAccelerator(text)).toBe(expected)
})
