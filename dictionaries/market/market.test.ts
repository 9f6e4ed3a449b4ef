/*
 * Checks the market rules, mostly by tables of a rule's name, an input and the answer. Rules on
 * key texts get the text itself, rules on identities get a record built from a market code. The
 * lookups run on mock functions, whose calls show when an answer was kept and when it was asked
 * for again.
 */
import { describe, expect, it, vi } from 'vitest'
import { comparisonPrice, sharesPerLot } from './comparison'
import { currencyFundTest, indexTest } from './lookups'
import { MARKET_SUFFIX_NAME as market } from './marketSuffixName'

/**
 * Cuts the market off at the first dot and joins the rest again: "NEEQ.D.CCF.BJ" becomes market
 * NEEQ with type "D.CCF.BJ", and "FXCFES" gets an empty type.
 */
const security = (code: string) => {
  const [finance_mic = '', ...type] = code.split('.')
  return { finance_mic, hq_type_code: type.join('.') }
}

describe('tests of a key text', () => {
  it.each([
    // Exchanges whose markets are written otherwise in older keys
    ['IsFutures', 'RB2410.XSGE', true],
    ['IsFutures', 'SR409.XZCE', true],
    ['IsFutures', 'SC2409.XINE', true],
    ['IsFutures', 'CU2409.SHF', true],
    ['IsFutures', 'CAD.3M.S.XLME', true],
    ['IsFutures', 'IO2409-C-3500.CCFX-O', false],
    ['IsFutures', '600000.XSHG', false],
    // Hong Kong shares bought through Shanghai are no Shanghai shares
    ['IsSHSZ', '00700.XHKG-SS', false],
    ['IsSHSZ', '600000.SS', true],
    ['IsForeignCurrency', 'USDCNY.T.FXCFES', true],
    ['IsSHSZStockA', '600000.xshg', true],
    ['IsSHSZStockA', '000001.XSHE', true],
    ['IsSHSZStockA', '080001.XSHE', false],
    ['IsSHSZStockA', '300750.XSHE', false],
    ['IsSHSZIndex', '000300.XSHG', true],
    ['IsSHSZIndex', '003001.XSHG', false],
    ['IsSHSZIndex', '399001.XSHE', true],
    ['IsSHSZIndex', '000001.XSHE', false],
    ['IsSHSZFund', '510300.XSHG', true],
    ['IsSHSZFund', '159915.XSHE', true],
    ['IsSHSZFund', '600000.XSHG', false],
    ['IsFutures', undefined, false],
    ['IsSHSZIndex', '', false],
  ] as const)('%s of %s is %s', (test, key, answer) => {
    // The rows are `as const`, which keeps the names as literal types, so that market can be
    // indexed by them.
    expect(market[test](key)).toBe(answer)
  })
})

describe('tests of an identity', () => {
  it.each([
    ['IsFutures', 'XGFE.FC.LC', true],
    ['IsChinaFuturesV2', 'XGFE.FC.LC', false],
    ['IsDBond', 'NEEQ.D.CCF.BJ', true],
    ['IsDBond', 'XSHG.D.CCF', false],
    ['IsDBond', 'XSHG.DB.REPO', false],
    ['IsDBond', 'XSHG.DB.GBF', true],
    ['IsForeignCurrency', 'FXCFES', true],
    ['IsForeignCurrency', 'RDNQ.FSQ', false],
    ['IsGlobalForeignCurrency', 'RDNQ.FSQ', true],
    ['IsSHSZFund', 'XSHG.EM.ETF', true],
    ['IsFenicsGoodsOptionVolatility', 'XBCMOPV', true],
    ['IsUSA', 'XNAS.ES', true],
  ] as const)('%s of %s is %s', (test, code, answer) => {
    expect(market[test](security(code))).toBe(answer)
  })
})

