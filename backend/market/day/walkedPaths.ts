import { limitsOf, unitOf, type Closes } from '../history/closes'
import { isFree } from '../history/tradedDays'
import { wobble } from '../models/walk'
import { fraction, hash, sequence } from '../random'
import { isIndex, type Security } from '../security'
import { onStep } from '../steps'
import { hoursOn, type TradeRule } from '../time/rules'
import { CLOSING_AUCTION, isThin } from './beats'
import type { IndexTrades } from './indexTrades'
import type { DayPath } from './paths'
import { shapeOf } from './shapes'
import { dayVolume } from './volumes'

export interface WalkSurroundings {
  seed: number
  closes: Closes
  indexTradeOf: IndexTrades
}

/** What is known of a day before anybody walks through it. Prices are whole numbers of the smallest change. */
interface Day {
  security: Security
  dayIndex: number
  previous: number
  close: number
  /** The limits. */
  down: number
  up: number
  /** How far the security goes in a usual day. */
  deviation: number
}

const noLimits = [1, Number.MAX_SAFE_INTEGER] as const

/** The part of the way from the previous close to a limit. */
const FAR_TO_LIMIT = 0.5

/** How much each minute strays from the day's course. What the hundreds of members of an index do makes up for itself. */
const strays = { share: { price: 0.75, volume: 1 }, index: { price: 0.2, volume: 0.05 } }

/** Shares, and so the indices that are made of them. */
const endsInAuction = (security: Security) =>
  security.region >= 0 || (isIndex(security) && security.kind.rule === 'share')

const isAtLimit = ({ close, down, up }: Day) => close === up || close === down

function openingOf(day: Day, random: () => number): number {
  const { security, dayIndex, previous, close, down, up, deviation } = day
  const news = deviation * 0.55 * (random() + random() - 1)
  const gap = (close - previous) * 0.4 * random() + news
  // Some shares are wanted, or shunned, so much that the auction gets to the limit.
  if (isAtLimit(day) && fraction(security.seed, dayIndex, 135) < 0.15) return close
  return Math.min(up, Math.max(down, onStep(security, Math.round(previous + gap))))
}

/** Where a day leads: to its top, which it reaches after a part of its time, and then to its end. */
function aimOf(day: Day, random: () => number): [top: number, reachedAt: number, end: number] {
  const { security, dayIndex, previous, close, down, up } = day
  const { seed: own, region } = security
  if (isAtLimit(day)) {
    // The price gets there early and aims a little beyond: the limit holds it, most of the time.
    const end = close + (close - previous) * random() * 0.08
    return [end, 0.04 + fraction(own, dayIndex, 130) ** 2 * 0.7, end]
  }
  const limit = close > previous ? up : down
  const isFar = (close - previous) / (limit - previous) > FAR_TO_LIMIT
  // Some that end well on the way to a limit have touched it in the morning.
  return region >= 0 && isFar && fraction(own, dayIndex, 133) < 0.2
    ? [limit + (limit - previous) * 0.08, 0.06 + fraction(own, dayIndex, 134) * 0.14, close]
    : [close, 1, close]
}

/** The price at each share of the day, but for what its minute strays from it. */
function courseOf(day: Day, random: () => number): (share: number) => number {
  const open = openingOf(day, random)
  const [top, reachedAt, end] = aimOf(day, random)
  return (share) =>
    share <= reachedAt
      ? open + ((top - open) * share) / reachedAt
      : top + (end - top) * Math.sqrt((share - reachedAt) / (1 - reachedAt))
}

/** With fewer lots a minute, some minutes have no deal. */
const FEW_LOTS = 5

/** The lots of a quiet day that are dealt once so many have come together: a deal takes a few at once. */
function dealtOf(lots: number, seed: number): number {
  const deals = Math.floor(lots / FEW_LOTS)
  return deals && deals * FEW_LOTS - (hash(seed, deals, 87) % FEW_LOTS)
}

/** The day's volume until each point, which adds up to the total. */
function fillVolumes(
  volumes: Float64Array,
  shape: Float32Array,
  { total, lot, stray, seed }: { total: number; lot: number; stray: number; seed: number },
  random: () => number,
) {
  let sum = 0
  for (let i = 0; i < volumes.length; i++) {
    sum += shape[i]! * (0.9 + (random() * random() * 2.6 - 0.65) * stray)
    volumes[i] = sum
  }
  const lots = total / sum / lot
  const isQuiet = total < FEW_LOTS * volumes.length * lot
  // The auction deals at least one, of what is dealt in at all.
  const least = total && 1
  for (let i = 0; i < volumes.length; i++) {
    const traded = volumes[i]! * lots
    volumes[i] = Math.max(least, isQuiet ? dealtOf(traded, seed) : Math.floor(traded)) * lot
  }
  volumes[volumes.length - 1] = total
}

/** Fills a random walk of deviation 1 that ends where it began. */
function bridge<Walk extends Float32Array | Float64Array>(walk: Walk, random: () => number): Walk {
  const count = walk.length - 1
  const step = 2.449 / Math.sqrt(count)
  walk[0] = 0
  for (let i = 1; i <= count; i++) walk[i] = walk[i - 1]! + (random() + random() - 1) * step
  const end = walk[count]!
  for (let i = 1; i <= count; i++) walk[i]! -= (end * i) / count
  return walk
}

