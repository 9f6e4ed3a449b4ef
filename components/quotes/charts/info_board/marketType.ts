/*
 * Sorts the security of a chart into the kind by which the board picks its rows and labels.
 * `marketTypeOf` walks an ordered table of kinds and tests and takes the first that holds. Tests
 * get the chart beside the security, because some kinds also depend on how the chart is drawn.
 * What fits no row counts as 'Shares', as does a chart without a security.
 */
import type { StockCodeKey } from '@/contract/security'
import { IsForeignCurrency, IsFutures } from '@/dictionaries/market/keyTests'
import * as is from '@/dictionaries/market/recordTests'
import type { BoardChart } from './types'

/** Decides which values a chart tells of a security. */
export type MarketType =
  | 'Shares'
  | 'Foreign'
  | 'ForeignThree'
  | 'GoldForeign'
  | 'GoldForeignThree'
  | 'InterbankBondIndex'
  | 'CciCffex'
  | 'CciCitics'
  | 'ChinaFutures'
  | 'Futures'
  | 'FundProfit'
  | 'FundTrend'
  | 'Fund'
  | 'GlobalForeign'
  | 'InterBankBond'
  | 'InterbankRate'
  | 'InterbankRepo'
  | 'IsInterbankBondForward'
  | 'Bond'
  | 'DBond'
  | 'BjConvertibleBond'
  | 'FutureExchangeGoodsIndex'
  | 'CustomIndex'

/**
 * An undefined answer counts as no.
 */
type Test = (security: StockCodeKey, chart: BoardChart) => boolean | undefined

/**
 * Tells the kinds ending in "Three" from their plain namesakes, which have the same securities in
 * other containers.
 */
const hasThreeLines = ({ ClassName }: BoardChart) => ClassName === 'ForeignTickChartContainer'
const isGold: Test = (security) => is.IsGoldForeign(security) || is.IsGoldForeignForward(security)

const both =
  (...tests: Test[]): Test =>
  (security, chart) =>
    tests.every((test) => test(security, chart))
const either =
  (...tests: Test[]): Test =>
  (security, chart) =>
    tests.some((test) => test(security, chart))
/**
 * Gives a test that looks at the chart alone the shape that the table and `both` expect.
 */
const ofChart =
  (test: (chart: BoardChart) => boolean | undefined): Test =>
  (_security, chart) =>
    test(chart)

/** The first row that fits decides. */
const types: readonly (readonly [MarketType, Test])[] = [
  ['ForeignThree', both(is.hasBidAndAsk, ofChart(hasThreeLines))],
  ['Foreign', IsForeignCurrency],
  ['GoldForeignThree', both(isGold, ofChart(hasThreeLines))],
  ['GoldForeign', isGold],
  ['InterbankBondIndex', is.IsInterbankBondIndex],
  ['CciCffex', is.IsCCICFFEX],
  ['CciCitics', either(is.IsCCICITICS, is.IsCCICCCCI)],
  ['ChinaFutures', both(IsFutures, is.IsChinaFuturesV2)],
  ['Futures', IsFutures],
  [
    'FundProfit',
    both(
      is.IsFund,
      ofChart(({ IsFundSevenProfit }) => IsFundSevenProfit),
    ),
  ],
  [
    'FundTrend',
    both(
      is.IsFund,
      ofChart(({ IsFundTrend }) => IsFundTrend),
    ),
  ],
  ['Fund', is.IsFund],
  ['GlobalForeign', is.IsGlobalForeignCurrency],
  ['InterBankBond', is.IsInterbankBond],
  ['InterbankRate', is.IsInterbankRate],
  ['InterbankRepo', is.IsInterbankRepo],
  ['IsInterbankBondForward', is.IsInterbankBondForward],
  ['Bond', is.IsForeignBond],
  ['DBond', is.IsDBond],
  ['BjConvertibleBond', is.IsBjConvertibleBond],
  ['FutureExchangeGoodsIndex', is.IsFutureExchangeGoodsIndex],
  ['CustomIndex', is.IsCustomIndex],
]

export function marketTypeOf(chart?: BoardChart): MarketType {
  const security = chart?.StockCodeKey
  if (!security) return 'Shares'
  // Narrow kinds must stand before wide ones: a fund whose chart sets `IsFundTrend` also passes
  // the test of 'Fund', and would end there if that row came first.
  return types.find(([, test]) => test(security, chart))?.[0] ?? 'Shares'
}
