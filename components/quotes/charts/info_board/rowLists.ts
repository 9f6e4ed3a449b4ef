/*
 * Lists the names of the rows that the board has for each kind of security, in the order in which
 * they appear. Each kind has two lists, one for bars and one for the points of a day, and the
 * container of the chart decides which is read. The names are keys of the builders in `rows.ts`,
 * where some are filtered out again by the state of the point or chart. A new name needs a builder
 * there, since `infoLabels` calls it unchecked.
 */
import { words } from '@/dictionaries/words'
import type { MarketType } from './marketType'

/**
 * These parts have no spaces at their ends; the templates below must put them in.
 */
const bars = 'dateTitle Open High Low Close'
const point = 'trendDate trendTime'
const change = 'Increase PxChange'

/** What charts tell of a point, from top to bottom: of bars, and of the points of a day. */
const lists: Readonly<Partial<Record<MarketType, readonly [bars: string, points: string]>>> = {
  Shares: [
    `${bars} Vol Amount ${change}`,
    `${point} MatchPrice trendPrice AvPrice trendVol trendAmount ${change}`,
  ],
  FutureExchangeGoodsIndex: [
    `${bars} Vol Amount ${change}`,
    `${point} MatchPrice trendPrice trendAmount ${change}`,
  ],
  Foreign: [`${bars} ${change}`, `${point} trendPrice ${change}`],
  GoldForeign: [`${bars} ${change}`, `${point} trendPrice ${change}`],
  Bond: [`${bars} ${change}`, `${point} trendPrice ${change}`],
  BjConvertibleBond: [`dateTitle Close Vol Amount ${change}`, ''],
  InterbankBondIndex: [`${bars} Vol ${change}`, `${point} trendPrice trendVol ${change}`],
  DBond: [
    `${bars} Vol Amount ${change}`,
    `${point} MatchPrice trendPrice AvPrice trendVol ${change}`,
  ],
  Futures: [
    `${bars} Settlement Vol Amount Position ${change}`,
    `${point} MatchPrice trendPrice AvPrice trendVol Position ${change}`,
  ],
  ChinaFutures: [
    `${bars} Settlement Vol Amount Position ${change}`,
    `${point} MatchPrice trendPrice AvPrice trendVol trendAmount Position ${change}`,
  ],
  CciCffex: [`${bars} ${change}`, `${point} MatchPrice trendPrice AvPrice ${change}`],
  CciCitics: [`dateTitle Close ${change}`, ''],
  FundTrend: ['', `${point} trendPrice ${change}`],
  Fund: [`dateTitle Close ${change}`, ''],
  FundProfit: ['dateTitle Close PxChange', ''],
  GlobalForeign: [`${bars} ${change}`, `${point} buyPrice sellPrice middlePrice`],
  ForeignThree: ['', `${point} dealPrice buyPrice sellPrice`],
  GoldForeignThree: ['', `${point} dealPrice buyPrice sellPrice`],
  InterBankBond: [`${bars} Vol PxChange`, ''],
  InterbankRate: ['dateTitle Close ChangeBP', ''],
  InterbankRepo: [`${bars} Vol ChangeBP`, `${point} AvPrice trendPrice ChangeBP`],
  IsInterbankBondForward: [`${bars} ${change}`, ''],
  CustomIndex: [
    `${bars} Vol Amount ${change}`,
    `${point} MatchPrice trendPrice AvPrice trendVol trendAmount ${change}`,
  ],
}

/**
 * A kind without an entry is treated like one with an empty list.
 */
export const barRowsOf = (type: MarketType) => words(lists[type]?.[0] ?? '')
/**
 * Kinds such as 'CciCitics' have bars alone and leave this list empty; 'ForeignThree' does the
 * reverse.
 */
export const pointRowsOf = (type: MarketType) => words(lists[type]?.[1] ?? '')
