import type { Market } from './index'

/** Computes today's paths of all shares in small pieces, so that the first board need not wait. */
export function warmUp(market: Market): () => void {
  const shares = market.universe.all.filter(({ region }) => region >= 0)
  let next = 0
  let timer = setImmediate(work)
  function work() {
    const until = performance.now() + 8
    market.clock.hold(() => {
      while (next < shares.length && performance.now() < until) {
        const share = shares[next++]!
        market.quote(share)
        market.facts(share)
      }
    })
    if (next < shares.length) timer = setImmediate(work)
  }
  return () => clearImmediate(timer)
}
