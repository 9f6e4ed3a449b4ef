/*
 * Checks which security or sector a search puts first and how a found row ends, against one
 * stopped market that most cases share. A securities reply is a single string, rows joined by ";"
 * and fields by ",", so the cases split it: the name is the second field, and the last three are
 * the code with its exchange, the exchange, and the name of the category.
 */
import { expect, it } from 'vitest'
import { stoppedMarket } from '../testing/market'
import { searchPlates } from './plates'
import { searchSecurities } from './search'

const { source } = stoppedMarket({ date: 20261225 })

it.each([
  ['gzmt', '贵州茅台'],
  ['600519.sh', '贵州茅台'],
  ['600519.XSHG', '贵州茅台'],
  // Shares of companies begin like these goods, too.
  ['cu', '沪铜主力合约'],
  ['m', '豆粕主力合约'],
  ['700', '腾讯控股'],
  ['usdcny.t', '美元对人民币外汇即期行情'],
])('finds "%s" first of all', (key, name) => {
  const [first = ''] = searchSecurities(source, { key }).data.split(';')
  expect(first.split(',')[1]).toBe(name)
})

it('finds the same first, whichever markets were opened before', () => {
  // Both markets are made anew, so that the read below is the only difference between them when
  // the two whole replies are compared.
  const [fresh, used] = [stoppedMarket({ date: 20261225 }), stoppedMarket({ date: 20261225 })]
  used.read('EURUSD.ZIVE.RDNQ')
  const find = (at: typeof fresh) => searchSecurities(at.source, { key: 'EURUSD' }).data
  expect(find(used)).toBe(find(fresh))
})

it('lists an open-end fund apart from the market that estimates it', () => {
  const [found = ''] = searchSecurities(source, { key: '000001.OF' }).data.split(';')
  expect(found.split(',').slice(-3)).toEqual(['000001.OF', 'OF', '场外基金'])
})

it.each([
  ['yh', '银行'],
  ['cq', '重庆'],
])('finds by "%s" the sector of %s first', (KeyWord, name) => {
  const [found] = searchPlates(source, { KeyWord }) as { platename: string }[]
  expect(found!.platename).toBe(name)
})

it.each([
  ['000300.SH', '股票指数'],
  ['000092.SH', '基金指数'],
  ['000139.SH', '债券指数'],
])('says what the index %s is made of', (key, kind) => {
  const [found = ''] = searchSecurities(source, { key }).data.split(';')
  expect(found.split(',').at(-1)).toBe(kind)
})
