/*
 * Turns the host's quote panel sets into the library's. A set with an absent category is dropped
 * whole; the rest lose single categories and then pass through the change filed under their first
 * category, or keep the host's fields. Changes return new lists, so the host's stay as they are.
 */
import { fields, type QuotePanelField, type QuotePanelFieldSet } from '../fields/panelSets'
import { Category } from '../market/productClasses'
import { changed, without } from './edits'

/** The sets that the library lacks, each by one of its categories. */
const absent = [
  Category.UsShare,
  Category.CffexFuturesIndex,
  Category.CiticsFuturesIndex,
  Category.CustomArbitrage,
  Category.CommodityPriceIndex,
  Category.Arbitrage,
  Category.Reit,
  Category.ExchangeCommodityIndex,
  Category.NeeqShare,
  Category.HongKongBond,
  Category.Gold,
  Category.GoldForward,
]

const valuations = 'pe_rate dyn_pb_rate'

type Change = (host: readonly QuotePanelField[]) => readonly QuotePanelField[]

/** By the first category of a set. */
const differences: Record<number, Change> = {
  [Category.ChineseFuture]: (host) => without(host, 'contract_unit delivery_date'),
  [Category.ShareOption]: (host) =>
    changed(
      without(
        host,
        'amplitude wavg_px business_amount_out business_amount_in exercise_price end_trade_date',
      ),
      { business_balance: { name: '总额' }, amount_delta: { name: '仓差' } },
    ),
  // Ignores the host's fields: this list is complete in itself, so a change of the host's set does
  // not reach it.
  [Category.CommodityOption]: () =>
    fields(`
      last_px=现价 open_px=今开 px_change=涨跌 high_px=最高 px_change_rate=涨幅 low_px=最低
      settlement=结算 prev_settlement=昨结 business_amount=总量 business_balance=总额 amplitude=振幅
      avg_px=均价 amount=持仓 amount_delta=仓差 current_amount=现量 amount_delta=增仓
      current_amount=笔数 amount_delta=均量 up_px=涨停 down_px=跌停 current_amount=开仓 avg_px=平仓
      business_amount_out=外盘 business_amount_in=内盘
    `),
  // The change is keyed by the old id: flat_count becomes member_count and keeps its place and
  // caption.
  [Category.HomeIndex]: (host) =>
    changed(without(host, valuations), { flat_count: { id: 'member_count' } }),
  [Category.HongKongIndex]: (host) => without(host, valuations),
  // Inserts both after the first field and removes none.
  [Category.FxForward]: (host) => host.toSpliced(1, 0, ...fields('spread=点差 px_change=涨跌PIP')),
  [Category.BondIndex]: (host) => [
    ...without(host, 'business_amount'),
    ...fields('business_final_px=昨收'),
  ],
  // Replaces the two fields at index 6 and 7, so it relies on the host's order; the renaming
  // before it moves nothing.
  [Category.InterbankBond]: (host) =>
    changed(host, { business_amount: { name: '成交额' } }).toSpliced(
      6,
      2,
      { id: 'duration', name: '久期' },
      { id: 'wavg_px', name: '均价YTM', type: '1' },
    ),
}

/** Categories that the library lacks, in sets that it has. */
const absentCategories = [Category.InHouseIndex, Category.CsiDayEndIndex, Category.CsiIndex]

export const libraryPanels = (host: readonly QuotePanelFieldSet[]): QuotePanelFieldSet[] =>
  host.flatMap(({ category, fields: own }) => {
    // Read before single categories are taken out, because `differences` goes by the host's first
    // one.
    const first = category.value[0]!
    if (category.value.some((each) => absent.includes(each))) return []
    const value = category.value.filter((each) => !absentCategories.includes(each))
    return { category: { ...category, value }, fields: differences[first]?.(own) ?? own }
  })
