import { expect, test } from 'vitest'
import type { SnapshotRecord } from '@/contract/security'
import { bestPrice, forwardParts } from './bestPrices'
import { Side } from './sides'

const forward = (prod_code: string) => ({ prod_code, finance_mic: 'FXCFES', hq_type_code: 'FFRX' })

test.each([
  ['USDCNYFWD1M.T', 'USDCNYSWAP1M.Q.FXCFES'],
  ['USDCNYFWDTOD.T', 'USDCNYSWAPON.Q.FXCFES'],
  ['USDCNYFWD1D.T', 'USDCNYSWAPSN.Q.FXCFES'],
])('%s is made of its spot and %s', (code, swap) => {
  expect(forwardParts(forward(code))).toEqual({ spot: 'USDCNY.Q.FXCFES', swap })
})

const quote = (last_px: number, tick_size: number) =>
  ({
    data_timestamp: 1,
    tick_size,
    business_data_grp: [null, null, { last_px: 0 }, { last_px }],
  }) as unknown as SnapshotRecord

test('a forward costs its spot price and the points of its swap', () => {
  const parts = { spot: quote(7.1, 4), swap: quote(25, 2) }
  expect(bestPrice(parts, Side.Sell, 4)).toBe('7.1025')
  expect(bestPrice({ own: quote(7.2, 4), spot: quote(7.1, 4) }, Side.Sell, 4)).toBe('7.2000')
  expect(bestPrice({ own: { ...quote(7.2, 4), data_timestamp: 0 } }, Side.Sell, 4)).toBeUndefined()
})
