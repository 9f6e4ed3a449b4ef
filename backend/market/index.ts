import { createBaskets } from './baskets'
import { createHeldPaths } from './day/heldPaths'
import { createIndexTrades } from './day/indexTrades'
import type { DayPath, PathBuilder } from './day/paths'
import { createCloses, unitOf, type Closes } from './history/closes'
import { createFacts, type Facts } from './history/facts'
import { createConversions, createIssued } from './history/issued'
import { lastTradedIndex } from './history/tradedDays'
import { createYearRanges, type YearRange } from './history/yearRange'
import { createModels, type Models } from './models'
import type { Series } from './models/walk'
import { createPresent } from './present'
import type { Quote } from './quote'
import { quoteAt } from './quoteAt'
import type { Security } from './security'
import { seriesAwake, seriesOfMeans, seriesOfPath } from './series'
import { setPrice } from './setPrice'
import { calendarOf, dayOfDate } from './time/calendar'
import { createClock, dateAt, type ClockOptions, type MarketClock } from './time/clock'
import type { Moment } from './time/moments'
import { dateOfIndex } from './time/rules'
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
  /** A company with the shares of its present day, or of another one, and the price level of one; anything else as it is. */
  issued: (security: Security, dayIndex?: number) => Security
  /** What a convertible's holder gives of its face value for a share on its present day. */
  conversionPrice: (convertible: Security) => number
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
  const moment = createPresent(clock, universe, () => held.revise())
  const held = createHeldPaths({ seed, closes, leaps, indexTradeOf, exactFrom }, moment)
  const { path, buildPath, revision, revise } = held
  const quote = (security: Security) => {
    const present = moment(security)
    return quoteAt(security, path(security, present.dayIndex), present, clock.now())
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

  const { factsOf, settlementOf, settlementBefore, interestOf } = createFacts(
    closes,
    indexTradeOf,
    held.meanOfDay,
  )
  const issuedOn = createIssued(closes)
  const conversionPriceOn = createConversions(closes, securityOf)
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
    issued: (security, dayIndex = moment(security).dayIndex) => issuedOn(security, dayIndex),
    conversionPrice: (convertible) => conversionPriceOn(convertible, moment(convertible).dayIndex),
    yearRange: (security) => yearRangeOf(security, moment(security).dayIndex),
    settlementOf,
    previousSettlement: (security) => settlementBefore(security, moment(security).dayIndex),
    interestOf,
    setPrice: (security, price) =>
      clock.hold(() => setPrice(market, { leaps, revise }, security, price)),
    revision,
  }
  const now = Math.floor(clock.now() / 60_000)
  const doubts = models.walks('doubts', 0.005, 1)
  const ground = {
    ...models,
    seed,
    date,
    now,
    get all() {
      return universe.presentSoFar
    },
    find: universe.find,
    priceOf,
    awakeOf: (key: string) => seriesAwake(market, securityOf(key), doubts),
    meanOf: (key: string) => seriesOfMeans(market, securityOf(key)),
    lastOf,
    conversionPriceOn,
    past: universe.past,
  }
  for (const family of kin) universe.enlist(family, ground)
  return market
}

/** The last price, or before the first one of a day the previous close. */
export const shownPrice = ({ hasPrice, last, previous, security }: Quote) =>
  (hasPrice ? last : previous) / unitOf(security)

/** The day whose close a quote compares itself with. */
export const previousCloseDate = ({ security, moment }: Quote) =>
  dateOfIndex(security, lastTradedIndex(security, moment.dayIndex - 1))
