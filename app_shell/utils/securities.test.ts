import { expect, it, vi } from 'vitest'
import { lookups, provideLookups } from './lookups'
import {
  getCodeExistGroups,
  getCodeTableList,
  getCurrStockOptional,
  getOptionalGroups,
  getSymbolSimpleDetail,
} from './securities'

const bank = { prod_code: '600000', finance_mic: 'XSHG' }
const fund = { prod_code: '000001', finance_mic: 'QPLRVT' }
const option = { prod_code: '10001', finance_mic: 'XSHO', prod_name: '期权', hq_type_code: 'O' }
const member = { prod_code: '1', prod_name: 'one', finance_mic: 'XSHG' }

const getProductList = vi.fn(() => [option])
const unexpected = () => Promise.reject(new Error('not asked for'))

it('asks the page only when it is ready', () => {
  expect(lookups).toThrow('provideLookups')
  provideLookups({
    currentSecurity: () => bank,
    watchLists: () => ({
      default: { id: 'default', name: '自选股', items: [bank, fund] },
      customA: { id: 'customA', name: 'A', items: [] },
      customB: { id: 'customB', name: 'B', items: [bank] },
    }),
    getProductList,
    getReal: unexpected,
    plate: {
      getPlateAllChildByName: unexpected,
      getPlateAllChildById: unexpected,
      getPlateInfoProductsByName: async () => [{ blockcode: 'b', children: [member] }, {}],
      getPlateInfoProductsById: unexpected,
    },
  })
})

it('finds a security in the lists of its market, then among the indices', () => {
  expect(getSymbolSimpleDetail('10001.XSHO')).toBe(option)
  expect(getProductList).toHaveBeenCalledWith(['XSHO', 'XSHO.O.ETF'])
  expect(getSymbolSimpleDetail('000300.XSHG')).toMatchObject({ prod_name: '沪深300' })
  expect(getSymbolSimpleDetail('000300.NOWHERE')).toEqual({})
})

it('knows the lists that hold a security', () => {
  expect(getCurrStockOptional()).toBe(true)
  expect(getCurrStockOptional({ ...bank, finance_mic: 'XSHE' })).toBe(false)
  expect(getCurrStockOptional({ ...fund, finance_mic: 'OF' })).toBe(true)
  expect(getOptionalGroups().map(({ groupId }) => groupId)).toEqual(['customA', 'customB'])
  expect(getCodeExistGroups(bank)).toEqual([{ groupId: 'customB', groupName: 'B' }])
})

it('reads what some plates hold', async () => {
  expect(await getCodeTableList({ type: 'code', name: 1 })).toEqual({
    marketCodes: ['b'],
    productList: [{ ...member, hq_type_code: '', blockcode: undefined }],
  })
})
