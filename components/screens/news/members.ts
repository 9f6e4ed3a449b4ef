/*
 * Describes the news panes of the screens: which lists each offers as tabs, and under which event
 * its use is reported. A tab's `type` is a key of `newsKinds`, which settles how the list is
 * loaded and shown. `tabsOf` builds panes with named tabs, `single` those with one list and no
 * strip.
 */
import { chinese } from '@/app_shell/texts/chinese'
import type { TitleType } from './kinds'

export interface NewsTab {
  type: TitleType
  /**
   * The caption of the tab, also reported as the `operation_type` of usage events, so a new
   * wording changes the reports too.
   */
  name: string
}

/** A pane of news on a screen, for `NewsPanel`. */
export interface NewsDescription {
  /** The usage event of a click on a headline. */
  eventName: string
  /**
   * In the order of the strip. The first is shown until the user chooses another.
   */
  tabs: readonly NewsTab[]
  /** The one list stands without a strip. */
  hasNoStrip?: boolean
  /** A change of the tab is reported as well. */
  reportsTabs?: boolean
}

const { common } = chinese

/**
 * Tabs keep the order in which the names are written. The cast is needed because `Object.entries`
 * widens the keys to plain strings.
 */
const tabsOf = (names: Partial<Record<TitleType, string>>) =>
  Object.entries(names).map(([type, name]) => ({ type, name }) as NewsTab)

/**
 * The tab's name is not seen without a strip, but it still stands in the usage events.
 */
const single = (type: TitleType, eventName: string): NewsDescription => ({
  eventName,
  tabs: [{ type, name: '资讯' }],
  hasNoStrip: true,
})

export const HuShenNewsQuote: NewsDescription = {
  eventName: 'hsis_info_operate',
  tabs: tabsOf({
    financeNews: common.financeNews,
    rollNews: common.rollNews,
    stockCalendar: common.stockCalendar,
    stockCenter: common.stockCenter,
  }),
  reportsTabs: true,
}

/**
 * Made with `tabsOf`, so its strip stays although it has a single tab.
 */
export const HongKongNewsQuote: NewsDescription = {
  eventName: 'hkis_info_operate',
  tabs: tabsOf({ HKNews: common.HKNews }),
}

export const BondNewsQuote: NewsDescription = {
  eventName: 'bondis_info_operate',
  tabs: tabsOf({ bondNews: '债券新闻', bondNotice: '债券公告', bondCalendar: '债市日历' }),
}

export const ForeignNewsQuote: NewsDescription = {
  eventName: 'fxis_info_operate',
  tabs: tabsOf({
    ForeignNews: '外汇新闻',
    economicCalendar: '经济日历',
    CentralBankDynamic: '央行动态',
  }),
}

/**
 * The same economic calendar as in the foreign exchange pane, under another caption.
 */
export const GlobalIndexNewsQuote: NewsDescription = {
  eventName: 'global_index_info_operate',
  tabs: tabsOf({ globalStockNews: '全球股市资讯', economicCalendar: '宏观经济日历' }),
}

/**
 * Four panes share this event and the tab name from `single`, so neither tells their reports
 * apart.
 */
const commodities = 'china_commodities_info_operate'

export const FundNewsQuote = single('FundNews', 'fundis_info_operate')
export const GoodsNewsQuote = single('GoodsNews', commodities)
export const GlobalGoodsNewsQuote = single('GlobalGoodsNews', commodities)
export const InternationalFutureNewsQuote = single('InternationalFutureNews', commodities)
export const ExchangeNewsQuote = single('ExchangeNews', commodities)
export const FxRmbInteNewsQuote = single('FxRmbInteNews', 'onshorermb_info_operate')
export const FxRmbInterInteNewsQuote = single('FxRmbInterInteNews', 'cfetsfx_info_operate')
