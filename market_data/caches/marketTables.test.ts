/*
 * Checks the lookups over the tables that `mergeDetails` fills. The tables belong to the module,
 * so the second test relies on what the first one merged.
 */
import { expect, test } from 'vitest'
import type { MarketProduct } from '@/contract/services/fin'
import { allProducts, findProduct, mergeDetails, productsOf } from './marketTables'

const product = (prod_code: string, hq_type_code: string, finance_mic: string) =>
  ({ prod_code, prod_name: prod_code, hq_type_code, finance_mic }) as MarketProduct

test('securities are found by market, by type and by code, bonds through their parts', () => {
  mergeDetails({
    XSHG: { products: [product('600000', 'ESA.M', 'XSHG'), product('000001', 'MRI', 'XSHG')] },
    'BONDCFES.FBR': { products: [product('220210', 'FBR', 'BONDCFES')] },
  })
  expect(productsOf('XSHG')).toHaveLength(2)
  // The key is cut at its first dot only, which leaves the type `ESA.M` whole.
  expect(productsOf('XSHG.ESA.M').map(({ prod_code }) => prod_code)).toEqual(['600000'])
  expect(productsOf('BONDCFES.FBR')).toHaveLength(1)
  // No table is named BONDCFES itself, so the bond is found by going through the parts.
  expect(findProduct('220210', 'BONDCFES')?.hq_type_code).toBe('FBR')
  expect(allProducts()).toHaveLength(3)
})

test('a market that could not be loaded anew keeps its securities', () => {
  // Without `products` the entry is skipped, and the earlier table stays.
  mergeDetails({ XSHG: {} })
  expect(findProduct('600000', 'XSHG')).toBeDefined()
})
