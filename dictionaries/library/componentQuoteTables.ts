/*
 * Builds the component library's set of tables out of a host set. Tables that are the same in both
 * are passed on as the host's own functions; the others go through `derived`, which applies a
 * change on the first call and keeps the result. The change functions return new lists and objects
 * for what they alter, but entries they leave alone are still the host's, so writing to them would
 * change the host's tables too.
 */
import { byType } from '../codes/goodsOrder'
import { securities } from '../codes/securities'
import type { WatchLookup } from '../fields/cells'
import { frozen, px, value } from '../fields/grid'
import { once } from '../once'
import { createQuoteTables } from '../quoteTables'
import { insertedAfter, without, withoutMembers } from './edits'
import { libraryPanels } from './panels'
import { librarySnapshot } from './snapshot'

type Host = ReturnType<typeof createQuoteTables>
/**
 * The type of what a host table returns; being inferred, it follows a change of the host's tables.
 */
type Table<Name extends keyof Host> = ReturnType<Host[Name]>

/**
 * Serves the index list and the first group's `commonIndex`, which may be missing and then becomes
 * an empty list.
 */
const withoutBeijing = (indices: Table<'indexStock'> = []) =>
  indices.filter(({ prod_code }) => prod_code !== '899050')

/**
 * The first group is found by its place, not its name, so the host's order matters; an empty list
 * would throw.
 */
const globalIndex = ([first, ...others]: Table<'globalIndex'>) => [
  { ...first!, name: '沪深市场', commonIndex: withoutBeijing(first!.commonIndex) },
  ...others,
]

/**
 * Members written after the spread replace those in it; spreading the host's entry first keeps all
 * of it but the `marketCode`.
 */
const gilCodeMap = (host: Table<'gilCodeMap'>): Table<'gilCodeMap'> => ({
  ...withoutMembers(host, ['CNI', 'CCFX-O', 'XSGE-O', 'XDCE-O', 'XZCE-O', 'XINE-O']),
  NEEQ: { ...host.NEEQ!, marketCode: 'OC' },
  'XHKG-I': { ...host['XHKG-I']!, marketCode: 'HI' },
})

/**
 * `mainProdCode` is taken out so that it can be put back as the last key. The changed groups keep
 * the places the spread gave them.
 */
function foreignExchangeField({ mainProdCode, ...host }: Table<'foreignExchangeField'>) {
  const { RMBSwap, ForeignInterExchangeMarket, ForeignCurrencyLending } = host
  return {
    ...withoutMembers(host, [
      'USDLendIndex',
      'BondLend',
      'CnhCnyDifferencePrice',
      'CnhCnySpread',
      'CnhCnySwapSpread',
    ]),
    RMBSwap: {
      ...RMBSwap,
      fields: without(RMBSwap.fields, 'swap_open_px swap_high_px swap_low_px').map((field) =>
        field.id === 'swap_data_timestamp' ? value(field.id, '成交时间') : field,
      ),
    },
    ForeignInterExchangeMarket: {
      ...ForeignInterExchangeMarket,
      fields: without(ForeignInterExchangeMarket.fields, 'market_date'),
    },
    ForeignCurrencyLending: {
      ...ForeignCurrencyLending,
      fields: [
        frozen(0, 'time_limit', '期限', { minWidth: px(163) }),
        value('lending_rates', '拆借利率%', 165),
        value('time', '时间', 163),
        value('date', '日期', 164),
      ],
    },
    mainProdCode,
  }
}

const internationalFuture = (host: Table<'internationalFuture'>) =>
  host.map((group) => {
    if (group.name !== 'ICE') return group
    const [rapeseed] = securities([['RS001.ICEU', '加拿大菜油主力']])
    const futures = group.commonIndex!.map((future) =>
      future.prod_code === 'WBS001' ? { ...future, prod_code: 'T001' } : future,
    )
    // The insertion hangs on its neighbour: without OJ001 nothing would be added.
    const commonIndex = insertedAfter(futures, ({ prod_code }) => prod_code === 'OJ001', rapeseed!)
    return { ...group, commonIndex }
  })

function goodsOrder(host: Table<'goodsOrder'>) {
  const metals = byType('LME', {
    'CA.S': '铜',
    'AH.S': '铝',
    'PB.S': '铅',
    'ZS.S': '锌',
    'NI.S': '镍',
    'SN.S': '锡',
    'CO.S': '钴',
    'AA.S': '铝合金',
    'NA.S': '北美特种铝合金',
    'SC.S': '废钢',
    'HC.S': '离岸钢',
    'SR.S': '钢筋',
    'HU.S': '普氏钢',
  })
  // Copies each group, so that dropping an order leaves the host's group whole.
  const groups = host.goodsOrder
    .filter(({ name }) => name !== '中证商品指数' && name !== '商品指数')
    .map((group) => ({ ...group, orders: group.orders.filter(({ name }) => name !== '中指') }))
  return { goodsOrder: insertedAfter(groups, ({ name }) => name === 'NYMEX', metals) }
}

/** Made for the first who asks, from the host's table. */
const derived = <From, To>(host: () => From, change: (table: From) => To) =>
  once(() => change(host()))

/** The component library's own dictionaries, as they differ from the host's. Screens read the host's. */
export function createComponentQuoteTables(isWatched: WatchLookup) {
  // Only the making of the host's tables takes `isWatched`; the changes work on finished tables.
  const host = createQuoteTables(isWatched)
  return {
    board: host.board,
    market: host.market,
    snapshot: derived(host.snapshot, librarySnapshot),
    quote: derived(host.quote, libraryPanels),
    indexStock: derived(host.indexStock, withoutBeijing),
    globalIndex: derived(host.globalIndex, globalIndex),
    bondIndex: host.bondIndex,
    gilCodeMap: derived(host.gilCodeMap, gilCodeMap),
    foreignExchangeField: derived(host.foreignExchangeField, foreignExchangeField),
    globalNobleMetal: host.globalNobleMetal,
    internationalFuture: derived(host.internationalFuture, internationalFuture),
    optionOfferPutBuy: host.optionOfferPutBuy,
    optionMokeData: host.optionMokeData,
    globalBaseIndex: host.globalBaseIndex,
    goodsOrder: derived(host.goodsOrder, goodsOrder),
    sddsField: host.sddsField,
    foreignIndex: host.foreignIndex,
    foreignHqTypeCode: host.foreignHqTypeCode,
  }
}
