/*
 * Checks how raw rows become plates and securities, and how the plate tree answers once loaded.
 * The rows are the awkward ones: markets that are missing or written as the text "null", and ids
 * that come now as numbers, now as texts.
 */
import { expect, test } from 'vitest'
import { PlateTree } from './plateTree'
import { hasCode, toPlateInfo, toSecurityInfo } from './records'
import { readSearchRow } from './search'

// The first two rows differ only in crossmarket, and only the one with 1 can be sorted. Without
// hsmarket the block code stays empty.
test.each([
  [{ blockcode: 'X1', hsmarket: 'VEPUHS', crossmarket: 1 }, 'X1.VEPUHS', true],
  [{ blockcode: 'X1', hsmarket: 'VEPUHS', crossmarket: 2 }, 'X1.VEPUHS', false],
  [{ blockcode: 'X1', crossmarket: 1 }, '', false],
])('%j can be ranked as a block only with its market', (row, blockcode, isAbleSort) => {
  expect(toPlateInfo({ platecode: '1104', name: '板块', ...row })).toMatchObject({
    sectornum: 1104,
    prod_name: '板块',
    blockcode,
    isAbleSort,
  })
})

test('a security without a quote market keeps the code of the vendor', () => {
  // The market is the text "null", not a missing value, so the market and hscode are taken from
  // gilcode.
  const row = { innercode: 1, secucode: '000001', secuabbr: '', gilcode: '000001.SH', hscode: '' }
  expect(toSecurityInfo({ ...row, hsexchangecode: 'null' })).toMatchObject({
    hscode: '000001.SH',
    finance_mic: 'SH',
    prod_code: '000001',
  })
})

// The third row names a quote market but has no hscode, and its gilcode does not make up for that;
// in the second, the "null" market lets gilcode count.
test.each([
  [{ hsexchangecode: 'XSHG', hscode: '600519.XSHG' }, true],
  [{ hsexchangecode: 'null', secucode: '000001', gilcode: '000001.SH' }, true],
  [{ hsexchangecode: 'XSHG', secucode: '600519', gilcode: '600519.SH' }, false],
  [{ secucode: '600519' }, false],
  [null, false],
])('of a list, %j can be shown: %s', (row, isShown) => expect(hasCode(row)).toBe(isShown))

test('a search row without its market takes it from the quote code', () => {
  const row = '-,贵州茅台,600519,600519.SH,1055,101,106,83,600519.XSHG,,沪深A股'
  expect(readSearchRow(row)).toMatchObject({
    prod_code: '600519',
    finance_mic: 'XSHG',
    secuid: '1055',
    categroyName: '沪深A股',
  })
})

test('the loaded tree answers like a server: all ids, numbers and texts alike', () => {
  const plate = (platecode: string, parentplatecode: string | number) =>
    toPlateInfo({ platecode, parentplatecode, name: platecode })
  const tree = new PlateTree([plate('19', 0), plate('1901', '19'), plate('1902', '19')])
  // The field is found in lower case, and the value is a list parted by blanks: "not" drops 1901
  // and leaves 1902.
  const filter = { FilterType: 'not', Condition: { Field: 'PlateCode', Value: '1901 1905' } }
  expect(tree.childrenOf(['19'], [filter]).map(({ sectornum }) => sectornum)).toEqual([1902])
  expect(tree.childrenOf([0]).map(({ sectornum }) => sectornum)).toEqual([19])
  expect(tree.find([1901, '1902'])).toHaveLength(2)
  // An empty id is what an unknown plate name turns into, so it must match neither a plate nor the
  // first level.
  expect([...tree.find(['']), ...tree.childrenOf([''])]).toEqual([])
})
