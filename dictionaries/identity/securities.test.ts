/*
 * Checks the identity helpers against literal inputs and results: categories, written codes and
 * names, keys, market captions, sector hiding and flags. The cases share no state, so they can run
 * in any order. Many rows build their input with `security`. Expected categories come from the
 * market tables, so a change there can show up here too.
 */
import { describe, expect, it } from 'vitest'
import { findStockCategory, findStockFields } from './category'
import { formatProdCode, formatProdName } from './display'
import { getGilCode } from './fundamentals'
import { changeSymbolSuffix } from './legacySuffix'
import { getMarketName, getMarketNameByCode } from './marketNames'
import { getStockCodeKey, hideRelatedPlateRightMenu, isStockExist, splitKey } from './securities'
import { handleSpecialMarker, hasFlag, isConvertibleBonds, SecurityFlag } from './specialMarker'

/**
 * With no type given it is '', so the market alone decides, as for a security whose type is not
 * known yet.
 */
const security = (prod_code: string, finance_mic: string, hq_type_code = '') => ({
  prod_code,
  finance_mic,
  hq_type_code,
})

describe('the category of a market code', () => {
  it('is the first one that holds it, or the given one', () => {
    expect(findStockCategory('CCFX')).toBe(2000)
    expect(findStockCategory('XSHE.ESA.GEM')).toBe(1020)
    // No table holds "?", so the fallback is returned: Shanghai shares by default, and a given 0
    // as it is.
    expect([findStockCategory('?'), findStockCategory('?', 0)]).toEqual([1010, 0])
  })

  it('finds its fields', () => {
    // The set whose category is a text has to be passed over, and XNYS, served by neither set,
    // gets an empty list.
    const sets = [
      { category: { value: 'optional' }, fields: ['a'] },
      { category: { value: [2000, 2010] }, fields: ['b'] },
    ]
    expect(findStockFields('CCFX', sets)).toEqual(['b'])
    expect(findStockFields('XNYS', sets)).toEqual([])
  })
})

it.each([
  ['a share', security('600000', 'XSHG', 'ESA.M'), '600000'],
  ['an interbank bond', security('CN210205.T', 'BONDCFES', 'FBR'), '210205'],
  ['the same, its type unknown', security('CN210205.T', 'BONDCFES'), '210205'],
  ['international FX', security('USDCNH.ZIVE', 'RDNQ', 'FSQ'), 'USDCNH'],
  ['interbank FX', security('USDCNY.T', 'FXCFES', 'FSRC'), 'USDCNY'],
  ['the same, its type unknown', security('USDCNY.CPR', 'FXCFES'), 'USDCNY'],
])('writes the code of %s', (_, identity, code) => {
  expect(formatProdCode(identity)).toBe(code)
})

it('writes the name of international FX without its kind', () => {
  const name = { prod_name: '美元离岸人民币即期报价' }
  expect(formatProdName({ ...security('USDCNH.ZIVE', 'RDNQ', 'FSQ'), ...name })).toBe(
    '美元离岸人民币',
  )
  expect(formatProdName({ ...security('USDCNY.T', 'FXCFES', 'FSRC'), ...name })).toBe(
    name.prod_name,
  )
})

it('reads an identity from prefixed fields and finds it in a list', () => {
  const record = { b_prod_code: '600000', b_finance_mic: 'XSHG', b_hq_type_code: 'ESA.M' }
  const key = getStockCodeKey(record, 'b_')
  expect(key).toMatchObject({ prod_code: '600000', display_prod_code: '600000' })
  // Both entries have the same code; the market decides, so the second one, index 1, is the match.
  expect(isStockExist([security('600000', 'XSHE'), security('600000', 'XSHG')], key)).toBe(1)
  expect(isStockExist([], key)).toBe(-1)
  expect(splitKey('USDCNY.T.FXCFES')).toEqual({ prod_code: 'USDCNY.T', finance_mic: 'FXCFES' })
})

