/*
 * Finds the bond that stands for each class and term, and tells its yield. bondsOn ties a set of
 * bonds to one trading day; its rungsOf sorts them onto a ladder of terms, and its yields are
 * those of the day before. Tables and samples do this once for the present day, the history once
 * or twice for each morning in its range. Between calls only the bonds of the last range are kept.
 */
import { unescape } from 'node:querystring'
import { dateIn, text, type Params } from '../../http/call'
import { unitOf } from '../../market/history/closes'
import { dayKind, tradeOn } from '../../market/history/tradedDays'
import { yearsLeft } from '../../market/models/bonds'
import type { Security } from '../../market/security'
import { calendarOf, dateOfDay, dayOfDate } from '../../market/time/calendar'
import { dealerOf } from '../../market/universe/families/bonds/dealers'
import type { QuoteSource } from '../../quote/source'
import { dashed } from '../indicators'
import {
  comesNear,
  creditLadder,
  rateClasses,
  rateLadder,
  ratings,
  rungsOf,
  termFinder,
  type Ladder,
} from './benchmarkBonds'
import type { Queries, Query } from './query'

const YIELDS = 1
const NEWEST_ISSUES = 20
/** In trading days. */
const HISTORY = 1250

const { days } = calendarOf('china')

const MARKET = 'BONDCFES'

/** Some interbank bonds as of a trading day. */
function bondsOn({ market }: QuoteSource, bonds: readonly Security[], dayIndex: number) {
  // Needs a dayIndex of at least 1, since yields are read from the day before.
  const [yesterday, today] = [days[dayIndex - 1]!, days[dayIndex]!]
  // What has no chance of its own deals every minute.
  const dealsOf = (bond: Security) =>
    dayKind(bond, dayIndex) === 'trades' ? tradeOn(bond, dayIndex).kind.deals || 1 : 0
  return {
    bonds,
    today,
    // Ladders are judged by today and not by yesterday: what is listed, how many years are left
    // and what deals.
    rungsOf: (ladder: Ladder) => rungsOf(bonds, ladder, today, dealsOf),
    // The close comes from the bond's group of yields, not from the bond itself, whose close is no
    // yield.
    previousYield: (bond: Security) =>
      market.closes.previousClose(market.universe.groupOf(bond, YIELDS)!, dayIndex) / unitOf(bond),
    // Undefined when there is no valuation for that day; the matrix then shows "-".
    valuedYield: ({ bond }: Security) =>
      market.models.bonds.valuation(bond!(), '中债', yesterday)?.yield,
  }
}

const listed = ({ market }: QuoteSource) => market.universe.ofMarket(`${MARKET}.FBR`)

/**
 * The first listed bond speaks for all, so there must be at least one.
 */
const presentIndex = (source: QuoteSource) => source.market.moment(listed(source)[0]!).dayIndex

const marketOf = (source: QuoteSource) => bondsOn(source, listed(source), presentIndex(source))

/** The bonds of the last range that was asked for. Who looks at one benchmark after the other asks for the same. */
const lastRanges = new WeakMap<object, { range: string; bonds: readonly Security[] }>()

function bondsBetween({ market: { universe } }: QuoteSource, firstDay: number, lastDay: number) {
  const range = `${firstDay} ${lastDay}`
  // Keyed by the edition, so another edition never gets these bonds, and the entry can go when its
  // edition does. The list is handed out again as it is; callers must filter it into a new one and
  // not change it.
  const known = lastRanges.get(universe.edition)
  if (known?.range === range) return known.bonds
  const bonds = universe.listedBetween(MARKET, firstDay, lastDay)
  lastRanges.set(universe.edition, { range, bonds })
  return bonds
}

type LadderOf = (query: Params) => Ladder

const ofRates: LadderOf = (query) => rateLadder(Number(query.BondType))
/** A rating comes percent-encoded. */
const ofCredits: LadderOf = (query) =>
  creditLadder(Number(query.BondType), unescape(text(query, 'SubjectRating')))

/**
 * 0.25 years read "91D" and 2.5 years "2.50Y".
 */
const termText = (years: number) =>
  years < 1 ? `${Math.round(years * 365)}D` : `${years.toFixed(2)}Y`

const samples =
  (ladderOf: LadderOf): Query =>
  (source, query) => {
    const { rungsOf, today } = marketOf(source)
    const rung = rungsOf(ladderOf(query)).get(text(query, 'RemainingTerm'))
    // The order of the rung is kept, as its benchmark stands first. An unknown term gives no rows.
    return (rung?.samples ?? []).map(({ bond, gilCode, name }) => ({
      remainingterm: termText(yearsLeft(bond!(), today)),
      couponcode: gilCode,
      data_name: name,
      debtrating: bond!().rating ?? null,
    }))
  }

