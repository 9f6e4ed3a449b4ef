import { deviation, hash } from '../random'
import type { Curves, SpreadName } from './curves'
import { DAY, wobble } from './walk'

/** What a bond pays, and when. Days are counted from 1970-01-01, rates are in per cent. */
export interface CashFlows {
  issued: number
  matures: number
  /** The whole term, and its coupons. */
  years: number
  coupons: number
  coupon: number
  /** The day of the issue, and of each coupon until the last; without them the coupons are equally far apart. */
  payDays?: number[]
}

export type Rating = 'AAA' | 'AA+' | 'AA' | 'AA-' | 'A+'

/** A bond's terms. What it is screened by bears the codes of the bond filter. */
export interface Bond extends CashFlows {
  payDays: number[]
  /** The first and the last day in the lists. */
  listed: { from: number; until: number }
  seed: number
  /** "GZ", "ZP" … */
  bondClass: string
  spread: SpreadName
  /** Whether its price includes the accrued interest. */
  isTradedFull?: boolean
  issuer: string
  /** In units of 100 million. */
  size: number
  issuerRating?: Rating
  rating?: Rating
  enterprise: 'YQ' | 'DFQ' | 'MQ' | 'WZ' | 'OTHER'
  enhancement: 'DYZ' | 'DBR' | 'WDB'
  clause: 'YXZ' | 'HS' | 'SH' | 'KDH' | 'BHQ'
  couponType: 'GX' | 'SHIBOR' | 'DEPO' | 'OTHER'
  cityInvestment?: 'CTZ' | 'CYZ'
  industry?: string
  region?: string
}

/** Coupon periods until maturity; on its last day and after it, one day is left. */
function periodsLeft({ issued, matures, coupons, payDays }: CashFlows, day: number): number {
  const now = Math.min(day, matures - 1)
  if (!payDays) return ((matures - now) / (matures - issued)) * coupons
  let next = 1
  while (payDays[next]! <= now) next++
  return coupons - next + (payDays[next]! - now) / (payDays[next]! - payDays[next - 1]!)
}

export const yearsLeft = (bond: CashFlows, day: number) =>
  (periodsLeft(bond, day) * bond.years) / bond.coupons

/** What a bond of 100 costs without its accrued interest. */
export function netPrice(bond: CashFlows, rate: number, day: number): number {
  const period = bond.years / bond.coupons
  const left = periodsLeft(bond, day)
  const count = Math.ceil(left)
  const untilNext = left - count + 1
  const payment = bond.coupon * period
  const growth = (rate / 100) * period
  const logGrowth = Math.log1p(growth)
  const lastDiscount = Math.exp(-logGrowth * (count - 1))
  const payments = growth ? 1 + (1 - lastDiscount) / growth : count
  const atNext = payment * payments + 100 * lastDiscount
  return atNext * Math.exp(-logGrowth * untilNext) - payment * (1 - untilNext)
}

/** The part of the running coupon that the buyer pays on top of the net price. */
export function accruedInterest(bond: CashFlows, day: number): number {
  const left = periodsLeft(bond, day)
  return (Math.ceil(left) - left) * bond.coupon * (bond.years / bond.coupons)
}

/** A bond with an option can be ended two years before its time: its payments if it is, while that day is to come. */
export function untilExercise(bond: Bond, day: number): CashFlows | undefined {
  const { issued, years, coupon, clause } = bond
  if (clause === 'BHQ' || years <= 2) return undefined
  const coupons = (bond.coupons / years) * (years - 2)
  const matures = bond.payDays[coupons]!
  if (matures <= day) return undefined
  const payDays = bond.payDays.slice(0, coupons + 1)
  return { issued, matures, years: years - 2, coupons, coupon, payDays }
}

/** No yield lies deeper. */
const LOWEST_YIELD = -90

export function yieldOfPrice(bond: CashFlows, price: number, day: number): number {
  let rate = bond.coupon
  for (let step = 0; step < 30; step++) {
    const now = netPrice(bond, rate, day)
    if (Math.abs(now - price) < 1e-9) break
    const slope = (netPrice(bond, rate + 1e-4, day) - now) / 1e-4
    rate = Math.max(LOWEST_YIELD, rate + (price - now) / slope)
  }
  return rate
}

/** The net price behind the one that a bond is traded at. */
export const netOfTraded = (bond: Bond, price: number, day: number) =>
  bond.isTradedFull ? price - accruedInterest(bond, day) : price

/** The yield of what a bond is traded at, until its end or another one; whoever pays far more than is left has none. */
export function yieldOfTraded(bond: Bond, price: number, day: number, until: CashFlows = bond) {
  const rate = yieldOfPrice(until, netOfTraded(bond, price, day), day)
  return rate > LOWEST_YIELD ? rate : undefined
}

/** How the full price answers to the yield. */
export function riskOf(bond: CashFlows, rate: number, day: number) {
  const period = bond.years / bond.coupons
  const growth = 1 + (rate / 100) * period
  const left = periodsLeft(bond, day)
  let [fullPrice, weighted, curved] = [0, 0, 0]
  for (let periods = left; periods > 0; periods--) {
    const worth = (bond.coupon * period + (periods === left ? 100 : 0)) / growth ** periods
    fullPrice += worth
    weighted += worth * periods
    curved += worth * periods * (periods + 1)
  }
  const duration = (weighted / fullPrice) * period
  const convexity = (curved / fullPrice) * (period / growth) ** 2
  return { fullPrice, duration, modifiedDuration: duration / growth, convexity }
}

export const valuers = ['中债', '中证', '上清所', 'CFETS'] as const

export type Valuer = (typeof valuers)[number]

export const valuationMinuteOf = (day: number) => day * DAY + 17 * 60

export function createBonds(curves: Curves) {
  /** The curve's yield at the remaining term, and a little of the bond's own: more where ratings matter. */
  function fairYield(bond: Bond, minute: number): number {
    const years = yearsLeft(bond, Math.floor(minute / DAY))
    const own = deviation(bond.seed, 211) + 0.3 * wobble(bond.seed, minute, 9 * DAY)
    return curves.yieldOf(bond.spread, years, minute) + own * (bond.issuerRating ? 0.03 : 0.006)
  }

  /** What a valuer would say at a minute. */
  function valuedYield(bond: Bond, valuer: Valuer, minute: number): number {
    const index = valuers.indexOf(valuer)
    const opinion = index && 0.012 * Math.tanh(wobble(hash(bond.seed, index), minute, 20 * DAY))
    return fairYield(bond, minute) + opinion
  }

  return {
    fairYield,
    valuedYield,

    /** Deals scatter around the fair yield, and a few of a company's lie some basis points off. */
    dealYield(bond: Bond, minute: number): number {
      const chance = hash(bond.seed, minute, 212)
      const isFarOff = bond.issuerRating !== undefined && chance % 120 === 0
      const farOff = isFarOff ? (chance & 256 ? 1 : -0.6) * (0.04 + (chance >>> 24) / 6000) : 0
      return fairYield(bond, minute) + 0.0012 * wobble(bond.seed, minute, 7) + farOff
    },

    /** What a valuer says at the end of a day. The clearing house leaves out what it does not clear. */
    valuation(bond: Bond, valuer: Valuer, day: number) {
      const isLeftOut = valuer === '上清所' && bond.seed % 5 === 0
      if (isLeftOut || day < bond.issued || day > bond.matures) return undefined
      const rate = valuedYield(bond, valuer, valuationMinuteOf(day))
      return { yield: rate, netPrice: netPrice(bond, rate, day) }
    },
  }
}
