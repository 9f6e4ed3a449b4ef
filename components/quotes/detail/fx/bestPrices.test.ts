/*
 * Checks the offers that bestPrice gives, for forwards put together from spot and swap quotes and
 * for a security with its own quote.
 */
import { expect, test } from 'vitest'
import type { SnapshotRecord } from '@/contract/security'
import { bestPrice, forwardOfParts, forwardParts } from './bestPrices'
import { Side } from './sides'

/**
 * Slots 2 and 3 are the values of Side.Buy and Side.Sell.
 */
const quote = (bid: number, offer: number, tick_size: number) =>
  ({
    data_timestamp: 1,
    tick_size,
    business_data_grp: [null, null, { last_px: bid }, { last_px: offer }],
  }) as unknown as SnapshotRecord

const quotes: Record<string, SnapshotRecord> = {
  'USDCNY.Q.FXCFES': quote(7.0996, 7.1, 4),
  'USDCNYSWAPON.Q.FXCFES': quote(-3, -2, 2),
  'USDCNYSWAPTN.Q.FXCFES': quote(-4, -3, 2),
  'USDCNYSWAPSN.Q.FXCFES': quote(-6, -5, 2),
  'USDCNYSWAP1M.Q.FXCFES': quote(20, 25, 2),
}

// From the spot offer of 7.1, 1M adds 25 points and 1D adds -5. Before spot the swaps' bids are
// taken off: -4 for TOM, -4 and -3 for TOD. 3M has no swap quote, so no price.
test.each([
  ['USDCNYFWD1M.T', '7.1025'],
  ['USDCNYFWDTOD.T', '7.1007'],
  ['USDCNYFWDTOM.T', '7.1004'],
  ['USDCNYFWD1D.T', '7.0995'],
  ['USDCNYFWD3M.T', undefined],
])('%s is offered at its spot price and the points of its swaps: %s', (prod_code, offer) => {
  const parts = forwardParts({ prod_code, finance_mic: 'FXCFES', hq_type_code: 'FFRX' })!
  const forward = forwardOfParts(parts, (key) => quotes[key])
  expect(bestPrice({ forward }, Side.Sell, 4)).toBe(offer)
})

test('anything else is offered at its own quote, once there is one', () => {
  const own = quote(7.1, 7.2, 4)
  expect(bestPrice({ own, forward: {} }, Side.Sell, 4)).toBe('7.2000')
  expect(bestPrice({ own: { ...own, data_timestamp: 0 } }, Side.Sell, 4)).toBeUndefined()
})
