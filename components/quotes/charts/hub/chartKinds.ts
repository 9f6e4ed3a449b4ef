/*
 * Finds the kind of chart by walking an ordered table of tests on the security, the period and the
 * screen. Narrow rules stand before broad ones of the same class, and the last two look at the
 * period alone. A rule moved up can therefore hide those below it.
 */
import type { StockCodeKey } from '@/contract/security'
import { Feature } from '@/dictionaries/features'
import { IsForeignCurrency } from '@/dictionaries/market/keyTests'
import {
  hasBidAndAsk,
  isExchangeBond,
  IsFund,
  IsGlobalForeignCurrency,
  IsGoldForeign,
  IsInterbankBond,
  IsInterbankRate,
} from '@/dictionaries/market/recordTests'
import { Period } from './periods'
import type { ChartKind } from './types'

interface Wish {
  security: StockCodeKey
  period: number
  featureType: number
}

type Rule = readonly [kind: ChartKind, fits: (wish: Wish) => boolean]

/**
 * 0 is not within a day. An undefined period passes neither this test nor `>= 0`, so a plain share
 * then ends with ''.
 */
const isWithinDay = ({ period }: Wish) => period < 0
/**
 * Without periods the test fits them all: `of(IsFund)` takes whatever funds the row for minutes
 * left over.
 */
const of =
  (test: (security: StockCodeKey) => boolean, ...periods: number[]) =>
  (wish: Wish) =>
    test(wish.security) && (periods.length === 0 || periods.includes(wish.period))

/** The first row that fits decides. */
const rules: readonly Rule[] = [
  ['FUNDTREND', of(IsFund, Period.Minutes)],
  ['FUND', of(IsFund)],
  ['INTERBANKRATE', of(IsInterbankRate)],
  ['GOLBALFOREIGNTICK', of(IsGlobalForeignCurrency, Period.Ticks)],
  ['GOLBALFOREIGNHISTORYTICK', of(IsGlobalForeignCurrency, Period.PastTicks)],
  [
    'FOREIGNTICK',
    (wish) =>
      wish.featureType === Feature.QuotePage &&
      of((security) => hasBidAndAsk(security) || IsGoldForeign(security), Period.Ticks)(wish),
  ],
  ['FOREIGNHISTORYTICK', of(IsForeignCurrency, Period.PastTicks)],
  ['BONDTICKCHART', (wish) => IsInterbankBond(wish.security) && isWithinDay(wish)],
  ['BONDKLINECHART', of(IsInterbankBond)],
  ['DBONDTICK', (wish) => isExchangeBond(wish.security) && isWithinDay(wish)],
  ['DBONDKLINE', of(isExchangeBond)],
  ['TREND', isWithinDay],
  ['KLINE', ({ period }) => period >= 0],
]

/** The kind of chart that a screen shows of a security in a period; none without a period. */
export const chartKindOf = (wish: Wish): ChartKind | '' =>
  rules.find(([, fits]) => fits(wish))?.[0] ?? ''
