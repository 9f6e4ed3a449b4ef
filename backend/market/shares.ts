import { reportsAt } from './history/reporting'
import { fraction } from './random'
import { round } from './round'
import type { Security } from './security'
import { industries } from './universe/sectors'

/** A company's figures of a usual year, per share where the name says so. They follow from its price level. */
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

const ofMembers = new WeakMap<Security, { year: number; sums: PerShare }>()

/** What all shares of an index own together, and earned in a year. */
export function sumsOfMembers(
  index: Security,
  members: readonly Security[],
  year: number,
): PerShare {
  const held = ofMembers.get(index)
  if (held?.year === year) return held.sums
  const sums = { earningsPerShare: 0, bookPerShare: 0 }
  for (const member of members) {
    const { earningsPerShare, bookPerShare } = companyOf(member)
    sums.earningsPerShare += earningsPerShare * yearOf(member, year).profit * member.shares
    sums.bookPerShare += bookPerShare * member.shares
  }
  ofMembers.set(index, { year, sums })
  return sums
}

/** Earnings and book value of one point of an index whose members nobody knows. */
export const figuresOfPoint = ({ base, seed }: Security): PerShare => ({
  earningsPerShare: base / (11 + fraction(seed, 111) * 20),
  bookPerShare: base / (1.1 + fraction(seed, 112) * 2),
})

/** Business grows a little on the whole, from the year in which a company's figures are the usual ones. */
const [USUAL_YEAR, TREND] = [2026, 1.05]

/** What a company sells and earns in a year, as multiples of its usual figures. Each year keeps its own. */
export function yearOf({ seed }: Pick<Security, 'seed'>, year: number) {
  const between = (salt: number, low: number, high: number) =>
    low + fraction(seed, salt, year) * (high - low)
  const revenue = TREND ** (year - USUAL_YEAR) * between(136, 0.87, 1.13)
  // Within a year, profits grow about as revenues do.
  const operating = revenue * between(137, 0.95, 1.05)
  return { revenue, operating, profit: operating * between(138, 0.98, 1.02) }
}

/** How much more a company sells and earns in a year than in the one before, in per cent. */
export function growthIn(year: number, company: Pick<Security, 'seed'>) {
  const [now, before] = [yearOf(company, year), yearOf(company, year - 1)]
  const growth = (figure: keyof typeof now) => round((now[figure] / before[figure] - 1) * 100, 2)
  return { revenue: growth('revenue'), operating: growth('operating'), profit: growth('profit') }
}

/**
 * Multiples of a company's usual figures by its newest report: the last whole year, the reported part of this one, a
 * whole year at its pace, and the last twelve months.
 */
export function reportedOf(
  company: Pick<Security, 'seed'>,
  date: number,
  figure: 'revenue' | 'profit' = 'profit',
) {
  const { year, part } = reportsAt(date)
  const [lastYear, pace] = [yearOf(company, year - 1)[figure], yearOf(company, year)[figure]]
  const reported = part * pace
  return { lastYear, reported, pace, twelveMonths: (1 - part) * lastYear + reported }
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
  const revenue = company.revenue * reportedOf(security, date, 'revenue')[period]
  const profit = company.profit * reportedOf(security, date, 'profit')[period]
  const costs = 0.1 + fraction(security.seed, 183) * 0.25
  return { revenue, profit, grossProfit: Math.abs(profit) + costs * revenue }
}
