/*
 * Runs the local code-table model over small market lists held in memory, with the quote request,
 * the summary cache and the database queries replaced by stubs. The dictionaries of plates are not
 * mocked, so the expected names and codes rest on their contents. Questions by name, by id and by
 * text go through the same model and share the stubs `codes` and `queries`.
 */
import { expect, it, vi } from 'vitest'
import { plateNames } from '@/dictionaries/codes/plates'
import { LocalCodeTableModal as local } from './localCodeTable'

/**
 * The mock factories run before the imports, so what they read must be hoisted as well. The codes
 * stand out of order, and 160000 is in both fund markets, to give the sorting and the keys
 * something to tell apart.
 */
const { codes, queries } = vi.hoisted(() => ({
  codes: {
    'XBHS.HY': ['880302', '880301'],
    'XSHE.ESA.GEM': ['300750', '300059'],
    'XSHG.EU': ['519000', '160000'],
    'XSHE.EU': ['160000'],
  } as Record<string, string[]>,
  queries: { GetSecurityByHsCode: vi.fn(), GetIndexConstituentStock: vi.fn() },
}))

vi.mock('@/app_shell/flags', async (flags) => ({ ...(await flags()), ifInitDbCodeTable: true }))
vi.mock('../../requests/members', () => ({
  // The part before the first dot becomes the finance_mic, so 160000 of XSHG.EU and 160000 of
  // XSHE.EU are two securities. A market that `codes` lacks has no products.
  productsOfMarkets: async (marketCodes: string[]) =>
    marketCodes.flatMap((market) =>
      (codes[market] ?? []).map((prod_code) => ({ prod_code, finance_mic: market.split('.')[0] })),
    ),
}))
vi.mock('../../requests/quote', () => ({
  queryInAddress: async () => ({ code: '200', data: { rows: [{ secucode: 'R' }] } }),
}))
vi.mock('@/app_shell/zuf', () => {
  // Undefined for a market that `codes` lacks, which makes subtreeOf reject XBHS.GN below.
  const getMarketSummary = (market_code: string) =>
    codes[market_code] && { market_code, hq_type_name: '行业' }
  return {
    zuf: fakeZuf({
      api: { fin: { cache: { getMarketSummary } }, pluginFin: { codeTableQueries: queries } },
    }),
  }
})

const names = (plates: { prod_name: string }[]) =>
  plates.map(({ prod_name }) => prod_name).join(' ')
const keys = (securities: { hscode: string }[]) => securities.map(({ hscode }) => hscode)

// Only the number 0 asks for the top of the tree. The text '14' finds a plate, the number 14 finds
// none because ids are compared strictly, and [14] holds no list of markets.
it.each([
  [0, '沪深 创业板 科创板 北交所 股转(新三板) 港股 期货'],
  ['14', '香港主板 创业板 指数'],
  [14, ''],
  [[14], ''],
  ['1101006', ''],
])('answers the children of %j', async (id, children) => {
  expect(names(await local.getPlateChildById(id))).toBe(children)
})

it('takes the products of a market of plates for plates', async () => {
  const children = [
    { blockcode: '880301.XBHS', isAbleSort: true },
    { blockcode: '880302.XBHS', isAbleSort: true },
  ]
  expect(await local.getPlateChildByName(plateNames.hangYe)).toMatchObject(children)
  expect(await local.getPlateAllChildByName(plateNames.hangYe)).toMatchObject([
    { prod_name: '行业', blockcode: 'XBHS.HY', children },
  ])
  await expect(local.getPlateAllChildByName(plateNames.gaiNian)).rejects.toThrow('XBHS.GN')
})

it.each([
  ['quanBuAGu', 'X00001.XI.VEPUHS'],
  ['zhengJianHui', 'XBHS.ZJHHY'],
  ['hGu', 'X06969.XI.VEPUHK'],
  ['shangNengYuan', 'XINE'],
  ['chuangYeBan', 'XSHE.ESA.GEM'],
  ['shangQiSuo', 'XSGE'],
  ['shangZhengJiJin', 'XSHG.EU'],
] as const)('names the block of %s', async (name, block) => {
  expect(await local.getBlockCodeByName(plateNames[name])).toEqual([block])
})

