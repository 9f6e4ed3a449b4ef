import type { Market } from './index'
import type { Security } from './security'
import { boughtVolume } from './trading/sides'

/** In ms: a piece of work, the rest behind a piece that is in no hurry, and the rest behind a round. */
const [PIECE, REST, ROUND_REST] = [8, 100, 60_000]

/**
 * Computes in small pieces what a ranking of all shares would have to wait for. Today's paths come at once, for the first
 * board. The sides of their trades are counted at leisure, round after round as the day goes on, and so is their year.
 */
export function warmUp(market: Market): () => void {
  const shares = market.universe.listedSoFar.filter(({ region }) => region >= 0)
  const preparePath = (share: Security) => (market.quote(share), market.facts(share))
  const prepareRest = (share: Security) => (
    boughtVolume(market.quote(share)),
    market.yearRange(share)
  )

  let isFirstRound = true
  let next = 0
  let timer = setTimeout(work)
  function work() {
    const until = performance.now() + PIECE
    const prepare = isFirstRound ? preparePath : prepareRest
    market.clock.hold(() => {
      while (next < shares.length && performance.now() < until) prepare(shares[next++]!)
    })
    let rest = isFirstRound ? 0 : REST
    if (next === shares.length) {
      if (!isFirstRound) rest = ROUND_REST
      isFirstRound = false
      next = 0
    }
    timer = setTimeout(work, rest)
  }
  return () => clearTimeout(timer)
}
