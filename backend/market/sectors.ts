import { hkIndexPlateId } from '@/dictionaries/codes/plates'
import { breadthsOfDay, count, noBreadth, type Breadth } from './breadth'
import { unitOf } from './history/closes'
import type { Market } from './index'
import { ruleOn, tradeRules } from './time/rules'
import { keyOf, type Security } from './security'
import { type Plate, plates } from './universe/plateTree'

/** Which shares an index is made of: the largest ones of some markets, behind those of the index of greater companies. */
interface Basket {
  from: string[]
  behind?: number
  count?: number
}

const shanghai = ['XSHG.ESA.M', 'XSHG.KSH']
const shenzhen = ['XSHE.ESA.M', 'XSHE.ESA.SMSE', 'XSHE.ESA.GEM']
const both = [...shanghai, ...shenzhen]

const baskets: Record<string, Basket> = {
  '000001.XSHG': { from: shanghai },
  '000002.XSHG': { from: shanghai },
  '000003.XSHG': { from: ['XSHG.ESB'] },
  '000007.XSHG': { from: shanghai, count: 120 },
  '000009.XSHG': { from: shanghai, behind: 180, count: 380 },
  '000010.XSHG': { from: shanghai, count: 180 },
  '000016.XSHG': { from: shanghai, count: 50 },
  '000300.XSHG': { from: both, count: 300 },
  '000688.XSHG': { from: ['XSHG.KSH'], count: 50 },
  '000852.XSHG': { from: both, behind: 800, count: 1000 },
  '000903.XSHG': { from: both, count: 100 },
  '000904.CSI': { from: both, behind: 100, count: 200 },
  '000905.XSHG': { from: both, behind: 300, count: 500 },
  '000906.XSHG': { from: both, count: 800 },
  '399001.XSHE': { from: shenzhen, count: 500 },
  '399005.XSHE': { from: ['XSHE.ESA.SMSE'], count: 100 },
  '399006.XSHE': { from: ['XSHE.ESA.GEM'], count: 100 },
  '399101.XSHE': { from: ['XSHE.ESA.SMSE'] },
  '399102.XSHE': { from: ['XSHE.ESA.GEM'] },
  '399106.XSHE': { from: shenzhen },
  '399107.XSHE': { from: shenzhen },
  '399108.XSHE': { from: ['XSHE.ESB'] },
  '399295.XSHE': { from: ['XSHE.ESA.GEM'], count: 30 },
  '399296.XSHE': { from: ['XSHE.ESA.GEM'], count: 60 },
  '399330.XSHE': { from: shenzhen, count: 100 },
  '399612.XSHE': { from: ['XSHE.ESA.SMSE', 'XSHE.ESA.GEM'], count: 100 },
  '399673.XSHE': { from: ['XSHE.ESA.GEM'], count: 50 },
  '899050.NEEQ': { from: ['NEEQ.LXJJ'], count: 50 },
  '989001.CNI': { from: both, count: 500 },
}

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
  const { universe } = market
  /** Not by key: a user's index keeps its key when it gets other members. */
  const memberLists = new WeakMap<Security, readonly Security[]>()
  const breadths = new Map<string, Standing>()

  function basketMembers({ from, behind = 0, count: size }: Basket): readonly Security[] {
    const all = from.flatMap((code) => universe.ofMarket(code))
    if (!size) return all
    const bySize = [...all].sort((a, b) => b.base * b.shares - a.base * a.shares)
    return bySize.slice(behind, behind + size)
  }

  const plateLists = new Map<Plate, readonly Security[]>()
  function membersOfPlate(plate: Plate): readonly Security[] {
    let members = plateLists.get(plate)
    if (!members) plateLists.set(plate, (members = universe.all.filter(plate.includes)))
    return members
  }

  function findMembers(index: Security, key: string): readonly Security[] {
    const basket = baskets[key]
    if (basket) return basketMembers(basket)
    const plate = plates.find(({ id }) => id === hkIndexPlateId[key])
    return plate ? membersOfPlate(plate) : (index.parts?.().map(({ member }) => member) ?? [])
  }

  /** The shares behind an index or a plate. */
  function membersOf(index: Security): readonly Security[] {
    let members = memberLists.get(index)
    if (!members) memberLists.set(index, (members = findMembers(index, keyOf(index))))
    return members
  }

  const days = new Map<string, Breadth[]>()
  /** Minute by minute; kept for the days that were asked for last. */
  function breadthsOf(index: Security, dayIndex: number): readonly Breadth[] {
    const key = [keyOf(index), dayIndex, market.revision()].join()
    if (!days.has(key)) {
      if (days.size >= 100) days.delete(days.keys().next().value!)
      const places = ruleOn(tradeRules[index.kind.rule], dayIndex).minutes + 1
      days.set(key, breadthsOfDay(market, membersOf(index), dayIndex, places))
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
        breadth.worth += (price / unitOf(member)) * member.shares
        breadth.floatingWorth += (price / unitOf(member)) * member.floating
        const rise = 100 * (price / previous - 1)
        if (hasPrice && rise > (breadth.leader?.rise ?? -Infinity))
          breadth.leader = { member, rise }
      }
      breadths.set(key, breadth)
      return breadth
    },
  }
}
