/*
 * Compares the component library's tables with the host's: their sizes, order, captions and the
 * entries that differ. Tables are functions, so the tests call them and read the results. The
 * exact counts depend on the host's tables as well, so a change there can fail here.
 */
import { expect, it } from 'vitest'
import { createQuoteTables } from '../quoteTables'
import { createComponentQuoteTables } from './componentQuoteTables'

const library = createComponentQuoteTables(() => false)
const host = createQuoteTables(() => false)

it("has 18 tables, each made once, and leaves the host's as they are", () => {
  const written = () => JSON.stringify(Object.values(host).map((table) => table()))
  // Has to be written before the library's tables are called, since calling them is what runs the
  // changes.
  const before = written()
  expect(Object.keys(library)).toHaveLength(18)
  for (const table of Object.values(library)) expect(table()).toBe(table())
  expect(written()).toBe(before)
})

it('knows 180 fields, some of them written otherwise', () => {
  const fields = library.snapshot()
  expect(fields.size).toBe(180)
  // A map keeps the order of insertion, so this pins which field comes last.
  expect([...fields.keys()].at(-1)).toBe('last_px_ytm')
  const unknown = ['prev_preclose_px', 'premium_rate', 'buy_price_2', 'wavg_ytm', 'call_put_rate']
  expect(unknown.filter((field) => fields.has(field))).toEqual([])
  // Strict equality also rejects further members, even undefined ones.
  expect(fields.get('settlement')).toStrictEqual({ id: 'SettlementPrice', name: '结算价' })
  expect(fields.get('sell_size')).toMatchObject({ valueBrushType: '3', precision: 0 })
  expect(fields.get('dyn_pb_rate')).not.toHaveProperty('precision')
  expect(fields.get('last_px')).toEqual(host.snapshot().get('last_px'))
})

it.each([
  [
    2080,
    '现价 今开 涨跌 最高 涨幅 最低 振幅 均价 结算 昨结 总量 金额 持仓 日增仓 涨停 跌停 外盘 内盘',
  ],
  [3010, '现价 今开 涨跌 最高 涨幅 最低 结算 昨结 总量 总额 持仓 仓差 涨停 跌停'],
  [6030, '最新 开盘 涨跌 最高 涨幅 最低 量比 振幅 总量 上涨 金额 平盘 换手 下跌'],
  [7010, '最新 点差 涨跌PIP 最高 涨幅 最低 开盘 上末笔'],
  [8000, '最新 开盘 涨跌 最高 涨幅 最低 金额 昨收'],
  [8010, expect.stringMatching(/^最新 涨跌BP 最优买 最优卖 成交额 净价 久期 均价YTM 开盘净价/)],
  [6070, undefined],
  [13010, undefined],
])('has its own panel for the category %i', (category, captions) => {
  // A category in no set gives undefined, which the last two rows expect.
  const set = library.quote().find((each) => each.category.value.includes(category))
  expect(set?.fields.map(({ name }) => name).join(' ')).toEqual(captions)
})

it('differs in its lists of codes and columns', () => {
  expect(library.quote()).toHaveLength(24)
  expect(library.indexStock()).toHaveLength(27)
  expect(library.globalIndex()[0]).toMatchObject({ name: '沪深市场', commonIndex: { length: 27 } })
  expect(Object.keys(library.gilCodeMap())).toHaveLength(19)
  expect(library.gilCodeMap()).toMatchObject({
    NEEQ: { marketCode: 'OC' },
    'XHKG-I': { marketCode: 'HI' },
  })

  const currencies = library.foreignExchangeField()
  expect(Object.keys(currencies).slice(-3)).toEqual(['FCImpliedRate', 'CNHSpot', 'mainProdCode'])
  // `fields` is a list: `length` and 5 are read as its members, so the sixth field is checked.
  expect(currencies).toMatchObject({
    RMBSwap: { fields: { length: 12, 5: { name: '成交时间' } } },
    ForeignInterExchangeMarket: { fields: { length: 11 } },
    ForeignCurrencyLending: { fields: { length: 4 } },
  })

  const ice = library.internationalFuture().find(({ name }) => name === 'ICE')!.commonIndex!
  // RS001 follows OJ001 at index 4 and moves later entries up by one; T001 stands where the host
  // has WBS001.
  expect([ice.length, ice[4]!.prod_code, ice[14]!.prod_code]).toEqual([18, 'RS001', 'T001'])
  const { goodsOrder } = library.goodsOrder()
  expect([goodsOrder.length, goodsOrder[10]!.name]).toEqual([13, 'LME'])
  expect(goodsOrder[0]!.orders).toHaveLength(6)
})
