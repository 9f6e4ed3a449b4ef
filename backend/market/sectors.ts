import { breadthsOfDay, count, noBreadth, type Breadth } from './breadth'
import { unitOf } from './history/closes'
import type { Market } from './index'
import { keyOf, type Security } from './security'
import { hoursOn } from './time/rules'
import type { Plate } from './universe/plateTree'

/** What the members of an index are worth: all their shares, and those that can be traded. */
interface Worth {
  worth: number
  floatingWorth: number
}

/** How an index stands at a moment. Its `leader` is the member that has risen most, with that rise in per cent. */
interface Standing extends Breadth, Worth {
  leader?: { member: Security; rise: number }
  time: number
  revision: number
}

export type Sectors = ReturnType<typeof createSectors>

export function createSectors(market: Market) {
  const { universe, membersOf } = market
  const breadths = new Map<string, Standing>()

  let plateLists = new Map<Plate, readonly Security[]>()
  let edition: object
  function membersOfPlate(plate: Plate): readonly Security[] {
    const { all } = universe
    if (edition !== universe.edition) [edition, plateLists] = [universe.edition, new Map()]
    let members = plateLists.get(plate)
    if (!members) plateLists.set(plate, (members = all.filter(plate.includes)))
    return members
  }

  const days = new Map<string, Breadth[]>()
  /** Minute by minute; kept for the days that were asked for last. */
  function breadthsOf(index: Security, dayIndex: number): readonly Breadth[] {
    const key = [keyOf(index), dayIndex, market.revision()].join()
    if (!days.has(key)) {
      if (days.size >= 100) days.delete(days.keys().next().value!)
      const points = hoursOn(index, dayIndex).minutes + 1
      days.set(key, breadthsOfDay(market, membersOf(index), dayIndex, points))
    }
    return days.get(key)!
  }

  return {
    membersOf,
    breadthsOf,
    membersOfPlate,
    /** How many members rise and fall, and their worth; counted anew every three seconds, and when a price was set. */
    breadthOf(index: Security): Standing {
      const key = keyOf(index)
      const [time, revision] = [market.clock.now(), market.revision()]
      const held = breadths.get(key)
      if (held?.revision === revision && Math.abs(time - held.time) < 3000) return held
      const breadth: Standing = { ...noBreadth(), worth: 0, floatingWorth: 0, time, revision }
      const members = membersOf(index)
      for (const member of members) {
        const { hasPrice, last, previous } = market.quote(member)
        const price = hasPrice ? last : previous
        count(breadth, price, previous, members.length)
        const { shares, floating } = market.issued(member)
        breadth.worth += (price / unitOf(member)) * shares
        breadth.floatingWorth += (price / unitOf(member)) * floating
        const rise = 100 * (price / previous - 1)
        if (hasPrice && rise > (breadth.leader?.rise ?? -Infinity))
          breadth.leader = { member, rise }
      }
      breadths.set(key, breadth)
      return breadth
    },
  }
}
