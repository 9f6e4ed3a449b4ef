/*
 * Measures how widely a security's daily closes swing, scaled to a year. The result is kept for
 * each security and worked out again only when its day index changes.
 */
import type { Market } from '../market'
import type { Security } from '../market/security'
import { round } from './numbers'

const DAYS = 30
const DAYS_A_YEAR = 244

const known = new WeakMap<Security, { dayIndex: number; volatility: number }>()

function deviationBefore({ closes }: Market, security: Security, dayIndex: number) {
  // Going back 0 means the day before dayIndex, which keeps the unfinished day out. Thirty returns
  // take 31 closes.
  const closeAt = (back: number) => closes.closeOf(security, dayIndex - 1 - back)
  const returns = Array.from({ length: DAYS }, (_, back) =>
    Math.log(closeAt(back) / closeAt(back + 1)),
  )
  const mean = returns.reduce((sum, one) => sum + one) / DAYS
  return Math.sqrt(returns.reduce((sum, one) => sum + (one - mean) ** 2, 0) / (DAYS - 1))
}

/** What the last thirty finished days of a security come to in a year, as a fraction. */
export function historicVolatility(market: Market, key: string): number {
  const security = market.universe.find(key)!
  const { dayIndex } = market.moment(security)
  if (known.get(security)?.dayIndex !== dayIndex) {
    // Daily deviation grows with the root of time: 0.01 a day becomes 0.1562.
    const volatility = round(deviationBefore(market, security, dayIndex) * DAYS_A_YEAR ** 0.5, 4)
    known.set(security, { dayIndex, volatility })
  }
  return known.get(security)!.volatility
}
