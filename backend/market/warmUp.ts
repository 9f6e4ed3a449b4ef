import type { Market } from './index'
import type { Security } from './security'
import { boughtVolume } from './trading/sides'

/** In ms: a piece of work, the rest behind a piece that is in no hurry, and the rest behind a round. */
const [PIECE, REST, ROUND_REST] = [8, 100, 60_000]

/**
 * Computes in small pieces what a ranking of all shares would have to wait for. The closes that indices are made of and
 * today's paths come at once, for the first board. The sides of their trades are counted at leisure, round after round
 * as the day goes on, and so is their year.
 */
export function warmUp(market: Market): () => void {
  const shares = market.universe.listedSoFar.filter(({ region }) => region >= 0)
  const hasty = [
    (share: Security) => market.closes.closeOf(share, market.moment(share).dayIndex),
    (share: Security) => (market.quote(share), market.facts(share)),
  ]
  const leisurely = (share: Security) => (
    boughtVolume(market.quote(share)),
    market.yearRange(share)
  )

  let round = 0
  let next = 0
  let timer = setTimeout(work)
  function work() {
    const until = performance.now() + PIECE
    const prepare = hasty[round] ?? leisurely
    market.clock.hold(() => {
      while (next < shares.length && performance.now() < until) prepare(shares[next++]!)
    })
    let rest = round < hasty.length ? 0 : REST
    if (next === shares.length) {
      next = 0
      if (++round > hasty.length) rest = ROUND_REST
    }
    timer = setTimeout(work, rest)
  }
  return () => clearTimeout(timer)
}
