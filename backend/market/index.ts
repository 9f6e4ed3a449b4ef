import { createBaskets } from './baskets'
import {
  beatLength,
  beatsPerMinute,
  partOfMinute,
  phaseOf,
  timeOfBeat,
  type PartOfMinute,
} from './day/beats'
import { createIndexTrades } from './day/indexTrades'
import {
  createPathBuilder,
  passingMember,
  passingPath,
  type DayPath,
  type PathBuilder,
} from './day/paths'
import { createCloses, unitOf, type Closes } from './history/closes'
import { createFacts, type Facts } from './history/facts'
import { dayKind } from './history/tradedDays'
import { createYearRanges, type YearRange } from './history/yearRange'
import { createModels, type Models } from './models'
import type { Series } from './models/walk'
import { isSettling, type Quote } from './quote'
import { isSettledOnMean, type Security } from './security'
import { seriesOfMeans, seriesOfPath } from './series'
import { setPrice } from './setPrice'
import { onStep } from './steps'
import { calendarOf, dateOfDay, dayOfDate } from './time/calendar'
import { createClock, dateAt, type ClockOptions, type MarketClock } from './time/clock'
import { addLateSession } from './time/lateSession'
import { momentOf, spansOf, type Moment } from './time/moments'
import { dateInMonth, monthOfDate } from './time/months'
import { tradeRules, regionOf } from './time/rules'
import { aheadOfBeijing } from './time/timeline'
import { standAtLastTick } from './trading/lastTick'
import { createUniverse, type Universe } from './universe'
import { families } from './universe/families'
import type { Family } from './universe/family'

export interface MarketOptions extends ClockOptions {
  securities?: number
  seed?: number
}

export interface Market {
  clock: MarketClock
  universe: Universe
  models: Models
  closes: Closes
  /** The shares behind an index. */
  membersOf: (index: Security) => readonly Security[]
  /** Where a security's trading day stands now. */
  moment: (security: Security) => Moment
  path: (security: Security, dayIndex: number) => DayPath
  buildPath: PathBuilder
  quote: (security: Security) => Quote
  /** What the days before say about a security's present day, or about another one. */
  facts: (security: Security, dayIndex?: number) => Facts
  /** The extremes of the year before a security's present day. */
  yearRange: (security: Security) => YearRange
  settlementOf: (security: Security, dayIndex: number) => number
  /** What the changes of a contract's present day are measured from. */
  previousSettlement: (security: Security) => number
  interestOf: (security: Security, dayIndex: number) => number
  /** Lets a security trade at a price from now on. */
  setPrice: (security: Security, price: number) => void
  /** Grows with every price that is set: what was computed before may no longer hold. */
  revision: () => number
}

/** Its price follows from no other. */
const isOwn = ({ pricing, parts }: Security) => !pricing && !parts

