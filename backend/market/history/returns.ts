import { deviation, fraction, hash } from '../random'
import type { Security } from '../security'
import { calendarOf, type Region } from '../time/calendar'
import { regionOf } from '../time/rules'
import { concepts } from '../universe/sectors'
import { dayKind, FREE_DAYS, listingIndex } from './tradedDays'

/** How much of a region's days all markets share, and how much those of China and Hong Kong. */
const inCommon: Partial<Record<Region, [world: number, east: number]>> = {
  china: [0.35, 0.75],
  hongKong: [0.55, 0.6],
}
const WESTERN = [0.85, 0] as const

/** One day in so many begins a run of days at a share's limit. */
const RUN_ODDS = 900
/** From this worth of its free float on, in yuan, neither talk nor news carries a company to its limit. */
const GIANT = 1.5e11
const isGiant = ({ floating, base }: Security) => floating * base > GIANT

/** One share in so many of a concept that everybody talks about gets to its limit. */
const TALKED_UP = 14

/** How far days go by themselves, before a history leads them to where it must end. In per cent but for the filled ones. */
export function createReturns(seed: number) {
  /** What a region's whole market does on a day. */
  const marketReturns = new Map<Region, Float32Array>()
  function marketReturnsOf(region: Region): Float32Array {
    let returns = marketReturns.get(region)
    if (!returns) {
      const own = hash(seed, region.length, region.charCodeAt(0))
      const [world, east] = inCommon[region] ?? WESTERN
      const rest = Math.sqrt(1 - world ** 2 - east ** 2)
      returns = Float32Array.from(calendarOf(region).days, (day, index) => {
        const mood =
          world * deviation(seed, day, 67) +
          east * deviation(seed, day, 68) +
          rest * deviation(own, index)
        return mood * (0.55 + 0.9 * fraction(own, index >> 4, 1))
      })
      marketReturns.set(region, returns)
    }
    return returns
  }

  /** What an industry's shares have in common from a day on. */
  const industryMoves = new Map<number, Float64Array>()
  function industryMovesOf(industry: number, first: number, length: number): Float64Array {
    const key = industry * 65_536 + first
    let moves = industryMoves.get(key)
    if (!moves) {
      const moveAt = (_: unknown, i: number) => 0.7 * deviation(seed, industry, first + i, 77)
      industryMoves.set(key, (moves = Float64Array.from({ length }, moveAt)))
    }
    return moves
  }

  /** The concepts that everybody talks about, for two days each. */
  const talk = Uint8Array.from(
    { length: calendarOf('china').days.length / 2 + 1 },
    (_, turn) => hash(seed, turn, 69) % concepts.length,
  )

  /** What becomes of a share's usual change, day after day: talk, runs at its limit and its first days pull it away. */
  function excitementOf(share: Security) {
    const { kind } = share
    const themes = isGiant(share) ? [] : share.concepts
    const odds = isGiant(share) ? Infinity : RUN_ODDS
    const listed = listingIndex(share)
    let run = 0
    return (usual: number, dayIndex: number, mood: number, chance: number) => {
      const isTalkedOf = themes.includes(talk[dayIndex >> 1]!)
      const direction = mood < -1 ? -1 : 1
      if (!run && (chance >>> 6) % odds === 0)
        run = (1 + ((chance >>> 20) % 4)) * (chance >>> 30 ? 1 : -1)
      const leap =
        Math.sign(run) || (isTalkedOf && (chance >>> 9) % TALKED_UP === 0 ? direction : 0)
      run -= Math.sign(run)
      if (dayIndex === listed) return 20 + (chance % 700) / 10
      const change = leap
        ? // On the boards with wide limits most stop half way.
          leap * 1.15 * Math.min(kind.limit, (chance >>> 28) % 3 ? 10 : 20)
        : usual + (isTalkedOf ? direction * 1.5 : 0)
      return dayIndex > listed && dayIndex < listed + FREE_DAYS ? 2 * change : change
    }
  }

  /** Fills in the days from `first` on; those without trade have no return. */
  function fillReturns(returns: Float64Array, security: Security, first: number) {
    const { kind, seed: own, region, industry } = security
    const { volatility, beta, limit } = kind
    const market = marketReturnsOf(regionOf(security))
    const isShare = region >= 0
    const ofIndustry = isShare ? industryMovesOf(industry, first, returns.length) : undefined
    const excited = isShare && limit ? excitementOf(security) : undefined
    const newsWeight = isGiant(security) ? 1.5 : 4
    let [sum, days] = [0, 0]
    returns.fill(0)
    for (let i = 0; i < returns.length; i++) {
      const dayIndex = first + i
      if (dayKind(security, dayIndex) !== 'trades') continue
      days++
      // One day in fifty brings a company news. A fund holds too many of them to notice.
      const chance = excited ? hash(own, dayIndex, 75) : 1
      const surprise = chance % 50 === 0 ? newsWeight : 1
      const mood = market[dayIndex] ?? 0
      const usual =
        (ofIndustry ? ofIndustry[i]! : 0) +
        beta * mood +
        volatility * surprise * deviation(own, dayIndex, 76)
      const change = excited ? excited(usual, dayIndex, mood, chance) : usual
      sum += returns[i] = change / 100
    }
    return { days, sum }
  }

  return { marketReturnsOf, fillReturns }
}
