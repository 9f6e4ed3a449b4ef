/*
 * Builds constant descriptions of boards for indices, shares, funds and commodities while the
 * module loads. A tab pairs its label with a lookup, which is a function, so nothing is requested
 * until a board calls it. Tabs come either from a record of labels and lookups or from dictionary
 * entries, and `titled` splits such tabs into single boards filed by name. Params and options set
 * on a board serve its tabs, and a tab that differs brings its own. Lookups are known by identity,
 * so use these constants as they are and do not rebuild them during rendering.
 */
import { DEFAULT_KEY } from '@/app_shell/store/optionals'
import { globalNobleMetal, internationalFuture } from '@/dictionaries/codes/commodities'
import { bondIndex, globalBaseIndex, globalIndex } from '@/dictionaries/codes/indices'
import type { MarketCodeGroup } from '@/dictionaries/codes/securities'
import type { BoardDescription, BoardTab, Lookup } from './description'
import {
  block,
  blockOrConstituents,
  constituents,
  constituentsIn,
  group,
  markets,
  rankedBlockOrConstituents,
  sectorIndices,
  watchList,
} from './lookups'

/** The boards that do no more than list what their tabs name. Those with a title stand under it: `GoodsQuote['贵金属']`. */

/** The whole row menu, but for moving rows. */
export const rightMenuIds = [1, 2, 3, 4, 7, 8]

/**
 * Named like the param it fills, so that boards can write it in shorthand.
 */
export const sortFieldName = 'px_change_rate'

/**
 * The order of the record is the order of the tabs. That holds for labels like these, but a key
 * that is a whole number would move to the front. The same `params` object is shared by the tabs
 * of one call.
 */
export const tabsOf = (lists: Record<string, Lookup>, params?: BoardTab['params']): BoardTab[] =>
  Object.entries(lists).map(([name, list]) => ({ name, list, params }))

/**
 * The entry itself decides between whole markets and a fixed list of securities, by its
 * `showAllCode`.
 */
const tabOf = (entry: MarketCodeGroup): BoardTab => ({ name: entry.name, list: group(entry) })

/** A board of its own for each list, by its title. */
function titled(
  tabs: BoardTab[],
  describe: (title: string, index: number) => Omit<BoardDescription, 'tabs'>,
): Readonly<Record<string, BoardDescription>> {
  // The tab and the title flag come after the spread, so `describe` cannot replace them. Names
  // must differ, because a later tab of the same name would take the place of the earlier one.
  return Object.fromEntries(
    tabs.map((tab, index) => [
      tab.name,
      { ...describe(tab.name, index), tabs: [tab], isTitled: true },
    ]),
  )
}

// Indices

export const GlobalKeyIndexQuote: BoardDescription = {
  tabs: globalIndex.map((entry, index) => ({
    ...tabOf(entry),
    params: { category: index < 2 ? 6001 : 6021 },
  })),
  options: { rightMenuIds, canRecover: true },
  highlight: 'ifMarked',
}

/**
 * The category follows the position in the dictionary: the first region gets 6021, the second
 * 6022. Reordering the entries there changes the category of a board, while sorting and highlight
 * go by title and stay.
 */
export const GlobalIndexQuote = titled(globalBaseIndex.map(tabOf), (title, index) => ({
  params: { category: 6021 + index },
  options: { rightMenuIds, canRecover: true, canSort: title !== '大中华地区' },
  highlight: title === '美洲市场' ? 'atStart' : undefined,
}))

/**
 * The first tab joins the sectors of three top sectors, which the other tabs partly show one by
 * one. The block codes found are used as market codes here.
 */
export const HuShenIndexQuote: BoardDescription = {
  tabs: tabsOf({
    板块指数: sectorIndices('hangYe', 'gaiNian', 'diYu'),
    申万三级行业: sectorIndices('hangYe'),
    概念板块: sectorIndices('gaiNian'),
    地域板块: sectorIndices('diYu'),
    证监会二级行业: sectorIndices('zhengJianHui'),
  }),
  params: { category: 6002, sortFieldName },
  options: { rightMenuIds: [4, 7, 8] },
}

/**
 * A plain market list, so its lookup answers without a request.
 */
export const HongKongIndexQuote: BoardDescription = {
  tabs: tabsOf({ 香港指数: markets('XHKG-I.MRI') }),
  params: { category: 6011, sortFieldName },
  options: { rightMenuIds },
}

/**
 * Takes the first entry alone. With an empty dictionary the module would fail while loading, as
 * `tabOf` reads the entry's name at once.
 */
export const BondIndexQuote: BoardDescription = {
  tabs: [tabOf(bondIndex[0]!)],
  params: { category: 5001 },
  options: { rightMenuIds: [1, 2, 3, 7, 8], canRecover: true },
  highlight: 'atStart',
}

