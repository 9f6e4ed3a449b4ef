import { hash } from '../random'
import type { Span } from '../time/moments'
import { isIndex, isSettledOnMean, type Security } from '../security'
import { onStep, stepAt } from '../steps'
import { isThin, openingAt } from './beats'
import type { DayPath } from './paths'

/** How far a minute goes back or too far, in parts of its move. */
const partOf = (swing: number, bits: number) => (((swing >>> bits) & 255) | 32) / 400

/** The part of its price that something goes even in a quiet minute: some of an index's members always trade. */
const leastMove = (security: Security) =>
  isIndex(security) ? 0.0001 : isSettledOnMean(security) ? 0.0002 : 0

/**
 * Gives each minute of a path its extremes. Within a minute a price first backs away, then overshoots,
 * and all that follow the models do so in step: so they agree at every beat, not only at whole minutes.
 * A minute that leaps, in an auction or to a price set by hand, goes straight, and so does one with few
 * deals; without `leaps` every minute does.
 */
export function addSwings(
  path: DayPath,
  security: Security,
  spans: Span[],
  leaps?: ReadonlySet<number>,
) {
  const { prices, highs, lows, dayHighs, dayLows, volumes } = path
  const swings = (path.swings ??= new Int32Array(prices.length))
  const hasLeaps = !!leaps?.size
  let price = prices[0]!
  let dayHigh = price
  let dayLow = price
  const least = Math.round(price * leastMove(security))
  const lowest = security.kind.isSigned ? -Infinity : Math.min(price, stepAt(security, 1))
  highs[0] = lows[0] = dayHighs[0] = dayLows[0] = price
  for (const { open, close, before } of spans) {
    // Few deals open behind a break with the price at which they are made.
    if (path.reopenings?.has(before) && isThin(security, volumes[before + 1]! - volumes[before]!))
      path.reopenings.set(before, prices[before + 1]!)
    price = openingAt(path, before)
    for (let minute = open + 1, i = before + 1; minute <= close; minute++, i++) {
      // Where the auction dealt nothing, the first minute with a deal is the opening.
      const isOpening = security.kind.volume > 0 && !volumes[i - 1]
      const isLeap =
        !leaps ||
        isOpening ||
        (path.endsInAuction && i === prices.length - 1) ||
        isThin(security, volumes[i]! - volumes[i - 1]!) ||
        (hasLeaps && leaps.has(minute))
      const swing = (swings[i] = isLeap ? 0 : hash(minute, 88) >>> 1)
      const move = prices[i]! - price
      const reach = isLeap ? 0 : move < 0 ? Math.min(move, -least) : Math.max(move, least)
      const back = onStep(security, price - ((reach * partOf(swing, 12)) | 0))
      price += move
      const over = onStep(security, price + ((reach * partOf(swing, 20)) | 0))
      dayHighs[i] = dayHigh = Math.max(dayHigh, (highs[i] = Math.max(back, over)))
      dayLows[i] = dayLow = Math.min(dayLow, (lows[i] = Math.max(lowest, Math.min(back, over))))
    }
  }
}