// The first two names have no list of markets, so blockCodeOf throws. The third has an id,
// 1302001, but no plate in the tree.
it('fails for what no list of markets and no local plate stands for', async () => {
  await expect(local.getBlockCodeByName(plateNames.shenWan)).rejects.toThrow('No market')
  await expect(local.getBlockCodeByName(plateNames.qiQuan)).rejects.toThrow('No market')
  await expect(local.getPlateInfoProductsByName(plateNames.guoZhai)).rejects.toThrow('1302001')
})

// Products are keyed by code and market, so both 160000 stay. The sort is stable and compares
// codes alone, so these two keep the order in which their markets were read.
it('lists securities by code, each once, and equal codes of two markets both', async () => {
  const ofChiNext = await local.getPlateProductsByName(plateNames.chuangYeBan)
  expect(keys(ofChiNext)).toEqual(['300059.XSHE', '300750.XSHE'])
  const funds = await local.getPlateProductsById(['1-4', '1211003'])
  expect(keys(funds)).toEqual(['160000.XSHG', '160000.XSHE', '519000.XSHG'])
})

it('finds plates by a text, a name and a part of their name', async () => {
  expect(await local.getPlateInfoById('7-2')).toMatchObject([
    { category: 6, parentsectornum: '18', marketCodes: ['XSGE'], isHascomponents: true },
  ])
  expect(await local.getPlateInfoById(1804)).toEqual([])
  expect(names(await local.getPlateInfoByName([5, 52, 65, 66, 67, 16, 17, 8, 54]))).toBe(
    '全部A股 上证A股 上证B股 深证A股 深证B股 上证基金 深证基金 创业板 科创板',
  )
  // Name 41 has no plate in the tree and leaves undefined at its index, so the second entry still
  // belongs to name 5.
  expect(await local.getPlateInfoByName([41, 5])).toMatchObject([undefined, { blockcode: '' }])
  // The top plate 期货 contains the text too, but it has children and is passed over.
  expect(names(await local.getSectorByName('期货'))).toBe('中金期货')
  const families = await local.getOtherIndexPlateChildByName(plateNames.guoZhengGuPiaoZhiShu)
  expect(families.slice(4, 6)).toMatchObject([{ isAbleSort: true }, { isAbleSort: false }])
})

const row = (tradingcode: string, gilcode = `${tradingcode}.SH`) => ({
  tradingcode,
  gilcode,
  hscode: `${tradingcode}.XSHG`,
  hsexchangecode: 'XSHG',
})

it("asks the database for vendor's codes, and the report or the database for an index's members", async () => {
  queries.GetSecurityByHsCode.mockResolvedValue([row('000300')])
  expect(await local.getGilcodeByHscode(['000300.XSHG', '000011.OF'])).toMatchObject([
    { gilcode: '000300.SH' },
  ])
  // The key 000011.OF is asked for under its quote market, as tableKeyOf rewrites it.
  expect(queries.GetSecurityByHsCode).toHaveBeenCalledWith(['000300.XSHG', '000011.QPLRVT'])
  expect(await local.getIndexConstituentStock('000300.XSHG')).toMatchObject([{ prod_code: 'R' }])

  // This index has a sector number, so no lookup by hscode comes first. The members are sorted,
  // and the repeated '2' stays.
  queries.GetIndexConstituentStock.mockResolvedValue([row('2'), row('1'), row('2')])
  const members = await local.getIndexConstituentStock('HSI.XHKG-I')
  expect(members.map(({ prod_code }) => prod_code)).toEqual(['1', '2', '2'])
  expect(queries.GetIndexConstituentStock).toHaveBeenCalledWith('HSI.XHKG-I', 1405001)
})
