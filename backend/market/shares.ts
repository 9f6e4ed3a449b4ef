import { reportsAt } from './history/reporting'
import { fraction } from './random'
import { round } from './round'
import type { Security } from './security'
import { industries } from './universe/sectors'

/** A company's figures, per share where the name says so. They follow from its price level. */
export interface Company {
  earningsPerShare: number
  bookPerShare: number
  revenue: number
  profit: number
}

/** The floating shares that no large holder keeps. */
export const freeFloatOf = ({ floating, seed }: Security) =>
  Math.round(floating * (0.3 + fraction(seed, 115) * 0.65))

type PerShare = Pick<Company, 'earningsPerShare' | 'bookPerShare'>

const ofMembers = new WeakMap<Security, { part: number; sums: PerShare }>()

/** What all shares of an index own together, and earned in the last whole year, behind which lies a part of this one. */
export function sumsOfMembers(
  index: Security,
  members: readonly Security[],
  part: number,
): PerShare {
  const held = ofMembers.get(index)
  if (held?.part === part) return held.sums
  const sums = { earningsPerShare: 0, bookPerShare: 0 }
  for (const member of members) {
    const { earningsPerShare, bookPerShare } = companyOf(member)
    const { lastYear } = yearsOf(growthOf(member).profit, part)
    sums.earningsPerShare += earningsPerShare * lastYear * member.shares
    sums.bookPerShare += bookPerShare * member.shares
  }
  ofMembers.set(index, { part, sums })
  return sums
}

/** Earnings and book value of one point of an index whose members nobody knows. */
export const figuresOfPoint = ({ base, seed }: Security): PerShare => ({
  earningsPerShare: base / (11 + fraction(seed, 111) * 20),
  bookPerShare: base / (1.1 + fraction(seed, 112) * 2),
})

/** How much more a company has sold and earned in the reported part of this year than a year before, in per cent. */
export function growthOf({ seed }: Pick<Security, 'seed'>) {
  const between = (salt: number, low: number, high: number) =>
    low + fraction(seed, salt) * (high - low)
  const revenue = between(136, -18, 42)
  // Within a year, profits grow about as revenues do.
  const operating = revenue + between(137, -9, 13)
  const profit = operating + between(138, -5, 5)
  return { revenue: round(revenue, 2), operating: round(operating, 2), profit: round(profit, 2) }
}

/**
 * Parts of what a company sold or earned in the last twelve months: that of the last whole year, that of the reported
 * part of this one, and what a whole year at its pace would be. The quarters between the reports add up to 1.
 */
export function yearsOf(growth: number, part: number) {
  const lastYear = 1 / (1 + (part * growth) / 100)
  const pace = lastYear * (1 + growth / 100)
  return { lastYear, reported: part * pace, pace }
}

export function companyOf(security: Security): Company {
  const { seed, base, shares } = security
  // The largest companies earn well, and banks are cheap.
  const isGiant = base * shares > 2e11
  const isBank = industries[security.industry] === '银行'
  const priceToEarnings = isBank
    ? 5 + fraction(seed, 111) * 3
    : (isGiant ? 16 : 8) + fraction(seed, 111) ** 2 * (isGiant ? 18 : 70)
  const priceToBook = 0.5 + fraction(seed, 112) ** 2 * (isBank ? 0.6 : 7)
  const isLoss = !isGiant && fraction(seed, 113) < 0.14
  const earningsPerShare = (base / priceToEarnings) * (isLoss ? -0.6 : 1)
  return {
    earningsPerShare,
    bookPerShare: base / priceToBook,
    revenue: Math.abs(earningsPerShare) * shares * (4 + fraction(seed, 114) * 16),
    profit: earningsPerShare * shares,
  }
}

/** What a company sold and earned by its newest report, or in the whole year before. */
export function accountsOf(
  security: Security,
  date: number,
  period: 'reported' | 'lastYear' = 'reported',
) {
  const company = companyOf(security)
  const growth = growthOf(security)
  const { part } = reportsAt(date)
  const revenue = company.revenue * yearsOf(growth.revenue, part)[period]
  const profit = company.profit * yearsOf(growth.profit, part)[period]
  const costs = 0.1 + fraction(security.seed, 183) * 0.25
  return { revenue, profit, grossProfit: Math.abs(profit) + costs * revenue }
}