/** What all securities of a rule share on a day, so that boards move together. */
interface CommonDay {
  move: Float32Array
  /** How busy each minute is: some keep everybody's hands full. */
  shape: Float32Array
}

export function createWalks({ seed, closes, indexTradeOf }: WalkSurroundings) {
  const commonDays = new Map<string, CommonDay>()
  function commonDayOf(rule: TradeRule, dayIndex: number): CommonDay {
    const key = `${rule.id}.${dayIndex}`
    let day = commonDays.get(key)
    if (!day) {
      const own = hash(seed, rule.id, dayIndex, 81)
      const random = sequence(own)
      const move = bridge(new Float32Array(rule.minutes + 1), random)
      const shape = Float32Array.from(
        shapeOf(rule),
        (usual, i) => usual * Math.exp(0.15 * wobble(own, i, 9) + 0.3 * (random() - 0.5)),
      )
      day = { move, shape }
      if (commonDays.size > 400) commonDays.clear()
      commonDays.set(key, day)
    }
    return day
  }

  function dayOf(security: Security, dayIndex: number, previous: number): Day {
    const { volatility, beta } = security.kind
    const close = closes.closeOf(security, dayIndex)
    const [down, up] = isFree(security, dayIndex) ? noLimits : limitsOf(security, previous)
    const deviation = (previous * Math.hypot(volatility, beta * 0.8)) / 100
    return { security, dayIndex, previous, close, down, up, deviation }
  }

  /** A day that finds its own way from the opening to the close that the history names. */
  return function fillWalkedDay(path: DayPath, security: Security, dayIndex: number) {
    const { previous, prices, highs, lows, dayHighs, dayLows, volumes, turnovers } = path
    const { kind, seed: own } = security
    const rule = hoursOn(security, dayIndex)
    const count = rule.minutes
    const day = dayOf(security, dayIndex, previous)
    const { close, down, up, deviation } = day
    const random = sequence(hash(own, dayIndex, 85))
    const common = commonDayOf(rule, dayIndex)
    const courseAt = courseOf(day, random)

    const trade = isIndex(security) ? indexTradeOf(security, dayIndex) : undefined
    const stray = strays[trade ? 'index' : 'share']
    const total = trade?.volume ?? dayVolume(security, dayIndex, close / previous - 1)
    const amounts = { total, lot: kind.lot, stray: stray.volume, seed: hash(own, dayIndex) }
    fillVolumes(volumes, common.shape, amounts, random)
    path.endsInAuction = endsInAuction(security)
    if (path.endsInAuction)
      volumes.fill(volumes[count - CLOSING_AUCTION]!, count - CLOSING_AUCTION, count)

    /** Many orders wait at a limit: a small wish to leave it does not open it. */
    const hold = deviation * (0.05 + fraction(own, dayIndex, 136) * 0.45)
    const reached = (wanted: number, before: number) => {
      const isHeld = (before === up || before === down) && Math.abs(wanted - before) < hold
      return isHeld ? before : Math.min(up, Math.max(down, wanted))
    }

    const ownMove = deviation * stray.price
    const commonMove = (previous * kind.beta * 0.55) / 100
    // The turnovers are known only with the prices: until then their room holds the walk.
    const walk = bridge(turnovers, random)
    const worth = trade?.volume
      ? (trade.turnover / trade.volume / (previous + close)) * 2
      : kind.multiplier / unitOf(security)
    prices[0] = highs[0] = lows[0] = dayHighs[0] = dayLows[0] = courseAt(0)
    turnovers[0] = volumes[0]! * prices[0]! * worth
    for (let i = 1; i <= count; i++) {
      const before = prices[i - 1]!
      const move = ownMove * walk[i]! + commonMove * common.move[i]!
      const wanted = onStep(security, Math.round(courseAt(i / count) + move))
      const traded = volumes[i]! - volumes[i - 1]!
      // Without a trade no price moves; what has no volume at all is an index or a rate.
      const price = i === count ? close : traded || !total ? reached(wanted, before) : before
      const isSealed = price === before && (price === up || price === down)
      const isAuction = path.endsInAuction && i === count
      const isCalm = !traded || isSealed || isAuction || isThin(security, traded)
      const reach = isCalm ? 0 : deviation * 0.07
      const above = Math.max(before, price) + Math.floor(random() * reach)
      const below = Math.min(before, price) - Math.floor(random() * reach)
      const high = Math.min(up, onStep(security, above))
      const low = Math.max(down, onStep(security, below))
      prices[i] = price
      highs[i] = high
      lows[i] = low
      dayHighs[i] = Math.max(dayHighs[i - 1]!, high)
      dayLows[i] = Math.min(dayLows[i - 1]!, low)
      const mean = isAuction ? price : (high + low + before + price) / 4
      turnovers[i] = turnovers[i - 1]! + traded * mean * worth
    }
  }
}
