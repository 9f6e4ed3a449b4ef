/*
 * Writes the terms of convertible bonds and of exchange-traded funds as labelled lines. Both
 * functions spread the delivered record first and then lay derived or translated fields over it,
 * so the rule lists can treat these like any delivered field.
 */
import { change, type Figures, type LineRule, linesOf, percent } from '../figures/lines'
import { amount } from './company'

const conversionRules: readonly LineRule[] = [
  ['债券评级', 'bondrating'],
  ['主体评级', 'subjectrating'],
  ['期限(年)', 'term'],
  ['剩余期限(年)', 'remaining', { decimals: 4 }],
  ['当前票息', 'currentcoupon'],
  ['利率类型', 'interestratetype'],
  ['应计利息', 'accruedinterest'],
  ['是否担保', 'ifguarantee'],
  ['特殊条款', 'specialterms'],
  ['转股起始日', 'stockexchstartdate'],
  ['摘牌日期', 'delistingday'],
  ['债券余额(亿)', 'bondbalance', { decimals: 2 }],
  ['未转股比例', 'nconvertratio'],
  ['转股价格', 'converttostockprice'],
  ['转股价值', 'conversionvalue', { decimals: 4 }],
  ['转股溢价率', 'conversionpremiumrating', change],
  ['纯债价值', 'netdebtvalue', { decimals: 4 }],
  ['纯债溢价率', 'puredebtpremiumrating', change],
  ['交易市场', 'market'],
]

/**
 * A market that is not listed here keeps its delivered name.
 */
const cities: Partial<Record<string, string>> = { 上交所: '上海', 深交所: '深圳' }

/** A convertible bond's terms, with what follows from its price and its share's. A price that is missing is NaN. */
export function conversionLines(terms: Figures = {}, prices?: { bond: number; share: number }) {
  // Called only where prices are given, which is what the assertion relies on.
  const premiumOver = (worth: number) => (prices!.bond / worth - 1) * 100
  // At a conversion price of 12.5 and a share at 15, the value is 100 * 15 / 12.5 = 120; a bond at
  // 126 then has a premium of 5. A missing or zero conversion price becomes NaN instead of
  // dividing by zero.
  const conversionvalue =
    prices && (100 * prices.share) / (Number(terms.converttostockprice) || NaN)
  // Without prices nothing is laid over the three derived fields, and whatever the terms hold for
  // them stands.
  return linesOf(conversionRules, {
    ...terms,
    market: cities[String(terms.market)] ?? terms.market,
    ...(prices && {
      conversionvalue,
      conversionpremiumrating: premiumOver(conversionvalue!),
      puredebtpremiumrating: premiumOver(Number(terms.netdebtvalue)),
    }),
  })
}

/**
 * The permission arrives as a number: 1 reads 都允许 and 4 都不允许, while any other leaves the field
 * undefined.
 */
const creationRules: readonly LineRule[] = [
  ['最小申赎单位份额', 'miniredemptionunit', amount],
  ['是否允许申购、赎回', 'purchaseandredemption'],
  ['现金替代比例上限', 'upperlimitofcashsubsratio', { ...percent, hidesZero: true }],
  ['T日预估现金差额', 'estimatedcashportion', amount],
  ['T-1日单位申赎资产净值', 'mininetvalofredeunit', amount],
]

/** Counted from 1. */
const permissions = ['都允许', '只允许申购', '只允许赎回', '都不允许']

/** How the shares of an exchange-traded fund are made and redeemed. */
export const creationLines = (terms: Figures = {}) =>
  linesOf(creationRules, {
    ...terms,
    purchaseandredemption: permissions[Number(terms.purchaseandredemption) - 1],
  })
