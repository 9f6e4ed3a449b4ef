import { fraction } from './random'
import type { Security } from './security'

/** A company's figures, per share where the name says so. They follow from its price level. */
export interface Company {
  earningsPerShare: number
  bookPerShare: number
  revenue: number
  profit: number
}

export function companyOf(security: Security): Company {
  const { seed, base, shares } = security
  const priceToEarnings = 8 + fraction(seed, 111) ** 2 * 70
  const priceToBook = 0.5 + fraction(seed, 112) ** 2 * 7
  const isLoss = fraction(seed, 113) < 0.14
  const earningsPerShare = (base / priceToEarnings) * (isLoss ? -0.6 : 1)
  return {
    earningsPerShare,
    bookPerShare: base / priceToBook,
    revenue: Math.abs(earningsPerShare) * shares * (4 + fraction(seed, 114) * 16),
    profit: earningsPerShare * shares,
  }
}
