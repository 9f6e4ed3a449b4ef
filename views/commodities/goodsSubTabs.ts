import type { StockCodeKey } from '@/contract/security'
import { type GoodsOrderEntry, goodsOrder } from '@/dictionaries/codes/goodsOrder'
import { type FlagWord, hasFlag, SecurityFlag } from '@/dictionaries/identity/specialMarker'
import { CCI_INDICES, type GoodsTab } from './goodsTabs'

export interface Product extends StockCodeKey {
  special_marker?: FlagWord
  /** An index's rank in its family. */
  contract_classification?: string | number
}

export interface GoodsSubTab extends Omit<GoodsOrderEntry, 'value'> {
  /** A type, several types, or the name of a variety. */
  hq_type_code: GoodsOrderEntry['value']
}

/** What a market's summary calls its types. */
export type TypeNames = ReadonlyMap<string, string>

const INDEX = '指数'

const ordersOf = (tab: string) => goodsOrder.find(({ name }) => name === tab)?.orders ?? []
const holds = (value: GoodsOrderEntry['value'], one: unknown) =>
  [value].flat().some((each) => each === one)

const filters: Partial<Record<string, (product: Product) => boolean>> = {
  夜盘合约: ({ special_marker }) => hasFlag(special_marker, SecurityFlag.NightTrading),
  主力合约: ({ special_marker }) => hasFlag(special_marker, SecurityFlag.MainContract),
  [CCI_INDICES]: ({ hq_type_code }) =>
    ordersOf(CCI_INDICES).some(({ value }) => holds(value, hq_type_code)),
  商品品种指数: ({ prod_name = '' }) => prod_name.includes(INDEX),
}

/** What a tab or sub-tab shows of the products of its markets. */
export const keptBy = ({ name, filter }: Pick<GoodsTab, 'name' | 'filter'>, products: Product[]) =>
  filter ? products.filter((product) => filters[name]?.(product)) : products

/** A sub-tab for each type that has a name, or for each variety: the variety's index tells what it is called. */
function derive({ key }: GoodsTab, products: readonly Product[], typeNames: TypeNames) {
  const found = new Map<string, GoodsSubTab>()
  for (const { hq_type_code: type, prod_name = '' } of products) {
    const variety = prod_name.slice(0, Math.max(0, prod_name.indexOf(INDEX)))
    const [hq_type_code, name] = key === 'name' ? [variety, variety] : [type, typeNames.get(type)]
    if (name) found.set(hq_type_code, { name, hq_type_code })
  }
  return [...found.values()]
}

const toSubTab = ({ value, ...order }: GoodsOrderEntry) => ({ ...order, hq_type_code: value })

/** Sub-tabs that `goodsOrder` knows in its order and under its captions, then the others as their products came. */
export function getSubTabs(
  tab: GoodsTab,
  products: readonly Product[],
  typeNames: TypeNames = new Map(),
): GoodsSubTab[] {
  const orders = ordersOf(tab.name)
  if (tab.strictUseConfigSubtabs) return orders.map(toSubTab)
  const derived = derive(tab, products, typeNames)
  const fits = ({ value }: GoodsOrderEntry, { hq_type_code }: GoodsSubTab) =>
    holds(value, hq_type_code)
  return [
    ...orders.filter((order) => derived.some((subTab) => fits(order, subTab))).map(toSubTab),
    ...derived.filter((subTab) => !orders.some((order) => fits(order, subTab))),
  ]
}

const belongsTo =
  ({ key }: GoodsTab, { name, hq_type_code }: GoodsSubTab) =>
  (product: Product) =>
    key === 'name' ? !!product.prod_name?.startsWith(name) : product.hq_type_code === hq_type_code

/** The products sub-tab by sub-tab; those of none come last. */
export function getOrderData(tab: GoodsTab, subTabs: readonly GoodsSubTab[], products: Product[]) {
  const grouped = subTabs.flatMap((subTab) => products.filter(belongsTo(tab, subTab)))
  return [...new Set([...grouped, ...products])]
}

/** The index of a sub-tab's first product in the tab's list, or -1. */
export const firstRowOf = (tab: GoodsTab, subTab: GoodsSubTab, list: readonly Product[]) =>
  list.findIndex(belongsTo(tab, subTab))

function rankOf({ contract_classification }: Product) {
  const rank = parseFloat(String(contract_classification))
  return rank >= 0 ? rank : Number.MAX_VALUE
}

/** The list of a sub-tab that has one of its own: from its own markets' products, or else from its tab's. */
export const pageOf = ({ marketCodes, hq_type_code }: GoodsSubTab, products: readonly Product[]) =>
  products
    .filter((product) => marketCodes || holds(hq_type_code, product.hq_type_code))
    .sort((a, b) => rankOf(a) - rankOf(b))
