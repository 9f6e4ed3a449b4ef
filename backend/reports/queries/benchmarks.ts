import { unescape } from 'node:querystring'
import { dateIn, text, type Params } from '../../http/call'
import { unitOf } from '../../market/history/closes'
import { dayKind } from '../../market/history/tradedDays'
import { valuationMinuteOf, yearsLeft } from '../../market/models/bonds'
import { round } from '../../market/round'
import type { Security } from '../../market/security'
import { calendarOf, dateOfDay, dayOfDate } from '../../market/time/calendar'
import { dealerOf } from '../../market/universe/families/bonds/dealers'
import type { QuoteSource } from '../../quote/source'
import { dashed } from '../indicators'
import {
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

/** The interbank market as of its trading day. */
function marketOf({ market }: QuoteSource) {
  const bonds = market.universe.ofMarket('BONDCFES.FBR')
  const { dayIndex } = market.moment(bonds[0]!)
  const [yesterday, today] = [days[dayIndex - 1]!, days[dayIndex]!]
  const isDealt = (bond: Security) => dayKind(bond, dayIndex) === 'trades'
  return {
    bonds,
    dayIndex,
    today,
    rungsOf: (ladder: Ladder) => rungsOf(bonds, ladder, today, isDealt),
    previousYield: (bond: Security) =>
      market.closes.previousClose(market.universe.groupOf(bond, YIELDS)!, dayIndex) / unitOf(bond),
    valuedYield: ({ bond }: Security) =>
      market.models.bonds.valuation(bond!(), '中债', yesterday)?.yield,
  }
}

type LadderOf = (query: Params) => Ladder

const ofRates: LadderOf = (query) => rateLadder(Number(query.BondType))
/** A rating comes percent-encoded. */
const ofCredits: LadderOf = (query) =>
  creditLadder(Number(query.BondType), unescape(text(query, 'SubjectRating')))

const termText = (years: number) =>
  years < 1 ? `${Math.round(years * 365)}D` : `${years.toFixed(2)}Y`

const samples =
  (ladderOf: LadderOf): Query =>
  (source, query) => {
    const { rungsOf, today } = marketOf(source)
    const rung = rungsOf(ladderOf(query)).get(text(query, 'RemainingTerm'))
    return (rung?.samples ?? []).map(({ bond, gilCode, name }) => ({
      remainingterm: termText(yearsLeft(bond!(), today)),
      couponcode: gilCode,
      data_name: name,
      debtrating: bond!().rating ?? null,
    }))
  }

/** A benchmark keeps its term while its bonds come and go: it is their curve, led to the present bond's last close. */
const history =
  (ladderOf: LadderOf): Query =>
  (source, query) => {
    const { rungsOf, previousYield, dayIndex, today } = marketOf(source)
    const benchmark = rungsOf(ladderOf(query)).get(text(query, 'RemainingTerm'))?.benchmark
    if (!benchmark) return []
    const bond = benchmark.bond!()
    const onCurve = (day: number) =>
      source.market.models.curves.yieldOf(
        bond.spread,
        yearsLeft(bond, today),
        valuationMinuteOf(day),
      )
    const above = previousYield(benchmark) - onCurve(days[dayIndex - 1]!)
    const [first, last] = ['BeginDate', 'EndDate'].map((name) => dayOfDate(dateIn(query, name)))
    return [...days.subarray(Math.max(0, dayIndex - HISTORY), dayIndex)]
      .filter((day) => day >= first! && day <= last!)
      .map((day) => ({ date: dashed(dateOfDay(day)), value: round(onCurve(day) + above, 4) }))
  }

const rateTable: Query = (source, query) => {
  const { rungsOf, previousYield } = marketOf(source)
  const filters = (query.Filters ?? []) as { Field: string; Value: string }[]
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
    const rungs = [...rungsOf(creditLadder(Number(query.BondType), rating))]
    const cells = rungs.map(([term, { benchmark }]) => [term, benchmark ? cellOf(benchmark) : ''])
    return { rating, ...Object.fromEntries(cells) }
  })
}

/** The youngest of the bonds that were issued for a term. */
const newIssues: Query = (source, query) => {
  const { fits, terms } = ofCredits(query)
  const termOf = termFinder(terms)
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

export const benchmarkQueries: Queries = {
  'FT.Bondamentals.Quotation.BenchmarkOfInterestRateDebt': rateTable,
  'FT.Bondamentals.Quotation.BenchmarkOfInterestRateDebtOfCoupon': samples(ofRates),
  'FT.Bondamentals.Quotation.BenchmarkOfInterestRateDebtOfHistoricalTrend': history(ofRates),
  'FT.Bondamentals.Quotation.BenchmarkOfCreditDebt': creditMatrix,
  'FT.Bondamentals.Quotation.BenchmarkOfCreditDebtOfCoupon': samples(ofCredits),
  'FT.Bondamentals.Quotation.BenchmarkOfCreditDebtOfHistoricalTrend': history(ofCredits),
  'FT.Bondamentals.Quotation.BenchmarkOfNewCreditBond': newIssues,
}
