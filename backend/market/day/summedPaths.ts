import type { Part, Security } from '../security'
import type { DayPath } from './paths'

/** An index's day as the sum of its members' days. */
export function sumParts(path: DayPath, parts: Part[], pathOf: (member: Security) => DayPath) {
  const { prices, volumes, turnovers } = path
  const sums = new Float64Array(prices.length)
  volumes.fill(0)
  turnovers.fill(0)
  for (const { member, factor } of parts) {
    const day = pathOf(member)
    for (let i = 0; i < sums.length; i++) {
      sums[i]! += day.prices[i]! * factor
      volumes[i]! += day.volumes[i]!
      turnovers[i]! += day.turnovers[i]!
    }
  }
  for (let i = 0; i < sums.length; i++) prices[i] = Math.round(sums[i]!)
}
