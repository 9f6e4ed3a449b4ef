/*
 * Adds up the members' days point by point into one path, scaling and shifting prices but not
 * volumes or turnovers; highs and lows are not set here.
 */
import type { Closes } from '../history/closes'
import type { Part, Security } from '../security'
import type { DayPath } from './paths'

/** An index's day as the sum of its members' days. */
export function sumParts(
  path: DayPath,
  parts: Part[],
  pathOf: (member: Security) => DayPath,
  countingOf: (part: Part) => ReturnType<Closes['countingOf']>,
) {
  const { prices, volumes, turnovers } = path
  // Fractions gather here, since whole-number prices would cut them off at each member.
  const sums = new Float64Array(prices.length)
  path.endsInAuction = true
  volumes.fill(0)
  turnovers.fill(0)
  for (const part of parts) {
    const day = pathOf(part.member)
    const [factor, fixed] = countingOf(part)
    // One member without a closing auction makes this false.
    path.endsInAuction &&= day.endsInAuction
    for (let i = 0; i < sums.length; i++) {
      sums[i]! += day.prices[i]! * factor + fixed
      volumes[i]! += day.volumes[i]!
      turnovers[i]! += day.turnovers[i]!
    }
  }
  for (let i = 0; i < sums.length; i++) prices[i] = Math.round(sums[i]!)
}