// Shares

const southbound = constituents('huShiGangGuTong', 'shenShiGangGuTong')

/**
 * Most tabs here ask whether the servers can rank the block: if so they list it by its code,
 * otherwise security by security. 港股通 spans two sectors and is listed by its securities, each
 * once. The last three tabs are whole markets and carry category 1032 against the board's 1031.
 */
export const HongKongClassifiedQuote: BoardDescription = {
  tabs: [
    ...tabsOf({
      恒指成分股: rankedBlockOrConstituents('hengZhiChengFenGu'),
      含A股的H股: rankedBlockOrConstituents('hanAGuHGu'),
      H股: rankedBlockOrConstituents('hGu'),
      红筹股: rankedBlockOrConstituents('hongChouGu'),
      港股通: southbound,
      全部港股: rankedBlockOrConstituents('quanBuGangGu'),
    }),
    { name: '自选股', list: watchList(DEFAULT_KEY), params: { sortFieldName: '' } },
    ...tabsOf(
      {
        基金: markets('XHKG-M.TR.REIT', 'XHKG-M.TR.ETF', 'XHKG-M.TR'),
        涡轮: markets('XHKG-M.RW.EW.CALL', 'XHKG-M.RW.DW.PUT', 'XHKG-M.RW.DW.CALL'),
        牛熊证: markets('XHKG-M.RW.CBBC.CALL', 'XHKG-M.RW.CBBC.PUT'),
      },
      { category: 1032 },
    ),
  ],
  params: { category: 1031, sortFieldName },
  options: { rightMenuIds, isDebounceSort: true },
}

/**
 * Each tab stays a block of the quote servers, with no fallback: a block without a code gives an
 * empty list.
 */
export const NorthBoard: BoardDescription = {
  tabs: tabsOf({
    陆股通: block('luGuTong'),
    沪股通: block('huGuTong'),
    深股通: block('shenGuTong'),
  }),
  params: { category: 1022, sortFieldName },
  options: { rightMenuIds },
  highlight: 'ifMarked',
}

/**
 * The joined tab uses the same lookup object as 港股通 in `HongKongClassifiedQuote`. The other two
 * are single sectors and can stay blocks.
 */
export const SouthBoard: BoardDescription = {
  tabs: tabsOf({
    港股通: southbound,
    港股通沪: block('huShiGangGuTong'),
    港股通深: block('shenShiGangGuTong'),
  }),
  params: { category: 1033, sortFieldName },
  options: { rightMenuIds },
}

// Funds

export const FundFloorQuote: BoardDescription = {
  tabs: tabsOf({
    上证基金: blockOrConstituents('shangZhengJiJin'),
    深证基金: blockOrConstituents('shenZhengJiJin'),
    ETF基金: blockOrConstituents('ETFJiJin'),
    LOF基金: blockOrConstituents('LOFJiJin'),
  }),
  params: { category: 4002 },
  options: { rightMenuIds },
}

/**
 * The first tab keeps just those members of the sector that XSHE.MRI quotes too, compared by
 * `prod_code`. The second takes its sector whole.
 */
export const FundIndexQuote: BoardDescription = {
  tabs: tabsOf({
    深证基金指数: constituentsIn('shenZhengJiJinZhiShu', 'XSHE.MRI'),
    上证基金指数: constituents('shangZhengJiJinZhiShu'),
  }),
  params: { category: 4001 },
  options: { rightMenuIds },
  highlight: 'atStart',
}

// Commodities

export const GoodsQuote = titled(
  tabsOf({
    贵金属: blockOrConstituents('guiJinShu'),
    基本金属: blockOrConstituents('jiBenJinShu'),
    商品指数: markets('DRAQ-I'),
    能源化工: blockOrConstituents('nengYuanHuaGong'),
    农产品: blockOrConstituents('nongChanPin'),
  }),
  (title) => ({
    params: { category: 2001 },
    options: { rightMenuIds, canRecover: true },
    highlight: title === '贵金属' ? 'atStart' : undefined,
  }),
)

/**
 * The first row is selected at the start if the panel then has the mark; getting the mark later
 * does not select it.
 */
export const GlobalNobleMetalQuote = titled(globalNobleMetal.map(tabOf), () => ({
  params: { category: 2081, prodNameWidth: 140 },
  options: { canSort: false },
  highlight: 'ifMarked',
}))

/**
 * Here the first row is selected whenever the panel gets the mark, unless a click has just chosen
 * another row.
 */
export const InternationalFutureQuotes = titled(internationalFuture.map(tabOf), () => ({
  params: { category: 2082, sortFieldName, prodNameWidth: 180 },
  highlight: 'whenMarked',
}))
