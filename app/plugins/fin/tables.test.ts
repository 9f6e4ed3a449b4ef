/*
 * Checks how replies become market tables: markets, names and search keys of securities, types by
 * market code, the groups of markets, and the way a table is cut into pieces and put together
 * again. Small replies written by hand go through the real readers, without mocks.
 */
import { expect, test } from 'vitest'
import { dividePieces, readPiece } from '@/dictionaries/market/tablePieces'
import { searchKeys } from '@/dictionaries/identity/searchKeys'
import { groupsOf, marketGroups } from './groups'
import { readDetail, readSummaries } from './tables'

const product = (prod_code: string, prod_name: string, hq_type_code: string) => ({
  prod_code,
  prod_name,
  hq_type_code,
})

test('a security gets its market and its search keys', () => {
  const reply = {
    data: {
      market_detail_prod_grp: [
        product('600519', '贵州茅台', 'ESA.M'),
        product('USDCNY', '美元即期报价即期报价', 'ESA.M'),
      ],
    },
  }
  // The suffix stands twice in the second name and goes once, so "美元即期报价" remains.
  expect(readDetail('XSHG', reply)!.products).toMatchObject([
    { prod_code: '600519', finance_mic: 'XSHG', jp: ['gzmt'] },
    { prod_name: '美元即期报价' },
  ])
  // The part after the dot names a table of the market, not another market.
  expect(readDetail('BONDCFES.FBR', reply)!.products![0]!.finance_mic).toBe('BONDCFES')
})

test.each([{}, [], null, 'busy'])('%j is no table of a market', (data) => {
  expect(readDetail('XSHG', { data })).toBeUndefined()
})

test('types are filed under their market code', () => {
  // The precision arrives as text and is expected back as a number.
  const type = { hq_type_code: 'ESA.M', px_precision: '2' }
  const reply = { data: { finance_mic_grp: [{ finance_mic: 'XSHG', type_grp: [type] }] } }
  expect(readSummaries(reply).XSHG?.type_grp['XSHG.ESA.M']).toMatchObject({
    market_code: 'XSHG.ESA.M',
    px_precision: 2,
  })
})

test('every reading of a name is a key, but no name has thousands of them', () => {
  // With two readings for each of forty characters, the full set would be 2 to the power of 40
  // keys.
  const [chongqing, endless] = searchKeys(['重庆', '重'.repeat(40)])
  expect(chongqing).toEqual(expect.arrayContaining(['zq', 'cq']))
  expect(endless!.length).toBeLessThanOrEqual(64)
})

test('the bond market stands for its six parts, an unknown one for nothing', () => {
  expect(marketGroups.flat()).toHaveLength(79)
  expect(groupsOf(['BONDCFES'])[0]).toHaveLength(6)
  expect(groupsOf(['HK2ML'])).toEqual([['HK2ML']])
  expect(groupsOf(['NOWHERE'])).toEqual([])
})

test('a table comes out of its pieces as it went in', () => {
  // Enough rows for more than two pieces. Names repeat after seven rows, and rows whose index
  // divides by three have no keys, so a missing member has to survive the trip as well.
  const products = Array.from({ length: 4_001 }, (_, i) => ({
    ...product(String(i), `名称 ${i % 7}`, 'ESA.M'),
    finance_mic: 'XSHG',
    ...(i % 3 && { jp: ['m'] }),
  }))
  const table = { finance_name: '上海', hq_market_date: 20261223 }
  const pieces = dividePieces({ ...table, products })
  expect(pieces.length).toBeGreaterThan(2)
  expect(pieces[0]!.table).toEqual(table)
  expect(pieces.flatMap(readPiece)).toEqual(products)
  // A table without rows must also be readable and give no rows back.
  expect(dividePieces({ products: [] }).flatMap(readPiece)).toEqual([])
})
