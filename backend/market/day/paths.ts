import { asOn, dayKind, listingIndex, monthsOn } from '../history/tradedDays'
import { isIndex, isOption, type Security } from '../security'
import { hoursOn } from '../time/rules'
import { beijingSpans } from '../time/timeline'
import { createTradeOfAll } from './indexTrades'
import { fillPricedDay, meansOf, tradeAsMonths } from './pricedPaths'
import { sumContracts, tradeInAll } from './contracts'
import { sumParts } from './summedPaths'
import { addSwings } from './swings'
import { dayVolume } from './volumes'
import { createWalks, type WalkSurroundings } from './walkedPaths'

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
  /** How each minute swings, where the price moves in step with the models. */
  swings?: Int32Array
  /** Where the price had come to when trading went on behind a break, by the point of the pause; else it goes on there. */
  reopenings?: Map<number, number>
  /** The mean price until each minute, where the turnover does not tell it: it is that of others, or prices lie below 0. */
  means?: Float64Array
  /** Whether the orders of the last minutes wait for the close, which matches them at one price. */
  endsInAuction: boolean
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
    reopenings: undefined,
    means: undefined,
    endsInAuction: false,
  }
}

const pointsOf = (security: Security, dayIndex: number) => hoursOn(security, dayIndex).minutes + 1

function fillRestingDay(path: DayPath) {
  for (const prices of [path.prices, path.highs, path.lows, path.dayHighs, path.dayLows])
    prices.fill(path.previous)
  path.volumes.fill(0)
  path.turnovers.fill(0)
}

function createPassing() {
  const held = new Map<number, DayPath>()
  return function pathOf(build: PathBuilder, security: Security, dayIndex: number): DayPath {
    const points = pointsOf(security, dayIndex)
    let path = held.get(points)
    if (!path) held.set(points, (path = emptyPath(points)))
    return build(security, dayIndex, path)
  }
}

/** A day that is looked at once, and holds until the next one is. */
export const passingPath = createPassing()
/** A passing day of a member, while that of its index is passing, too. */
export const passingMember = createPassing()

/** Minutes from one dear price of an old day to the next. */
const OLD_STRIDE = 10

export type PathBuilder = ReturnType<typeof createPathBuilder>

export interface PathSurroundings extends WalkSurroundings {
  /** The minutes in which a price was set by hand. */
  leaps: ReadonlySet<number>
  pathOf: (security: Security, dayIndex: number) => DayPath
  /** The path of a day that is added to others at once. */
  partOf: (member: Security, dayIndex: number) => DayPath
  /**
   * From this day on the dear prices are computed for every minute. Before it an index is summed
   * only at its closes, an option priced every few minutes, and a variety's months summed by the day.
   */
  exactFrom: number
}

export function createPathBuilder(surroundings: PathSurroundings) {
  const { closes, leaps, pathOf, partOf, exactFrom } = surroundings
  const tradeOfAll = createTradeOfAll(closes)
  const fillWalkedDay = createWalks(surroundings)

  function fillDayOfModels(path: DayPath, security: Security, dayIndex: number) {
    const { kind, record, pricing } = security
    const spans = beijingSpans(security, dayIndex)
    const isDear = isOption(security) || kind.isDear
    const stride = isDear && dayIndex < exactFrom ? OLD_STRIDE : 1
    fillPricedDay(path, security, dayIndex, spans, stride)
    const months = monthsOn(security, dayIndex)
    if (months && dayIndex >= exactFrom) {
      const days = months.map((month) => pathOf(month, dayIndex).volumes)
      tradeAsMonths(path, security, (i) => days.reduce((sum, volumes) => sum + volumes[i]!, 0))
    } else if (months) {
      const share = dayVolume(security, dayIndex, 0) / path.volumes.at(-1)!
      tradeAsMonths(path, security, (i) => Math.round(path.volumes[i]! * share))
    }
    const { contracts } = pricing!()
    if (contracts) {
      // Only the mean price is left of the record's own deals.
      path.means = meansOf(path, security)
      if (dayIndex >= exactFrom) sumContracts(path, contracts(), dayIndex, spans, pathOf)
      else tradeInAll(path, tradeOfAll(contracts(), dayIndex))
    }
    // A fixing is one price, and between two deals nothing swings.
    if (hoursOn(security, dayIndex).isFixing) path.prices.fill(path.prices.at(-1)!)
    addSwings(path, security, spans, kind.deals ? undefined : leaps)
    if (record) path.turnovers.set(buildPath(record, dayIndex).turnovers)
  }

  /** The members whose days an index adds up, if it does. */
  function partsOf(security: Security, dayIndex: number) {
    const isSummed = dayIndex >= exactFrom || security.isAlwaysSummed
    const parts = isSummed
      ? security
          .parts?.(dayIndex)
          .filter(({ member, isLate }) => !isLate || listingIndex(member) <= dayIndex)
      : undefined
    const isInStep = parts?.every(({ member }) => member.kind.rule === security.kind.rule)
    return parts?.length && isInStep ? parts : undefined
  }

  function fillOwnDay(path: DayPath, security: Security, dayIndex: number) {
    const parts = partsOf(security, dayIndex)
    if (parts)
      sumParts(
        path,
        parts,
        (member) => partOf(member, dayIndex),
        (part) => closes.countingOf(part, dayIndex),
      )
    else fillWalkedDay(path, security, dayIndex)
    // Futures and options are made of indices.
    if (parts || isIndex(security))
      addSwings(path, security, beijingSpans(security, dayIndex), leaps)
  }

  /** Fills `into`, a path that nobody needs any more, if there is one. */
  function buildPath(present: Security, dayIndex: number, into?: DayPath): DayPath {
    const security = asOn(present, dayIndex)
    const path = into ?? emptyPath(pointsOf(security, dayIndex))
    path.previous = closes.previousClose(security, dayIndex)
    path.endsInAuction = false
    path.reopenings = undefined
    path.means = undefined
    if (dayKind(security, dayIndex) !== 'trades') fillRestingDay(path)
    else if (security.pricing) fillDayOfModels(path, security, dayIndex)
    else fillOwnDay(path, security, dayIndex)
    return path
  }
  return buildPath
}