describe('comparison price', () => {
  // Three different figures, so the expected number tells which field was used: 10 is the previous
  // close, 11 the settlement, 12 the final price.
  const quote = { preclose_px: 10, prev_settlement: 11, business_final_px: 12 }
  // Only the later groups carry a price: 21 in the second is expected for a repo, 22 in the third
  // for a bond. A rate keeps the record's own 12.
  const groups = [{}, { business_final_px: 21 }, { business_final_px: 22 }]

  it.each([
    ['a share', 1010, quote, 10],
    ['a future', 2000, quote, 11],
    ['a future without a settlement', 2080, { ...quote, prev_settlement: 0 }, 10],
    ['an option', 3020, quote, 11],
    ['a custom spread', 2060, quote, 10],
    ['an FX pair', 7060, quote, 12],
    ['an interbank bond', 8010, { ...quote, business_data_grp: groups }, 22],
    ['an interbank rate', 8020, { ...quote, business_data_grp: groups }, 12],
    ['an interbank repo', 8030, { ...quote, business_data_grp: groups }, 21],
  ])('of %s', (_, category, record, price) => {
    expect(comparisonPrice(category, record)).toBe(price)
  })

  it('goes with one share a lot for futures, not for options', () => {
    expect(sharesPerLot(2000, { shares_per_hand: 10 })).toBe(1)
    expect(sharesPerLot(3010, { shares_per_hand: 10 })).toBe(10)
    expect(sharesPerLot(1010, {})).toBe(1)
  })
})

it('limits the price of A shares by board and name', () => {
  expect(market.GetLimitPriceRange('688001.XSHG')).toEqual({ Max: 0.2, Min: -0.2 })
  // A name containing ST lowers the range from 0.1 to 0.05; the STAR share above gets its 0.2
  // without a name.
  expect(market.GetLimitPriceRange('600000.XSHG', '*ST某某')).toEqual({ Max: 0.05, Min: -0.05 })
  expect(market.GetLimitPriceRange('600000.XSHG', '某某')).toEqual({ Max: 0.1, Min: -0.1 })
  expect(market.GetLimitPriceRange('600000.XSHG')).toBeUndefined()
  // IsSHSZStockA refuses 300750, so a name does not help here; 600000 above gives undefined just
  // for lack of one.
  expect(market.GetLimitPriceRange('300750.XSHE', '某某')).toBeUndefined()
})

it('keeps what it found of an index, but asks again for what was not there yet', () => {
  const find = vi.fn<(key: string) => ReturnType<typeof security> | undefined>()
  const isIndex = indexTest(find)
  expect(isIndex('000001.XSHG')).toBe(false)
  find.mockReturnValue(security('XSHG.MRI'))
  expect([isIndex('000001.XSHG'), isIndex('000001.XSHG')]).toEqual([true, true])
  // Three questions made two lookups: the first found nothing and was not kept, the second was,
  // and the third came from the map.
  expect(find).toHaveBeenCalledTimes(2)
  // A given type skips both map and lookup, so the true kept for this key has no effect.
  expect(isIndex('000001.XSHG', 'ESA.M')).toBe(false)
})

describe('money-market funds', () => {
  const fund = { prod_code: '000009', finance_mic: 'OF' }
  const types = (cached: unknown, answer: Promise<unknown>) => ({
    cached: () => cached,
    query: vi.fn(() => answer),
    remember: vi.fn(),
  })

  it('asks only for funds that are not known', async () => {
    // The query would answer 5, which is no money-market type, so true can only come from the
    // cached 1.
    const known = types(1, Promise.resolve(5))
    expect(await currencyFundTest(known)(fund)).toBe(true)
    // The cache would say 1 here as well; the market is compared before it is read.
    expect(await currencyFundTest(known)({ prod_code: '600000', finance_mic: 'XSHG' })).toBe(false)
    expect(known.query).not.toHaveBeenCalled()
  })

  it('remembers an answer and no failure', async () => {
    // A cached 0 is falsy and counts as not known, so the query runs and its 2 decides.
    const asked = types(0, Promise.resolve(2))
    expect(await currencyFundTest(asked)(fund)).toBe(true)
    expect(asked.remember).toHaveBeenCalledWith('000009.OF', 2)
    // The rejection is caught inside the tested function: the caller gets false, and with nothing
    // remembered a later call can ask again.
    const failing = types(undefined, Promise.reject(new Error('offline')))
    expect(await currencyFundTest(failing)(fund)).toBe(false)
    expect(failing.remember).not.toHaveBeenCalled()
  })
})
