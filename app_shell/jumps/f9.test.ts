/*
 * Checks which securities have in-depth material, which page fits their categories and exchange,
 * and when the code table is asked for these. The look-up is a mock, so a test can also prove that
 * it was not called.
 */
import { expect, it, vi } from 'vitest'
import type { StockCodeKey } from '@/contract/security'

const getGilcodeByHscode = vi.fn()
vi.mock('../zuf', () => ({ zuf: fakeZuf({ api: { fin: { plate: { getGilcodeByHscode } } } }) }))

/**
 * Imported only now, since loading f9 runs the mock's factory, which needs `getGilcodeByHscode` to
 * exist.
 */
const { f9Page, getGilCodeMap, showF9 } = await import('./f9')

const security = (prod_code: string, finance_mic: string, hq_type_code: string): StockCodeKey => ({
  prod_code,
  finance_mic,
  hq_type_code,
})

// The warrant is refused by its whole market and type, the US share and the user's own index by
// how theirs begins. For SCD the last month without material is 2510, so 2511 has some.
it.each([
  ['a share', security('600000', 'XSHG', 'ESA.M'), true],
  ['a US share', security('AAPL', 'XNAS', 'ES'), false],
  ['a warrant', security('13668', 'XHKG-M', 'RW.DW.CALL'), false],
  ["a user's own index", security('7542794941051699200', 'XUDQ-I', 'MRI'), false],
  ['a metal month without any', security('SCD.2510.I', 'XLME', 'FC.SN.I'), false],
  ['the month after', security('SCD.2511.I', 'XLME', 'FC.SN.I'), true],
])('knows whether there is material on %s', (_, identity, isShown) => {
  expect(showF9(identity)).toBe(isShown)
})

// Categories may come as strings. Exchange 99 fits no row for shares and falls through to the last
// row, which fits everything.
it.each([
  [110000, 110001, 83, 'JYF9', 'MBQ1000200'],
  ['120000', '120001', '72', 'HKF9', 'MBQ1000210'],
  [110000, 110001, 99, '', 'MBQ1000200'],
  [210000, 210016, 83, 'BONDF9Convertible', 'MBQ1000242'],
  [210000, 210005, 83, 'BONDF9', 'MBQ1000240'],
  [510000, 510006, 20, '', 'MBQ1000860'],
  [undefined, undefined, undefined, '', 'MBQ1000200'],
])('shows %s, %s of exchange %s on the page %s', (one, two, exchange, categoryCode, funcID) => {
  expect(f9Page(one, two, exchange)).toEqual({ categoryCode, funcID })
})

it('asks only for what a record does not say itself', async () => {
  const bank = security('600000', 'XSHG', 'ESA.M')
  const mapping = { gilcode: '600000.SH', secucategoryone: 110000, secucategorytwo: 110001 }
  const page = {
    marketCode: 'SH',
    categoryCode: 'JYF9',
    funcID: 'MBQ1000200',
    gilCode: '600000.SH',
  }
  expect(await getGilCodeMap({ ...bank, ...mapping, exchangecode: 83 } as never)).toEqual(page)
  expect(getGilcodeByHscode).not.toHaveBeenCalled()

  getGilcodeByHscode.mockResolvedValueOnce([{ ...mapping, secuMarket: 83 }])
  expect(await getGilCodeMap(bank)).toEqual(page)
  // An empty answer is no error: the fields come back empty and `gilCode` is left out.
  getGilcodeByHscode.mockResolvedValueOnce([])
  expect(await getGilCodeMap(bank)).toEqual({ categoryCode: '', marketCode: '', funcID: '' })
})
