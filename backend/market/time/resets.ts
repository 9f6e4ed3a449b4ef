import type { Market } from '../index'
import type { Security } from '../security'
import { tradeRules } from './rules'

/** Calls back whenever markets have begun a new trading day. */
export function watchResets(market: Market, onReset: (markets: string[]) => void): () => void {
  const samples = new Map<string, Security>()
  for (const security of market.universe.listedSoFar) {
    const key = security.market + security.kind.rule
    // A fixing comes in the middle of its market's day.
    if (!samples.has(key) && !tradeRules[security.kind.rule].isFixing) samples.set(key, security)
  }
  const markets = new Set([...samples.values()].map((security) => security.market))
  const { listedSoFar, madeSoFar } = market.universe
  const known = new Map([[listedSoFar, listedSoFar.length]])
  /** Some markets list nothing at first: each is watched from the first of its securities that is asked for. */
  function watchLate() {
    for (const list of [listedSoFar, madeSoFar]) {
      for (const late of list.slice(known.get(list))) {
        if (markets.has(late.market)) continue
        markets.add(late.market)
        samples.set(late.market + late.kind.rule, late)
      }
      known.set(list, list.length)
    }
  }

  const dates = new Map<string, number>()
  let wasReal = market.clock.isReal()
  const look = () => {
    watchLate()
    const changed = new Set<string>()
    // On its way to the real time a market leaves out a part of its day: nothing that a terminal holds goes on from there.
    const isReal = market.clock.isReal()
    for (const [key, security] of samples) {
      const { date } = market.moment(security)
      const before = dates.get(key)
      dates.set(key, date)
      if (before && (before !== date || isReal !== wasReal)) changed.add(security.market)
    }
    wasReal = isReal
    if (changed.size) onReset([...changed])
  }
  market.clock.hold(look)
  const timer = setInterval(() => market.clock.hold(look), 500)
  return () => clearInterval(timer)
}