/** A day's yield is the close of the bond that was the benchmark on the next morning, so that nothing changes it later. */
const history =
  (ladderOf: LadderOf): Query =>
  (source, query) => {
    const present = presentIndex(source)
    const { indexAt } = calendarOf('china')
    const [begin, end] = ['BeginDate', 'EndDate'].map((name) => dayOfDate(dateIn(query, name)))
    // The first day to show: at most HISTORY trading days back, and otherwise the trading day that
    // follows the last one before BeginDate, so a range that begins on a weekend starts after it.
    const first = Math.max(present - HISTORY, indexAt(begin! - 1) + 1)
    // Each morning is one index after the day it tells of. Days 100 to 102 give the mornings 101,
    // 102 and 103. The last day shown is the one before the present, so no morning lies ahead of
    // the present day; a range turned round gives none.
    const mornings = Array.from(
      { length: Math.max(0, Math.min(present - 1, indexAt(end!)) - first + 1) },
      (_, passed) => first + passed + 1,
    )
    if (!mornings.length) return []
    const [ladder, term] = [ladderOf(query), text(query, 'RemainingTerm')]
    const range = [days[mornings[0]!]!, days[mornings.at(-1)!]!] as const
    const bonds = bondsBetween(source, ...range).filter(({ bond }) => ladder.fits(bond!()))
    // Most of the work is done anew for each morning, so bonds that cannot come near the term
    // within the range are sorted out once, up front.
    const near = bonds.filter(({ bond }) => comesNear(term, bond!(), ...range))
    return mornings.flatMap((morning) => {
      // With mustFill empty, this first try finds only a bond that truly lies near the term. A
      // filled term depends on which bonds the other terms have taken, and that cannot be told
      // from the near ones alone.
      const { rungsOf, previousYield } = bondsOn(source, near, morning)
      const benchmark =
        rungsOf({ ...ladder, mustFill: [] }).get(term)?.benchmark ??
        // Only where no bond is near do those of the other terms matter.
        bondsOn(source, bonds, morning).rungsOf(ladder).get(term)?.benchmark
      const date = dashed(dateOfDay(days[morning - 1]!))
      // The morning's previous close is the yield of the day in date. A day without a benchmark
      // gets no row.
      return benchmark ? [{ date, value: previousYield(benchmark) }] : []
    })
  }

const rateTable: Query = (source, query) => {
  const { rungsOf, previousYield } = marketOf(source)
  const filters = (query.Filters ?? []) as { Field: string; Value: string }[]
  // The filter holds the class's name, as in the rows; without it all classes are listed.
  const asked = filters.find(({ Field }) => Field === 'BondType')?.Value
  return rateClasses.flatMap(({ name }, index) => {
    if ((asked ?? name) !== name) return []
    return [...rungsOf(rateLadder(index + 1))].map(([remainingterm, { benchmark }]) => ({
      bondtype: name,
      remainingterm,
      couponcode: benchmark?.gilCode ?? null,
      historicaltrendofcouponcode: benchmark ? previousYield(benchmark) : null,
    }))
  })
}

/** Each cell is a JSON text of its own. */
const creditMatrix: Query = (source, query) => {
  const { rungsOf, previousYield, valuedYield } = marketOf(source)
  const cellOf = (bond: Security) =>
    JSON.stringify({
      昨收益率: previousYield(bond).toFixed(4),
      中债昨收益率: valuedYield(bond)?.toFixed(4) ?? '-',
      基准代码: bond.gilCode,
    })
  return ratings.map((rating) => {
    // A class number that is not known fits no bond, so its cells are all empty texts.
    const rungs = [...rungsOf(creditLadder(Number(query.BondType), rating))]
    const cells = rungs.map(([term, { benchmark }]) => [term, benchmark ? cellOf(benchmark) : ''])
    return { rating, ...Object.fromEntries(cells) }
  })
}

/** The youngest of the bonds that were issued for a term. */
const newIssues: Query = (source, query) => {
  const { fits, terms } = ofCredits(query)
  const termOf = termFinder(terms)
  // Goes by the term at issue, not by what is left: a 5Y bond with three years to go still counts
  // as 5Y. The map makes a new list, so the sort does not disturb the market's own.
  return marketOf(source)
    .bonds.map(({ name, bond }) => ({ name, bond: bond!() }))
    .filter(({ bond }) => fits(bond) && termOf(bond.years) === text(query, 'RemainingTerm'))
    .sort((a, b) => b.bond.issued - a.bond.issued)
    .slice(0, NEWEST_ISSUES)
    .map(({ name, bond }) => ({
      begindate: dashed(dateOfDay(bond.issued)),
      secuabbr: name,
      scale: bond.size,
      term: bond.years,
      debtrating: bond.rating ?? null,
      couponrate: bond.coupon,
      leadunderwriter: dealerOf(bond.seed, 0, 0),
    }))
}

/**
 * Rates and credits share samples and history; only the way to read a ladder from the query
 * differs.
 */
export const benchmarkQueries: Queries = {
  'FT.Bondamentals.Quotation.BenchmarkOfInterestRateDebt': rateTable,
  'FT.Bondamentals.Quotation.BenchmarkOfInterestRateDebtOfCoupon': samples(ofRates),
  'FT.Bondamentals.Quotation.BenchmarkOfInterestRateDebtOfHistoricalTrend': history(ofRates),
  'FT.Bondamentals.Quotation.BenchmarkOfCreditDebt': creditMatrix,
  'FT.Bondamentals.Quotation.BenchmarkOfCreditDebtOfCoupon': samples(ofCredits),
  'FT.Bondamentals.Quotation.BenchmarkOfCreditDebtOfHistoricalTrend': history(ofCredits),
  'FT.Bondamentals.Quotation.BenchmarkOfNewCreditBond': newIssues,
}
