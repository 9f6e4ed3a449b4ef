/*
 * Checks how the answers of several groups become rows, with the block service replaced by one
 * mock. One test mixes a good, a failing and an empty group; the other lets all of them fail.
 */
import { expect, it, vi } from 'vitest'
import { NO_VALUE } from '@/contract/security'
import { loadTermRows } from './termYields'

/**
 * Hoisted, because `vi.mock` is moved above the imports and its factory needs this mock.
 */
const sort = vi.hoisted(() => vi.fn())
vi.mock('@/app_shell/zuf', () => ({ zuf: fakeZuf({ api: { fin: { block: { sort } } } }) }))

const tab = { name: '', captions: {}, groups: { 国债: 'A', 国开行: 'B', 农发行: 'C' } }
const point = (business_term: string, last_px: number, market_date = 20261223) => ({
  business_term,
  last_px,
  market_date,
})

it('writes basis points as per cent, and leaves a group without an answer its name', async () => {
  sort.mockImplementation(async ({ prod_code }) => {
    if (prod_code === 'B') throw new Error('down')
    if (prod_code === 'C') return {}
    // Zero is a figure and is written, while NO_VALUE leaves no `term3Y` at all. 250 gives
    // "2.5000", and the date is that of the last point.
    return { a: point('1Y', 0), b: point('3Y', NO_VALUE), c: point('10Y', 250, 20261224) }
  })
  expect(await loadTermRows(tab)).toEqual([
    { prod_name: '国债', term1Y: '0.0000', term10Y: '2.5000', market_date: '2026-12-24' },
    { prod_name: '国开行' },
    { prod_name: '农发行' },
  ])
})

it('fails when no group answers', async () => {
  sort.mockRejectedValue(new Error('down'))
  await expect(loadTermRows(tab)).rejects.toThrow('down')
})
