/*
 * Compares the answer of `fetchPriceBars` with fixed rows, two of which lack prices.
 */
import { expect, it, vi } from 'vitest'
import { fetchPriceBars } from './pairedBars'

// Vitest lifts this call above the imports, so the module under test receives this fetch.
vi.mock('@/market_data/history/fetches', () => ({
  getKLineDataByDateRange: async () => [
    [20260105, 9, 10, 12, 8, 11],
    [20260106, 11, 10, 12, 8, null],
    [20260107, 11, null, 12, null, -3],
  ],
}))

it('a bar without a close is left out, and the close stands in for its other prices', async () => {
  expect(await fetchPriceBars('A', { period: 6, startDate: 0, endDate: 0 })).toEqual([
    [20260105, 9, 10, 12, 8, 11],
    [20260107, 11, -3, 12, -3, -3],
  ])
})