export function createMarket(options: MarketOptions, kin: readonly Family[] = families): Market {
  const seed = options.seed ?? 1
  const clock = createClock(options)
  const date = dateAt(clock.now())
  const universe = createUniverse({ seed, securities: options.securities ?? 5500, date })
  const models = createModels(seed)
  const membersOf = createBaskets(universe)
  const closes = createCloses(seed, membersOf)
  const leaps = new Set<number>()
  const exactFrom = calendarOf('china').indexAt(dayOfDate(date)) - 5
  const indexTradeOf = createIndexTrades({ closes, membersOf, exactFrom })
  const partOf = (member: Security, dayIndex: number) =>
    isOwn(member) && dayIndex !== moment(member).dayIndex
      ? passingMember(buildPath, member, dayIndex)
      : path(member, dayIndex)
  const surroundings = { seed, closes, leaps, pathOf: path, partOf, indexTradeOf, exactFrom }
  const build = createPathBuilder(surroundings)
  const keyOfDay = (security: Security, dayIndex: number) => security.index * 8192 + dayIndex
  /** Mean prices of days, which outlast their paths: contracts are settled on them. */
  const means = new Map<number, number>()
  const buildPath: PathBuilder = (security, dayIndex, into) => {
    const day = build(security, dayIndex, into)
    if (isSettledOnMean(security))
      means.set(keyOfDay(security, dayIndex), meanOfPath(security, day))
    return day
  }
  function meanOfDay(security: Security, dayIndex: number): number {
    const key = keyOfDay(security, dayIndex)
    if (!means.has(key)) passingPath(buildPath, security, dayIndex)
    return means.get(key)!
  }
  let revision = 0

  // All securities that trade alike share one moment, as long as the clock shows the same time.
  const slots = new Map<string, number>()
  const slotOf = ({ kind, market }: Security) => {
    const key = kind.rule + market
    if (!slots.has(key)) slots.set(key, slots.size)
    return slots.get(key)!
  }
  const slotsOfAll: number[] = []
  const moments: (Moment | undefined)[] = []
  let momentsTime = 0
  function moment(security: Security): Moment {
    const now = clock.now()
    if (now !== momentsTime) {
      moments.length = 0
      momentsTime = now
      turnTo(now)
    }
    const slot = (slotsOfAll[security.index] ??= slotOf(security))
    return (moments[slot] ??= momentNow(security, now))
  }
  let month = monthOfDate(date)
  /** Over a night the market becomes that of the new day. */
  function turnTo(now: number) {
    universe.turnTo(Math.floor(now / 86_400_000))
    const present = monthOfTrading(now)
    if (month === present) return
    month = present
    universe.turnToMonth(dateInMonth(month, 1))
  }
  function momentNow({ kind, market }: Security, now: number): Moment {
    const shift = aheadOfBeijing(market, dateAt(now))
    return momentOf(tradeRules[kind.rule], now + shift * 60_000)
  }

  // Every security keeps its latest day; of other days only some.
  const today: { dayIndex: number; path: DayPath; revision: number }[] = []
  const others = new Map<number, DayPath>()
  function otherPath(security: Security, dayIndex: number): DayPath {
    const key = keyOfDay(security, dayIndex)
    let path = others.get(key)
    if (!path) {
      path = buildPath(security, dayIndex)
      if (others.size >= 600) others.delete(others.keys().next().value!)
      others.set(key, path)
    }
    return path
  }
  function path(security: Security, dayIndex: number): DayPath {
    const held = today[security.index]
    if (held?.dayIndex === dayIndex && (isOwn(security) || held.revision === revision))
      return held.path
    if (dayIndex !== moment(security).dayIndex) return otherPath(security, dayIndex)
    const fresh = buildPath(security, dayIndex)
    today[security.index] = { dayIndex, path: fresh, revision }
    return fresh
  }

  function quote(security: Security): Quote {
    const now = moment(security)
    const { dayIndex, status, elapsed } = now
    const day = path(security, dayIndex)
    const { rule } = now
    const isTrading = status === 'TRADE'
    const phase = isTrading ? phaseOf(security) : 0
    const passed = Math.max(0, elapsed - phase)
    const minute = Math.min(rule.minutes, Math.floor(passed / 60_000))
    const beat = minute < rule.minutes ? Math.floor((passed - minute * 60_000) / beatLength) : 0
    const part = beat ? partOfMinute(security, dayIndex, day, minute, beat) : restingAt(day, minute)
    const result: Quote = {
      security,
      path: day,
      moment: now,
      status,
      hasPrice: true,
      previous: day.previous,
      open: day.prices[0]!,
      last: part.last,
      high: Math.max(day.dayHighs[minute]!, part.high),
      low: Math.min(day.dayLows[minute]!, part.low),
      volume: day.volumes[minute]! + part.volume,
      turnover: day.turnovers[minute]! + part.turnover,
      lateVolume: 0,
      minute,
      part,
      time: isTrading ? now.time - ((elapsed - phase) % beatLength) : now.time,
      change: minute * beatsPerMinute + beat,
    }

    // A fixing bears the time at which it was made.
    if (rule.isFixing) result.time = now.time - elapsed

    if (security.kind.volume && !day.volumes[rule.minutes]) {
      const kind = dayKind(security, dayIndex)
      result.hasPrice = false
      if (kind === 'suspended') result.status = 'STOPT'
    } else if (isSettling(result)) {
      // The auction's price settles while orders come in.
      const share = now.auctionShare
      const settled = day.previous + (result.open - day.previous) * share
      result.last = onStep(security, Math.round(settled))
      result.open = result.high = result.low = result.last
      result.volume = result.turnover = 0
      result.change = Math.floor(share * 200)
    } else if (status === 'START' || status === 'PRETR') {
      result.hasPrice = false
      result.last = day.previous
      result.volume = result.turnover = 0
    } else if (!result.volume && security.kind.volume) {
      result.hasPrice = false
    } else if (status === 'OCALL') {
      result.time = timeOfBeat(security, spansOf(now.rule, dayIndex), 0)
    } else addLateSession(result, clock.now())
    if (security.kind.standsStill) standAtLastTick(result)
    return result
  }

  function revise() {
    revision++
    others.clear()
    means.clear()
  }

  function securityOf(key: string): Security {
    const security = universe.find(key)
    if (!security) throw new Error(`no security ${key}`)
    return security
  }

  function priceOf(key: string): Series {
    const security = securityOf(key)
    return security.pricing?.().price ?? seriesOfPath(market, security)
  }

  const lastOf = (key: string) => shownPrice(quote(securityOf(key)))

  const { factsOf, settlementOf, interestOf } = createFacts(closes, indexTradeOf, meanOfDay)
  const yearRangeOf = createYearRanges(closes, buildPath)
  const facts = (security: Security, dayIndex = moment(security).dayIndex) =>
    factsOf(security, dayIndex)

  const market: Market = {
    clock,
    universe,
    models,
    closes,
    membersOf,
    moment,
    path,
    buildPath,
    quote,
    facts,
    yearRange: (security) => yearRangeOf(security, moment(security).dayIndex),
    settlementOf,
    // A main contract that has changed is measured as its new month is.
    previousSettlement: (security) =>
      settlementOf(security.pricing?.().month?.() ?? security, moment(security).dayIndex - 1),
    interestOf,
    setPrice: (security, price) =>
      clock.hold(() => setPrice(market, { leaps, revise }, security, price)),
    revision: () => revision,
  }
  const now = Math.floor(clock.now() / 60_000)
  const ground = {
    ...models,
    seed,
    date,
    now,
    all: universe.listedSoFar,
    find: universe.find,
    priceOf,
    meanOf: (key: string) => seriesOfMeans(market, securityOf(key)),
    lastOf,
  }
  for (const family of kin) universe.enlist(family, ground)
  return market
}

/** An evening belongs to the next day. */
const monthOfTrading = (time: number) => monthOfDate(momentOf(tradeRules.nightFuture, time).date)

/** The last price, or before the first one of a day the previous close. */
export const shownPrice = ({ hasPrice, last, previous, security }: Quote) =>
  (hasPrice ? last : previous) / unitOf(security)

export const dateOfIndex = (security: Security, dayIndex: number) =>
  dateOfDay(calendarOf(regionOf(security)).days[dayIndex]!)

/** What a whole day's deals have cost on the mean, or its price on a day without any. */
function meanOfPath(security: Security, { prices, volumes, turnovers }: DayPath): number {
  const end = prices.length - 1
  if (!volumes[end]) return prices[end]!
  return Math.round((turnovers[end]! / volumes[end]! / security.kind.multiplier) * unitOf(security))
}

/** Between two minutes nothing has been traded yet. */
function restingAt(day: DayPath, minute: number): PartOfMinute {
  const last = day.prices[minute]!
  return { last, high: last, low: last, volume: 0, turnover: 0 }
}
