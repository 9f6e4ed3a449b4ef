import { expect, it } from 'vitest'
import { toListedSecurity } from './listedSecurity'

it.each([
  ['USDCNY.T.FXCFES', 'USDCNY.T', 'FXCFES'],
  ['USDCNY.T.FX', 'USDCNY.T', 'FXCFES'],
  ['AU9999.T.AU', 'AU9999.T', 'AUCFES'],
  ['R007.MM', 'R007', 'MMCFES'],
])('knows code and market of %s', (prod_code_all, prod_code, finance_mic) => {
  expect(toListedSecurity({ prod_code_all })).toMatchObject({ prod_code, finance_mic })
})
