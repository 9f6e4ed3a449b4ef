/*
 * Checks how products become sub-tabs, grouped lists and pages, using products built from bare
 * names. The cases run against the real `goodsTabs` and `goodsOrder`, so a change to those tables
 * can alter the expected results.
 */
import { expect, it } from 'vitest'
import { SecurityFlag } from '@/dictionaries/identity/specialMarker'
import { words } from '@/dictionaries/words'
import { firstRowOf, getOrderData, getSubTabs, keptBy, pageOf, type Product } from './goodsSubTabs'
import { goodsTabs, tabOfMarket } from './goodsTabs'

const tab = (name: string) => goodsTabs.find((each) => each.name === name)!
/**
 * The type is what precedes the slash: `FC.SI/2` has the type `FC.SI`, while a name without a
 * slash is its own type.
 */
const product = (prod_name: string, more: Partial<Product> = {}): Product => ({
  prod_code: prod_name,
  prod_name,
  finance_mic: 'M',
  hq_type_code: prod_name.split('/')[0]!,
  ...more,
})
const products = (names: string) => words(names).map((name) => product(name))
const namesOf = (list: Product[]) => list.map(({ prod_name }) => prod_name).join(' ')

/**
 * `FC.X` is left out on purpose of the cases below: a type without a name gets no sub-tab, and its
 * products go last.
 */
const typeNames = new Map(
  words('FC.GC FC.SI FC.NEW CFI SECTOR CCIFM2FI CCIFM3FI').map((type) => [type, `名${type}`]),
)

// Each case gives a tab, the names as fetched, the captions expected and the products as grouped.
// In the first, 无名2701 has no index to name its variety, so it ends the list. In the last, the
// captions come from the configuration alone, and a product that fits neither stays.
it.each([
  [
    '大商所',
    '原木2701 原木指数 豆油指数 无名2701 豆粕2701 豆粕指数 豆油2701',
    '豆粕 豆油 原木',
    '豆粕2701 豆粕指数 豆油指数 豆油2701 原木2701 原木指数 无名2701',
  ],
  [
    '广期所',
    '碳酸锂指数 工业硅指数 碳酸锂2701',
    '碳酸锂 工业硅',
    '碳酸锂指数 碳酸锂2701 工业硅指数',
  ],
  [
    'COMEX',
    'FC.X/1 FC.NEW/1 FC.SI/1 FC.GC/1 FC.SI/2',
    '黄金 白银 名FC.NEW',
    'FC.GC/1 FC.SI/1 FC.SI/2 FC.NEW/1 FC.X/1',
  ],
  [
    '中证商品指数',
    'CCIFM3FI/1 CCIFM2FI/1 CFI/1 SECTOR/1',
    '中证商品期货系列板块指数 中证商品 中证监控期货指数',
    'CFI/1 CCIFM3FI/1 CCIFM2FI/1 SECTOR/1',
  ],
  ['商品指数', '豆粕指数', '商品大类指数 商品品种指数', '豆粕指数'],
])('orders the sub-tabs and the products of %s', (name, fetched, captions, grouped) => {
  const subTabs = getSubTabs(tab(name), products(fetched), typeNames)
  expect(subTabs.map((subTab) => subTab.name).join(' ')).toBe(captions)
  expect(namesOf(getOrderData(tab(name), subTabs, products(fetched)))).toBe(grouped)
})

it.each([
  [tab('夜盘合约'), '夜 夜主力'],
  [tab('主力合约'), '主力 夜主力'],
  [tab('中证商品指数'), 'CHEMI/1'],
  [getSubTabs(tab('商品指数'), [])[1]!, '铜指数'],
  [tab('上期所'), '夜 主力 夜主力 CHEMI/1 CFPI/1 铜指数'],
])('keeps for $name its own products', (entry, kept) => {
  const { NightTrading, MainContract } = SecurityFlag
  // The last marker is a string holding both flags, so it must pass both filters. A tab without
  // `filter` keeps all six products.
  const all = [
    product('夜', { special_marker: Number(NightTrading) }),
    product('主力', { special_marker: Number(MainContract) }),
    product('夜主力', { special_marker: String(NightTrading | MainContract) }),
    ...products('CHEMI/1 CFPI/1 铜指数'),
  ]
  expect(namesOf(keptBy(entry, all))).toBe(kept)
})

it('gathers the types of a page by their classification, those without one last', () => {
  const list = [
    product('CCIFM2FI/a', { contract_classification: '' }),
    product('CCIFM1FI/b', { contract_classification: '10' }),
    product('CFI/c', { contract_classification: '1' }),
    product('CCIFM3FI/d'),
    product('CCIFM3FI/e', { contract_classification: '9' }),
  ]
  const page = getSubTabs(tab('中证商品指数'), list, typeNames).at(-1)!
  // Ranks compare as numbers, so 9 precedes 10. An empty or absent rank counts as the largest, and
  // those two keep their fetched order. `CFI/c` is dropped despite its rank of 1, since its type
  // is not among the page's.
  expect(namesOf(pageOf(page, list))).toBe('CCIFM3FI/e CCIFM1FI/b CCIFM2FI/a CCIFM3FI/d')
})

it('finds the first row of a sub-tab, and the tab of a market', () => {
  const list = products('FC.GC/1 FC.GC/2 FC.SI/1')
  // The second sub-tab is that of `FC.SI`, whose first product follows two of `FC.GC`, hence row
  // 2.
  expect(firstRowOf(tab('COMEX'), getSubTabs(tab('COMEX'), list, typeNames)[1]!, list)).toBe(2)
  expect(['XDCE', 'NONE'].map((market) => tabOfMarket(market).name)).toEqual([
    '大商所',
    '中证商品指数',
  ])
})
