/*
 * Answers the bond search and lists the industries and regions it can be narrowed by. A search
 * starts from the codes it is given or from all bonds, then passes them through the criteria one
 * key at a time, comparing the options wanted with those the bond falls under. The lists offer the
 * bonds' own values, so a chosen one can be sent back unchanged.
 */
import { rateClasses } from '@/dictionaries/market/bondClasses'
import { list } from '../../http/call'
import { yearsLeft, type Bond } from '../../market/models/bonds'
import type { Security } from '../../market/security'
import { dateOfDay, dayOfDate } from '../../market/time/calendar'
import { dateAt } from '../../market/time/clock'
import type { QuoteSource } from '../../quote/source'
import { exchangeNumber } from '../securities'
import { bySecurity, type Queries, type Query } from './query'

/** Terms, each with the years at which the next one begins. */
const terms = Object.entries({
  L3M: 0.25,
  L6M: 0.5,
  L9M: 0.75,
  L12M: 1,
  L3Y: 3,
  L5Y: 5,
  L7Y: 7,
  L10Y: 10,
  G10Y: Infinity,
})

const issuerRatings: Partial<Record<string, string>> = { AAA: 'AAA', 'AA+': 'GAA', AA: 'AA' }
/**
 * AA- counts as LAA for the bond's own rating, while as an issuer's rating it falls under OTHER.
 */
const debtRatings: typeof issuerRatings = { ...issuerRatings, 'AA-': 'LAA' }

/**
 * May give one value, an array or undefined; the search flattens the result and compares it as
 * text.
 */
type Options = (bond: Bond, today: number, security: Security) => unknown

/** By key of the search: the option that finds a bond, or several. */
const criteria: Record<string, Options> = {
  SecuMarkets: (_, __, security) => exchangeNumber(security),
  // A bond answers to its own class and to one of two wide groups, so either option finds it.
  BondType: ({ bondClass }) => [bondClass, bondClass in rateClasses ? 'QBLL' : 'QBXY'],
  CityInvestment: ({ cityInvestment }) => cityInvestment,
  // The first end above the years left wins, and an end itself belongs to the next term: 0.5 years
  // is L9M, not L6M. Infinity makes sure that a long bond finds a term.
  TermType: (bond, today) => terms.find(([, end]) => yearsLeft(bond, today) < end)![0],
  SubjectRating: ({ issuerRating = '' }) => issuerRatings[issuerRating] ?? 'OTHER',
  DebtRating: ({ rating = '' }) => debtRatings[rating] ?? 'OTHER',
  EnterpriseType: ({ enterprise }) => enterprise,
  CreditEnhancement: ({ enhancement }) => enhancement,
  Clause: ({ clause }) => clause,
  ParValue: ({ couponType }) => couponType,
  Industry: ({ industry }) => industry,
  Region: ({ region }) => region,
  // An issue date of 20240315 becomes 2024.
  Time: ({ issued }) => Math.floor(dateOfDay(issued) / 10_000),
}

const isConvertible = ({ type }: Security) => Number(type === 'D.CCF')

/** Convertibles, which trade like shares, come last. */
const allBonds = ({ market: { universe } }: QuoteSource) =>
  ['XSHG', 'XSHE', 'BONDCFES']
    .flatMap((market) => universe.ofMarket(market).filter(({ bond }) => bond))
    .sort((a, b) => isConvertible(a) - isConvertible(b))

/** The values of one key are alternatives, keys narrow one another, and an empty list allows all. */
const search: Query = (source, query) => {
  const today = dayOfDate(dateAt(source.market.clock.now()))
  const named = list(query, 'GilCodes')
  // Given codes keep their order; unknown ones and those that are no bonds drop out.
  let found = named.length ? bySecurity(source, named).filter(({ bond }) => bond) : allBonds(source)
  for (const [key, optionsOf] of Object.entries(criteria)) {
    const wanted = new Set(list(query, key))
    if (!wanted.size) continue
    // A term the bond lacks turns into the text "undefined", so it matches none of the listed
    // options.
    found = found.filter((one) =>
      [optionsOf(one.bond!(), today, one)].flat().some((option) => wanted.has(String(option))),
    )
  }
  // The code stands first because "json" answers are read by position, and the names are in lower
  // case because sorting looks fields up that way.
  return found.map(({ gilCode, name }) => ({ gilcode: gilCode, secuabbr: name }))
}

/** What the bonds have, each under its name as its code. */
const valuesOf =
  (term: 'industry' | 'region'): Query =>
  (source) =>
    [...new Set(allBonds(source).flatMap(({ bond }) => bond!()[term] ?? []))]
      .sort((a, b) => a.localeCompare(b, 'zh'))
      .map((name) => ({ name, code: name }))

export const bondSearchQueries: Queries = {
  'FT.Bondamentals.Bond.Search': search,
  'FT.Bondamentals.Bond.Industry': valuesOf('industry'),
  'FT.Bondamentals.Bond.Region': valuesOf('region'),
}
