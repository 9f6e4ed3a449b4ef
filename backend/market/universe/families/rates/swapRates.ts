import { tenorYears } from '@/dictionaries/format/tenors'
import { words } from '@/dictionaries/words'
import type { Curve, Curves, SpreadName, SwapIndex } from '../../../models/curves'
import { wobble, type Series } from '../../../models/walk'
import { hash } from '../../../random'
import type { GroupMoment, Pricing } from '../../family'
import { delayed, delayedTime } from '../delayed'

/** A rate that swaps exchange for a fixed one. */
export interface Reference {
  name: string
  /** What the codes of its blocks and members begin with. */
  prefix: string
  terms: string[]
  curveOf: (curves: Curves) => Curve['at']
}

type CurveOf = Reference['curveOf']

const swap =
  (index: SwapIndex): CurveOf =>
  (curves) =>
    curves.swapCurve(index)

/** A swap on the yield of a bond pays what that yield is expected to be half way through. */
const bondYield =
  (name: SpreadName, length: number): CurveOf =>
  (curves) =>
  (years, minute) =>
    curves.yieldOf(name, length + years / 2, minute)

const basis =
  (paid: CurveOf, received: CurveOf): CurveOf =>
  (curves) => {
    const [first, second] = [paid(curves), received(curves)]
    return (years, minute) => first(years, minute) - second(years, minute)
  }

const ALL = '1M 3M 6M 9M 1Y 2Y 3Y 4Y 5Y 7Y 10Y'
const FROM_HALF_A_YEAR = '6M 9M 1Y 2Y 3Y 4Y 5Y 7Y 10Y'
const OVERNIGHT = '1M 3M 6M 9M 1Y 2Y 3Y'
const LOANS = '6M 9M 1Y 2Y 3Y 4Y 5Y'
const BONDS = '3M 6M 9M 1Y'

const reference = (name: string, prefix: string, terms: string, curveOf: CurveOf): Reference => ({
  name,
  prefix,
  terms: words(terms),
  curveOf,
})

const treasury = bondYield('treasury', 10)
const developmentBank = bondYield('developmentBank', 10)

export const fr007 = reference('FR007', 'IRS7R', ALL, swap('FR007'))
export const shibor3M = reference('Shibor_3M', 'IRS3S', FROM_HALF_A_YEAR, swap('Shibor_3M'))
export const shiborOvernight = reference('Shibor_O/N', 'IRSOS', OVERNIGHT, swap('Shibor_O/N'))
export const deposit = reference('一年定存', 'IRS1YD', '2Y 3Y 4Y 5Y 7Y 10Y', swap('deposit'))

export const moneyRates = [
  fr007,
  reference('FDR007', 'IRSD7R', ALL, swap('FDR007')),
  reference('FDR001', 'IRSD1R', OVERNIGHT, swap('FDR001')),
  shiborOvernight,
  shibor3M,
]

export const loanRates = [
  reference('LPR1Y', 'IRS1YLPR', LOANS, swap('LPR1Y')),
  reference('LPR5Y', 'IRS5YLPR', LOANS, swap('LPR5Y')),
]

/** Rates whose swaps are quoted, and have neither deals nor curves. */
export const quotedOnly = [
  reference('GB10', 'IRS10GB', BONDS, treasury),
  reference('CDB10', 'IRS10CDB', BONDS, developmentBank),
  reference('D10/G10', 'IRS10DG', BONDS, basis(developmentBank, treasury)),
  reference('AAA/D3', 'IRS3MD', BONDS, basis(bondYield('AAA', 3), bondYield('developmentBank', 3))),
  reference('S3M/R07', 'IRS3S7R', LOANS, basis(swap('Shibor_3M'), swap('FR007'))),
]

/** The middle of the market for a term, or for the spread between two: "1Y×5Y". */
export function middleOf({ curveOf }: Reference, term: string, curves: Curves): Series {
  const at = curveOf(curves)
  const [near = 0, far] = term.split('×').map(tenorYears)
  return far ? (minute) => at(far, minute) - at(near, minute) : (minute) => at(near, minute)
}

/** From the middle to either side, in per cent. */
const HALF_SPREAD = 0.006
/** Dealers quote in quarters of a basis point. */
const STEP = 0.0025

/** `mean` is that of the record's own deals, weighted by their amounts. */
export type Priced = (middle: Series, seed: number, mean: Series) => Pricing

/** The last deal, which stays between bid and offer, and the mean of the day's deals. */
export const asDeals: Priced = (middle, seed, mean) => {
  const price: Series = (minute) => middle(minute) + (wobble(seed, minute, 7) * HALF_SPREAD) / 8
  return { price, groups: { 1: price, 2: mean } }
}

/** The best bid and the best offer, each with its amount. They are told late. */
export const asQuotes: Priced = (present, seed) => {
  const middle: Series = (minute) => present(delayed(minute))
  const timeOfOrder = ({ minute }: GroupMoment) => ({ data_timestamp: delayedTime(minute) })
  const amounts = [5000, 10_000, 10_000, 15_000, 20_000, 30_000, 50_000]
  const sizeOf = (side: number) => (minute: number) =>
    amounts[hash(seed, minute, side) % amounts.length]!
  return {
    price: middle,
    groups: {
      2: (minute) => Math.floor((middle(minute) - HALF_SPREAD) / STEP) * STEP,
      3: (minute) => Math.ceil((middle(minute) + HALF_SPREAD) / STEP) * STEP,
    },
    sizes: { 2: sizeOf(2), 3: sizeOf(3) },
    groupFields: { 2: timeOfOrder, 3: timeOfOrder },
  }
}

/** Bid, offer and their mean. */
export const asCurve: Priced = (middle) => ({
  price: middle,
  groups: {
    2: (minute) => middle(minute) - HALF_SPREAD,
    3: (minute) => middle(minute) + HALF_SPREAD,
    4: middle,
  },
})
