import { limitsOf, unitOf, type Closes } from '../history/closes'
import { isFree, dayKind } from '../history/tradedDays'
import { fraction, hash, sequence } from '../random'
import { isIndex, type Security } from '../security'
import { onStep } from '../steps'
import { ruleOn, tradeRules, type TradeRule } from '../time/rules'
import { beijingSpans } from '../time/timeline'
import { isThin } from './beats'
import type { IndexTrades } from './indexTrades'
import { fillPricedDay, tradeAsMonths } from './pricedPaths'
import { sumParts } from './summedPaths'
import { addSwings } from './swings'
import { dayVolume, shapeOf } from './volumes'

/**
 * One security's day, minute by minute. Point 0 is the opening auction, point i the state after i
 * minutes. Prices are whole numbers of the smallest change; volume and turnover are the day's so far.
 */
export interface DayPath {
  previous: number
  prices: Int32Array
  /** Extremes of the minute that ends here. */
  highs: Int32Array
  lows: Int32Array
  /** Extremes of the day until here. */
  dayHighs: Int32Array
  dayLows: Int32Array
  volumes: Float64Array
  turnovers: Float64Array
  /** Of what moves in step with the models: how each minute swings. */
  swings?: Int32Array
}

export function emptyPath(points: number): DayPath {
  const whole = new Int32Array(points * 5)
  const sums = new Float64Array(points * 2)
  const part = (index: number) => whole.subarray(index * points, (index + 1) * points)
  return {
    previous: 0,
    prices: part(0),
    highs: part(1),
    lows: part(2),
    dayHighs: part(3),
    dayLows: part(4),
    volumes: sums.subarray(0, points),
    turnovers: sums.subarray(points),
    swings: undefined,
  }
}

function createPassing() {
  const held = new Map<number, DayPath>()
  return function pathOf(build: PathBuilder, security: Security, dayIndex: number): DayPath {
    const points = ruleOn(tradeRules[security.kind.rule], dayIndex).minutes + 1
    let path = held.get(points)
    if (!path) held.set(points, (path = emptyPath(points)))
    return build(security, dayIndex, path)
  }
}

/** A day that is looked at once, and holds until the next one is. */
export const passingPath = createPassing()
/** The same for a member of an index, whose own day may be passing. */
export const passingMember = createPassing()

const oldOptionStride = 10

/** The part of the way from the previous close to a limit. */
const FAR_TO_LIMIT = 0.5

export type PathBuilder = ReturnType<typeof createPathBuilder>

interface Surroundings {
  seed: number
  closes: Closes
  /** The minutes in which a price was set by hand. */
  leaps: ReadonlySet<number>
  pathOf: (security: Security, dayIndex: number) => DayPath
  /** The same for a day that is added to others at once. */
  partOf: (member: Security, dayIndex: number) => DayPath
  indexTradeOf: IndexTrades
  /**
   * From this day on the dear prices are computed for every minute. Before it an index is summed
   * only at its closes, an option priced every few minutes, and a variety's months summed by the day.
   */
  exactFrom: number
}