it.each([
  ['XSHE.ESB', '深B'],
  ['XSGE-O', '期权'],
  ['XSHG.MRI', '指数'],
  ['XSHG.D', '债券'],
  ['XSHG.EM.ETF', '基金'],
  ['', '沪A'],
])('names the market %s', (code, name) => {
  expect(getMarketNameByCode(code)).toBe(name)
})

it('names a category by its most exact entry', () => {
  // 201 with OF finds neither "201OF" nor "201" and takes "2*OF"; 999 falls to "9*"; "012" has no
  // family "0*" and gets the default.
  const named = [['101', 'XSHE'], [516, 'XSHG'], [201, 'OF'], [999], ['012']] as const
  expect(named.map(([category, exchange]) => getMarketName(category, exchange))).toEqual([
    '深A主板',
    '可转债',
    '场外基金',
    '权证',
    '其他',
  ])
})

it.each([
  ['600000.xshg', '600000.SS'],
  ['IF2403.CCFX-O', 'IF2403.CFFE-O'],
  ['USDCNY.FXCFES', 'USDCNY.FX'],
  ['1.VEPUFX', '1.VEPUFX'],
])('keys ex-rights of %s as %s', (key, legacy) => {
  expect(changeSymbolSuffix(key)).toBe(legacy)
})

it('names markets as the fundamentals do', () => {
  // EU is decided before the map is read; a market that the map lacks gives back its whole code.
  expect(['XSHG.EU', 'XSHG.ESA.M', 'ABC.D'].map(getGilCode)).toEqual(['OF', 'SH', 'ABC.D'])
})

it.each([
  ['a share', security('1', 'XSHE', 'ESA.M'), false],
  ['a future', security('1', 'XSGE', 'FC.METAL'), false],
  ['a Beijing index', security('1', 'NEEQ', 'MRI'), true],
  ['a Hong Kong share', security('1', 'XHKG-M', 'ES'), false],
  ['a Hong Kong warrant', security('1', 'XHKG-M', 'RW.DW.PUT'), true],
  ['FX', security('1', 'FXCFES', 'FSRC'), true],
])('hides the related sectors of %s: %s', (_, identity, isHidden) => {
  expect(hideRelatedPlateRightMenu(identity)).toBe(isHidden)
})

it.each([
  ['XSHG', 'MRI', true],
  ['XSHE', 'ESB', true],
  ['XBHS', 'HY', true],
  ['XSHG', 'ESA.M', false],
  ['CCFX', 'FI.IF', false],
])('with native quotes the sectors of %s.%s are hidden: %s', (market, type, isHidden) => {
  // XBHS is matched by its market alone, XSHG.MRI together with its type; a future is answered
  // before that list is read.
  expect(hideRelatedPlateRightMenu(security('1', market, type), true)).toBe(isHidden)
})

describe('security flags', () => {
  it('become letters, some in one market only', () => {
    // 4 gives R, 16 gives T, and 262144 gives G1 in XSHG.KSH only.
    expect(handleSpecialMarker(4 + 16 + 262144, 'XSHG.KSH')).toEqual(['R', 'T', 'G1'])
    expect(handleSpecialMarker(4 + 16 + 262144, 'XSHG.ESA.M')).toEqual(['R', 'T'])
    expect(handleSpecialMarker(undefined)).toEqual([])
  })

  it('are read beyond 53 bits', () => {
    // The long text is 2^64 - 1, which a number would round; it has bit 46 set. "x" and NaN count
    // as no flags.
    expect([2 ** 46, 2 ** 45, '18446744073709551615', 'x', NaN].map(isConvertibleBonds)).toEqual([
      true,
      false,
      true,
      false,
      false,
    ])
    // Bit operators on numbers keep 32 bits and would lose bit 33.
    expect(hasFlag(2 ** 33 + 1, SecurityFlag.NightTrading)).toBe(true)
  })
})
