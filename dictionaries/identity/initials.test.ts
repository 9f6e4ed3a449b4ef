/*
 * Checks the initials of each character and the joining of choices, down to an empty list.
 */
import { expect, it } from 'vitest'
import { doExchange } from './doExchange'
import { nameInitials } from './initials'

it('gives the initials of all readings, and other characters as they are', () => {
  // 𠮷 takes two UTF-16 units and must still count as one character.
  const [bank, share] = nameInitials(['长安A', '*ST𠮷'])
  expect(bank).toEqual([['c', 'z'], ['a'], ['A']])
  expect(share).toEqual([['*'], ['S'], ['T'], ['𠮷']])
})

it('joins every choice of readings', () => {
  expect(doExchange([['z'], ['h', 'c'], ['y']])).toEqual(['zhy', 'zcy'])
  expect(doExchange([['a', 'b']])).toEqual(['a', 'b'])
  expect(doExchange([])).toBeUndefined()
})
