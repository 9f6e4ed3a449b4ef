/*
 * Checks the naming of tenors in both directions and their order.
 */
import { expect, it } from 'vitest'
import { compareTenors, forwardTenor, swapTenor } from './tenors'

it('names a tenor for swaps and for forwards', () => {
  expect(['ON', 'TN', 'SN', '1W'].map(forwardTenor)).toEqual(['TOD', 'TOM', '1D', '1W'])
  expect(['TOD', 'TOM', '1D', '1W'].map(swapTenor)).toEqual(['ON', 'TN', 'SN', '1W'])
})

// Reversed first, so that the comparator must restore the order. 活期 has no readable length and
// counts as Infinity.
it('sorts tenors by their length', () => {
  const sorted = ['ON', 'TN', 'SN', '1W', '3M', '9M', '12M', '18M', '2Y', '10Y', '活期']
  expect([...sorted].reverse().sort(compareTenors)).toEqual(sorted)
})
