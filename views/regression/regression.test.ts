/*
 * Checks the least-squares fit through its printed texts, and the change in per cent through raw
 * numbers.
 */
import { expect, it, vi } from 'vitest'
import { CalculateType, fitLine, fitText, valuesOf } from './regression'

vi.mock('@/market_data/history/fetches', () => ({}))

it.each([
  [[1, 2, 4], [3, 5, 9], '2.00 1.00 1.00'],
  [[1e9 + 1, 1e9 + 2, 1e9 + 3], [1, 3, 2], '0.50 -499999999.00 0.50'],
  [[0.1, 0.1, 0.1], [1, 2, 3], '- - -'],
  [[1, 2, 3], [0.1, 0.1, 0.1], '0.00 0.10 -'],
])('fits %j and %j', (xs, ys, texts) => {
  // Second case: slope 0.5 through the means gives 2 − 0.5 × 1000000002 = −499999999.
  const { beta, alpha, r } = fitLine(xs, ys)
  expect([beta, alpha, r].map(fitText).join(' ')).toBe(texts)
})

it('a change without a previous close starts from the bar before', () => {
  const rows = [
    [1, 0, 0, 0, 0, 10],
    [2, 0, 0, 0, 0, 11],
    [3, 20, 0, 0, 0, 10],
  ] as const
  // Last bar: its own previous close 20 wins over 11.
  expect(valuesOf(rows, 5, CalculateType.Percent)).toEqual([0, 10, -50])
})
