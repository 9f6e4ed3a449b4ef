import type { Market } from '../index'
import { tradeRules } from './rules'
import type { Security } from '../security'

/** Calls back whenever markets have begun a new trading day. */
export function watchResets(market: Market, onReset: (markets: string[]) => void): () => void {
  const samples = new Map<string, Security>()
  for (const security of market.universe.listedSoFar) {
    const key = security.market + security.kind.rule
    // A fixing comes in the middle of its market's day.
    if (!samples.has(key) && !tradeRules[security.kind.rule].isFixing) samples.set(key, security)
  }
  const markets = new Set([...samples.values()].map((security) => security.market))
  let known = 0
  /** Some markets list nothing: each is watched from the first of its securities that is asked for. */
  function watchMade() {
    const { madeSoFar } = market.universe
    for (; known < madeSoFar.length; known++) {
      const made = madeSoFar[known]!
      if (markets.has(made.market)) continue
      markets.add(made.market)
      samples.set(made.market + made.kind.rule, made)
    }
  }

  const dates = new Map<string, number>()
  const look = () => {
    watchMade()
    const changed = new Set<string>()
    for (const [key, security] of samples) {
      const { date } = market.moment(security)
      const before = dates.get(key)
      dates.set(key, date)
      if (before && before !== date) changed.add(security.market)
    }
    if (changed.size) onReset([...changed])
  }
  look()
  const timer = setInterval(() => market.clock.hold(look), 500)
  return () => clearInterval(timer)
}
