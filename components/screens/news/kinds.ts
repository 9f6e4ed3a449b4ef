/*
 * Describes each news list as data, so that one loader and one panel can serve them all.
 * `loadList` looks up a kind by its key, sends what `asked` returns to the service named by
 * `operation`, checks the answer and turns it into items with `itemsOf`; `columns` and `opens`
 * then say how an item is shown and what a click on it opens. Keys of `newsKinds` are used by the
 * tabs in `members.ts` and appear in the log.
 */
import { getCurrentDate } from '@/app_shell/utils/dateUtils'
import { recordsIn } from '@/contract/kinds'
import type { NewsRequests } from '@/contract/services/market'
import { answeredRecords } from '@/market_data/requests/answeredRecords'
import {
  bondCalendarColumns,
  economicCalendarColumns,
  type NewsColumn,
  newsColumns,
  type NewsItem,
  newStockColumns,
  noticeColumns,
  stockCalendarColumns,
} from './columns'

/** A list of the news services: how it is asked for, read and shown. */
export interface NewsListKind {
  /**
   * The name of the method that `loadList` calls on the news service. The `Pick` limits it to the
   * services that give lists.
   */
  operation: keyof Pick<
    NewsRequests,
    | 'stockNewsInfo'
    | 'noticeInfo'
    | 'stockCalendar'
    | 'newStockCenter'
    | 'bondCalendar'
    | 'economicCalendar'
  >
  /**
   * A function, so that values such as today's date are fresh at each load. Without it the service
   * is called with undefined.
   */
  asked?: () => Record<string, unknown>
  /** Answers have no status: it counts whether they have data. */
  hasNoStatus?: boolean
  /**
   * The `never` parameter lets each kind declare the shape of its own data; the price is that
   * `loadList` has to cast the answer.
   */
  itemsOf: (data: never) => NewsItem[]
  columns: NewsColumn[]
  /** The page of an item, and the title of its tab. Entries of calendars have none. */
  opens?: { kind: 'news' | 'notice'; title: string }
}

const firstPage = { pageNo: 1, pageSize: 50 }
/**
 * Null data and a missing list both reach `answeredRecords` as undefined.
 */
const dataList = (data: { dataList?: NewsItem[] } | null) => answeredRecords(data?.dataList)

const news = (categoryCode: string): NewsListKind => ({
  operation: 'stockNewsInfo',
  asked: () => ({ categoryCode, ...firstPage }),
  itemsOf: dataList,
  columns: newsColumns,
  opens: { kind: 'news', title: '资讯' },
})

/**
 * Labels by the section keys of the stock calendar's answer. A key that is not listed gives
 * undefined, and its entries are still shown, without a type.
 */
const sections: Partial<Record<string, string>> = {
  div1_1: '停牌信息',
  div1_2: '停牌信息',
  div1_3: '停牌信息',
  div1_4: '停牌信息',
  div2: '复牌信息',
  div3: '简称变动',
  div4: '除权除息日',
  div5: '分红股权登记日',
  div6: '最后交易日',
  div7: '分红预案公告日',
  div8: '股本变动',
  div9: '股东大会召开',
  div10: '首发上市',
}

/** The boards whose shares the calendar tells of. */
const calendarSectors = [
  1010012000000000000, 1010014000000000000, 1010021000000000000, 1010031000000000000,
  1010051000000000000, 8910010000000000000,
]

/**
 * `satisfies` checks each kind but keeps the exact keys, from which `TitleType` is made.
 */
export const newsKinds = {
  financeNews: news('material_stock_hs'),
  rollNews: news('material_stock_hs_fast'),
  HKNews: news('material_stock_hk'),
  globalStockNews: news('material_stock_global'),
  FundNews: news('material_fund'),
  bondNews: news('material_bond'),
  GoodsNews: news('material_future_internal'),
  InternationalFutureNews: news('material_future_external'),
  GlobalGoodsNews: news('material_future_global'),
  ForeignNews: news('material_foreign_all'),
  ExchangeNews: news('material_foreign_offshore'),
  CentralBankDynamic: news('material_foreign_centralbank'),
  FxRmbInteNews: news('material_foreign_cfets_rmb'),
  FxRmbInterInteNews: news('material_foreign_cfets_all'),
  bondNotice: {
    operation: 'noticeInfo',
    asked: () => ({ categoryId: 20073, ...firstPage }),
    itemsOf: dataList,
    columns: noticeColumns,
    opens: { kind: 'notice', title: '公司公告' },
  },
  stockCalendar: {
    operation: 'stockCalendar',
    // The sector numbers go as one list inside another. They lie beyond 2^53, but as multiples of
    // 10^12 they are still held exactly; a number with other low digits could be rounded.
    asked: () => ({ SectorNums: [calendarSectors], DateTime: getCurrentDate() }),
    // The order of the spread matters: an entry's own `date` replaces today's, while the section's
    // label replaces any `type` of the entry. Null data gives an empty list, not an error.
    itemsOf: (data: Record<string, { datas?: NewsItem[] } | null> | null) =>
      Object.entries(data ?? {}).flatMap(([key, section]) =>
        recordsIn(section?.datas).map((item) => ({
          date: getCurrentDate(),
          ...item,
          type: sections[key],
        })),
      ),
    columns: stockCalendarColumns,
  },
  stockCenter: {
    operation: 'newStockCenter',
    // The entries come in groups, which are flattened into one list in the order of the answer.
    itemsOf: (data: { div1?: { data?: NewsItem[] }[] } | null) =>
      answeredRecords(data?.div1).flatMap((group) => recordsIn(group.data)),
    columns: newStockColumns,
  },
  bondCalendar: {
    operation: 'bondCalendar',
    // Asks for one large page, as no further page is requested.
    asked: () => ({ pageNo: 1, pageSize: 9999 }),
    hasNoStatus: true,
    itemsOf: answeredRecords<NewsItem>,
    columns: bondCalendarColumns,
  },
  economicCalendar: {
    operation: 'economicCalendar',
    hasNoStatus: true,
    itemsOf: answeredRecords<NewsItem>,
    columns: economicCalendarColumns,
  },
} satisfies Record<string, NewsListKind>

export type TitleType = keyof typeof newsKinds
