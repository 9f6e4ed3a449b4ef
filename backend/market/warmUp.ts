import type { Market } from './index'
import type { Security } from './security'
import { tallyOf } from './trading/sides'
import { plateMarket } from './universe/indices'

/** In ms: a piece of work, the rest behind a piece that is in no hurry, and the rest behind a round. */
const [PIECE, REST, ROUND_REST] = [8, 100, 60_000]

/**
 * Computes in small pieces what the first rankings would have to wait for: at once what they are ordered by most often,
 * of shares and of the sectors that these make up. The sides of their trades are counted at leisure, round after round
 * as the day goes on, and so is their year.
 */
export function warmUp(market: Market): () => void {
  const { listedSoFar } = market.universe
  const shares = listedSoFar.filter(({ region }) => region >= 0)
  const sectors = listedSoFar.filter((security) => security.market === plateMarket)
  const hasty: [readonly Security[], (security: Security) => unknown][] = [
    [shares, (share) => market.closes.closeOf(share, market.moment(share).dayIndex)],
    [shares, market.quote],
    [sectors, market.quote],
    [shares, (share) => market.facts(share)],
  ]
  const leisurely = (share: Security) => (tallyOf(market.quote(share)), market.yearRange(share))

  let round = 0
  let next = 0
  let timer = setTimeout(work)
  function work() {
    const until = performance.now() + PIECE
    const [securities, prepare] = hasty[round] ?? [shares, leisurely]
    market.clock.hold(() => {
      while (next < securities.length && performance.now() < until) prepare(securities[next++]!)
    })
    let rest = round < hasty.length ? 0 : REST
    if (next === securities.length) {
      next = 0
      if (++round > hasty.length) rest = ROUND_REST
    }
    timer = setTimeout(work, rest)
  }
  return () => clearTimeout(timer)
}