export function createPathBuilder({
  seed,
  closes,
  leaps,
  pathOf,
  partOf,
  indexTradeOf,
  exactFrom,
}: Surroundings) {
  /** The wandering that all securities of a rule share on a day, so that boards move together. */
  const commonMoves = new Map<string, Float32Array>()
  function commonMoveOf(rule: TradeRule, dayIndex: number): Float32Array {
    const key = `${rule.id}.${dayIndex}`
    let move = commonMoves.get(key)
    if (!move) {
      move = bridge(sequence(hash(seed, rule.id, dayIndex, 81)), rule.minutes)
      if (commonMoves.size > 400) commonMoves.clear()
      commonMoves.set(key, move)
    }
    return move
  }

  /** Fills `into`, a path that nobody needs any more, if there is one. */
  return function buildPath(security: Security, dayIndex: number, into?: DayPath): DayPath {
    const { kind, seed: own } = security
    const rule = ruleOn(tradeRules[kind.rule], dayIndex)
    const count = rule.minutes
    const previous = closes.previousClose(security, dayIndex)
    const points = count + 1
    const path = into ?? emptyPath(points)
    path.previous = previous
    if (dayKind(security, dayIndex) !== 'trades') {
      for (const prices of [path.prices, path.highs, path.lows, path.dayHighs, path.dayLows]) {
        prices.fill(previous)
      }
      path.volumes.fill(0)
      path.turnovers.fill(0)
      return path
    }

    if (security.pricing) {
      const spans = beijingSpans(security, dayIndex)
      const stride = security.strike && dayIndex < exactFrom ? oldOptionStride : 1
      fillPricedDay(path, security, dayIndex, spans, stride)
      const months = security.pricing().months?.()
      if (months && dayIndex >= exactFrom) {
        const days = months.map((month) => pathOf(month, dayIndex).volumes)
        tradeAsMonths(path, security, (i) => days.reduce((sum, volumes) => sum + volumes[i]!, 0))
      } else if (months) {
        const share = dayVolume(security, dayIndex, 0) / path.volumes[count]!
        tradeAsMonths(path, security, (i) => Math.round(path.volumes[i]! * share))
      }
      // A fixing is one price, and between two deals nothing swings.
      if (rule.isFixing) path.prices.fill(path.prices[count]!)
      addSwings(path, spans, kind.deals ? undefined : leaps)
      if (security.record) path.turnovers.set(buildPath(security.record, dayIndex).turnovers)
      return path
    }

    const isSummed = dayIndex >= exactFrom || security.isAlwaysSummed
    const parts = isSummed ? security.parts?.(dayIndex) : undefined
    if (parts?.length && parts.every(({ member }) => member.kind.rule === kind.rule)) {
      sumParts(path, parts, (member) => partOf(member, dayIndex))
      addSwings(path, beijingSpans(security, dayIndex), leaps)
      return path
    }

    const close = closes.closeOf(security, dayIndex)
    const [down, up] = isFree(security, dayIndex)
      ? [1, Number.MAX_SAFE_INTEGER]
      : limitsOf(security, previous)
    const { prices, highs, lows, dayHighs, dayLows, volumes, turnovers } = path
    const random = sequence(hash(own, dayIndex, 85))
    const deviationOfDay = (previous * Math.hypot(kind.volatility, kind.beta * 0.8)) / 100
    const isAtLimit = close === up || close === down
    const gap = (close - previous) * 0.35 * random() + deviationOfDay * 0.25 * (random() - 0.5)
    const usual = Math.min(up, Math.max(down, onStep(security, Math.round(previous + gap))))
    // Some are wanted so much that the auction gets there.
    const open = isAtLimit && fraction(own, dayIndex, 135) < 0.15 ? close : usual
    // A day that ends at its limit gets there early and aims a little beyond: the limit holds it, most of the time.
    const end = close + (isAtLimit ? (close - previous) * random() * 0.08 : 0)
    const arrival = isAtLimit ? 0.04 + fraction(own, dayIndex, 130) ** 2 * 0.7 : 1
    // Some that end well on the way to a limit have touched it in the morning.
    const limit = close > previous ? up : down
    const fallsBack =
      security.region >= 0 &&
      !isAtLimit &&
      (close - previous) / (limit - previous) > FAR_TO_LIMIT &&
      fraction(own, dayIndex, 133) < 0.2
    const peak = fallsBack ? 0.06 + fraction(own, dayIndex, 134) * 0.14 : arrival
    const top = fallsBack ? limit + (limit - previous) * 0.08 : end
    const trendAt = (share: number) =>
      share <= peak
        ? open + ((top - open) * share) / peak
        : top + (end - top) * Math.sqrt((share - peak) / (1 - peak))

    const trade = isIndex(security) ? indexTradeOf(security, dayIndex) : undefined
    // What members do for themselves makes up for each other.
    const ownMove = deviationOfDay * (trade ? 0.2 : 0.75)
    const commonMove = (previous * kind.beta * 0.55) / 100
    const common = commonMoveOf(rule, dayIndex)
    const shape = shapeOf(rule)
    const total =
      trade?.volume ?? (kind.volume ? dayVolume(security, dayIndex, close / previous - 1) : 0)

    let shapeSum = 0
    for (let i = 0; i < points; i++) {
      // Of an index, hundreds of members make up for each other.
      const busyness = 0.9 + (random() * random() * 2.6 - 0.65) * (trade ? 0.05 : 1)
      shapeSum += shape[i]! * busyness
      volumes[i] = shapeSum
    }
    const perShape = total / shapeSum / kind.lot

    /** Many orders wait at a limit: a small wish to leave it does not open it. */
    const hold = deviationOfDay * (0.05 + fraction(own, dayIndex, 136) * 0.45)
    const reached = (wanted: number, before: number) => {
      const isHeld = (before === up || before === down) && Math.abs(wanted - before) < hold
      return isHeld ? before : Math.min(up, Math.max(down, wanted))
    }

    const step = 2.449 / Math.sqrt(count)
    let walk = 0
    for (let i = 1; i < points; i++) {
      walk += (random() + random() - 1) * step
      turnovers[i] = walk
    }

    prices[0] = highs[0] = lows[0] = dayHighs[0] = dayLows[0] = open
    volumes[0] = Math.floor(volumes[0]! * perShape) * kind.lot
    const worth = trade
      ? (trade.turnover / trade.volume / (previous + close)) * 2
      : kind.multiplier / unitOf(security)
    turnovers[0] = volumes[0]! * open * worth
    for (let i = 1; i < points; i++) {
      const before = prices[i - 1]!
      const share = i / count
      const move = ownMove * (turnovers[i]! - walk * share) + commonMove * common[i]!
      const wanted = onStep(security, Math.round(trendAt(share) + move))
      const volume = i === count ? total : Math.floor(volumes[i]! * perShape) * kind.lot
      volumes[i] = Math.max(volume, volumes[i - 1]!)
      const traded = volumes[i]! - volumes[i - 1]!
      // Without a trade no price moves; what has no volume at all is an index or a rate.
      const price = i === count ? close : traded || !total ? reached(wanted, before) : before
      const isSealed = price === before && (price === up || price === down)
      const isCalm = !traded || isSealed || isThin(security, traded)
      const reach = isCalm ? 0 : deviationOfDay * 0.07
      const above = Math.max(before, price) + Math.floor(random() * reach)
      const below = Math.min(before, price) - Math.floor(random() * reach)
      const high = Math.min(up, onStep(security, above))
      const low = Math.max(down, onStep(security, below))
      prices[i] = price
      highs[i] = high
      lows[i] = low
      dayHighs[i] = Math.max(dayHighs[i - 1]!, high)
      dayLows[i] = Math.min(dayLows[i - 1]!, low)
      turnovers[i] = turnovers[i - 1]! + traded * ((high + low + before + price) / 4) * worth
    }
    // Futures and options are made of indices.
    if (isIndex(security)) addSwings(path, beijingSpans(security, dayIndex), leaps)
    return path
  }
}

/** A random walk of deviation 1 that ends where it began. */
function bridge(random: () => number, count: number): Float32Array {
  const walk = new Float32Array(count + 1)
  const step = 2.449 / Math.sqrt(count)
  for (let i = 1; i <= count; i++) walk[i] = walk[i - 1]! + (random() + random() - 1) * step
  const end = walk[count]!
  for (let i = 1; i <= count; i++) walk[i]! -= (end * i) / count
  return walk
}
