/*
 * Checks that a net value is rounded to four decimals, and that null, empty or non-numeric input
 * reads as dashes.
 */
import { expect, test } from 'vitest'
import { cellOf } from './ranking'

test.each([
  ['2.41537', '2.4154'],
  [0, '0.0000'],
  [null, '--'],
  ['', '--'],
  ['n/a', '--'],
])('a net value of %j reads %s', (networth, content) => {
  const fund = { secucode: '000139', name: '混合', gilcode: '000139.OF', networth, ratio: 1 }
  expect(cellOf(fund, 0, 'Networth').content).toBe(content)
})
