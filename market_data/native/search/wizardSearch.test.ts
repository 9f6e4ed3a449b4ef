/*
 * Checks the search from the market ranks up to the finished items, without a worker. Most
 * searches share one wizard, filled once with a small list in which codes, names and initials
 * overlap on purpose. Tests that need other lists create a search of their own, as an init would
 * replace the shared ones.
 */
import { expect, it } from 'vitest'
import type { MarketProduct } from '@/contract/services/fin'
import { marketRank } from './marketOrder'
import type { ShortcutRecord } from './messages'
import { createWizardSearch } from './wizardSearch'

function product(prod_code: string, marketCode: string, prod_name: string, ...jp: string[]) {
  // Splits at the first dot: XSHG.ESA.M gives the market XSHG and the type ESA.M.
  const [finance_mic, ...type] = marketCode.split('.')
  // Without initials the field is left out altogether, so the search also meets products that have
  // no jp.
  const initials = jp.length ? { jp } : {}
  return {
    prod_code,
    finance_mic,
    hq_type_code: type.join('.'),
    prod_name,
    ...initials,
  } as MarketProduct
}

const productDatas = [
  product('000001', 'XSHG.MRI', '上证指数', 'szzs'),
  product('600001', 'XSHG.ESA.M', '长 城', 'z c', 'c c'),
  product('000010', 'XSHE.ESA.M', '万科Ａ-U', 'wkＡ-U'),
  product('000001', 'XSHE.ESA.M', '平安银行', 'payx', 'payh'),
  product('01810', 'XHKG-M.ES', '小米集团-W', 'xmjt-W'),
  product('200012', 'XSHE.ESB', '南玻B', 'nbB'),
  product('830799', 'NEEQ.LXJJ', '艾融软件'),
  product('430017', 'NEEQ.ES', '星昊软件'),
  product('IBM', 'XNYS.ES', 'IBM公司'),
  product('TCL', 'XNAS.ES', '科技'),
  product('000100', 'XSHE.ESA.M', 'TCL科技'),
  product('000200', 'XSHE.ESA.M', '天成龙', 'tcl'),
]
const shortcutsDatas: ShortcutRecord[] = [
  { prod_code: '600', prod_name: '涨幅排名', type: 'shortcuts', jp: ['zfpm'] },
]

const wizard = createWizardSearch()
wizard.init({ type: 'init', productDatas, shortcutsDatas })

/**
 * Fields in "more" replace the defaults, and "on" chooses another search than the shared one.
 */
const search = (data: string, more = {}, on = wizard) =>
  on.search({ type: 'search', id: 1, data, count: 9, shortcuts: true, filterMarket: [], ...more })

// Several rows fit a short and a long beginning at once, and the longer must win. RDNQ.X fits none
// and gets the rank for unlisted markets.
it.each([
  ['XSHG.MRI', 4],
  ['XSHE.MRI', 5],
  ['XSHG.M.X', 13],
  ['CCFX-O.O', 19],
  ['CCFX.FI', 17],
  ['GL-N225.N225', 22],
  ['FXCFES.FSRX', 23],
  ['RDNQ.X', 25],
])('ranks %s as %i', (marketCode, rank) => expect(marketRank(marketCode)).toBe(rank))

// The order shows which rule weighs more. For "tcl", the initials of 天成龙 and the code TCL are
// whole matches and come first, by rank 1 and 16; TCL科技 has rank 1 too, but holds the key only as
// a part of its name. For "001", the codes ending in it precede 000010, and the count of 3 cuts
// off the rest.
it.each<[string, object, string[]]>([
  ['000001', {}, ['平安银行 深A', '上证指数 指数']],
  ['001', { count: 3 }, ['平安银行 深A', '长城 沪A', '万科Ａ-U 深A']],
  ['600', {}, ['涨幅排名 快捷键', '长城 沪A']],
  ['600', { shortcuts: false }, ['长城 沪A']],
  ['600', { filterMarket: ['快捷键'] }, ['长城 沪A']],
  ['软件', {}, ['星昊软件 新三板', '艾融软件 北证']],
  ['软件', { filterMarket: ['新三板'] }, ['艾融软件 北证']],
  ['NB', {}, ['南玻B 深B']],
  ['cc', {}, ['长城 沪A']],
  ['tcl', {}, ['天成龙 深A', '科技 美股', 'TCL科技 深A']],
  ['ＴＣＬ', {}, ['天成龙 深A']],
])('finds "%s" with %j', (key, more, found) => {
  const items = search(key, more) as { prod_name?: string; categroyName?: string }[]
  expect(items.map((item) => `${item.prod_name} ${item.categroyName}`)).toEqual(found)
})

// The numbers are level, market rank, priority and fuzzy. IBM equals the code, yet its level is 2,
// because the name IBM公司 fits as well and decides on wholeness; the priority of 4 still comes from
// the code. The initials of 小米集团-W lose their suffix, so "xmjt" is whole.
it.each([
  ['xmjt', [1, 3, 3, 1]],
  ['wka', [2, 1, 3, 1]],
  ['ayh', [2, 1, 3, 2]],
  ['IBM', [2, 16, 4, 1]],
  ['银行', [2, 1, 2, 2]],
  ['810', [2, 3, 1, 1]],
])(
  'tells how well "%s" fits',
  (key, [sortMatchNum, sortMarketNum, sortPriorityNum, sortFuzzyNum]) =>
    expect(search(key)).toMatchObject([
      { sortMatchNum, sortMarketNum, sortPriorityNum, sortFuzzyNum },
    ]),
)

// CCFX.FF.INDEX fits none of the search's own label patterns, so its label comes from the shared
// market names.
it.each([
  ['XSHG.D.CCF', '债券'],
  ['GL-NZLD.NZLD', '指数'],
  ['FXCFES.RBD', '外汇'],
  ['MMCFES.CCD', '利率'],
  ['XNYM.FC.CL', '期货'],
  ['CCFX-O.O.IO', '期权'],
  ['CCFX.FF.INDEX', '期货'],
])('labels what it finds in %s as %s', (marketCode, categroyName) => {
  const own = createWizardSearch()
  own.init({ type: 'init', productDatas: [product('X1', marketCode, '')] })
  expect(search('X1', {}, own)).toMatchObject([{ categroyName }])
})

// With an empty type the market code is "OF.", and its dot is what the pattern for the fund label
// needs.
it('names an open-end fund by its own market, so that it opens as a fund', () => {
  const own = createWizardSearch()
  own.init({ type: 'init', productDatas: [product('000011', 'QPLRVT.QPLRVT', '华夏大盘')] })
  expect(search('000011', {}, own)).toMatchObject([
    { finance_mic: 'OF', hq_type_code: '', categroyName: '基金' },
  ])
})

it('searches the former lists until the new ones have come whole', () => {
  const own = createWizardSearch()
  own.init({ type: 'init', productDatas: [productDatas[0]!], shortcutsDatas })
  own.init({ type: 'init', productDatas: [productDatas[1]!], hasMore: true })
  const codes = () => search('0', {}, own).map(({ prod_code }) => prod_code)
  expect(codes()).toEqual(['600', '000001'])
  // This closing message brings no hot keys, which empties their list: 600 is gone from the next
  // answer.
  own.init({ type: 'init', productDatas: [productDatas[4]!] })
  expect(codes()).toEqual(['600001', '01810'])
})
