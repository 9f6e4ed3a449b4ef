/*
 * Checks that a key text splits into code and market, with short endings such as FX widened to
 * FXCFES, and that a pair's second security borrows the first one's name only while it lacks its
 * own.
 */
import { expect, it } from 'vitest'
import { listedUnder, toListedSecurity } from './listedSecurity'

it.each([
  ['USDCNY.T.FXCFES', 'USDCNY.T', 'FXCFES'],
  ['USDCNY.T.FX', 'USDCNY.T', 'FXCFES'],
  ['AU9999.T.AU', 'AU9999.T', 'AUCFES'],
  ['R007.MM', 'R007', 'MMCFES'],
])('knows code and market of %s', (prod_code_all, prod_code, finance_mic) => {
  expect(toListedSecurity({ prod_code_all })).toMatchObject({ prod_code, finance_mic })
})

it('gives the second security the name of the pair, unless it has its own', () => {
  const first = toListedSecurity({ prod_code_all: '605431.XSHG', prod_name: '创信建材' })
  // No `h_prod_name` here, which is what calls for the fallback.
  const pair = { ...first, h_prod_code: '02836', h_finance_mic: 'XHKG' }
  expect(listedUnder(pair, 'h_')).toMatchObject({ prod_code: '02836', prod_name: '创信建材' })
  const named = { ...pair, h_prod_name: '创信建材H股' }
  expect(listedUnder(named, 'h_').prod_name).toBe('创信建材H股')
})
