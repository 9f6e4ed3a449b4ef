/*
 * Runs the bond queries against a market stopped on 25 December 2026 and checks the answers
 * against the bonds themselves. A search yields codes, the codes lead back to the bonds of the
 * universe, and a predicate written apart from the search's own criteria then judges what was
 * found. The later tests cover how values and keys combine, and the order of the answer.
 */
import { expect, it } from 'vitest'
import type { Bond } from '../../market/models/bonds'
import { dateOfDay, dayOfDate } from '../../market/time/calendar'
import { stoppedMarket } from '../../testing/market'
import { answerQuery } from '.'

const { source, market } = stoppedMarket({ date: 20261225 })

/**
 * WriteType "json" turns a row into a bare array of values, so the helpers below read columns by
 * position, the code being the first.
 */
const rowsOf = (name: string, query: object = {}) =>
  answerQuery(source, { ApiName: `FT.Bondamentals.Bond.${name}`, WriteType: 'json', ...query }).data
    .rows as string[][]
const search = (query: object) => rowsOf('Search', query).map(([code]) => code!)
const bondsOf = (query: object) =>
  search(query).map((code) => market.universe.byGilCode.get(code)!.bond!())

const left = ({ matures }: Bond) => (matures - dayOfDate(20261225)) / 365.25
/**
 * The slack of 0.03 years, about eleven days, absorbs differences in how years are counted near a
 * boundary: L6M accepts 0.22 to 0.53 years.
 */
const between = (from: number, to: number) => (bond: Bond) =>
  left(bond) > from - 0.03 && left(bond) < to + 0.03
/**
 * For options spelled exactly as the bond's own value; those that are renamed or grouped, such as
 * GAA for AA+, need a predicate of their own.
 */
const same = (key: string, term: keyof Bond, options: string) =>
  options.split(' ').map((option): Case => [key, option, (bond) => bond[term] === option])

type Case = [key: string, option: string | number, has: (bond: Bond) => boolean]

it.each<Case>([
  ...same('BondType', 'bondClass', 'GZ GK FGK DFZ NCD QTLLZ DR CDR ZP QYZ FIZ GSZ PPN ABS QTXYZ'),
  ['BondType', 'QBLL', ({ bondClass, issuerRating }) => !issuerRating || bondClass === 'NCD'],
  ['BondType', 'QBXY', ({ bondClass }) => !/^(GZ|GK|FGK|DFZ|NCD|QTLLZ)$/.test(bondClass)],
  ...same('CityInvestment', 'cityInvestment', 'CTZ CYZ'),
  ['TermType', 'L3M', between(0, 0.25)],
  ['TermType', 'L6M', between(0.25, 0.5)],
  ['TermType', 'L9M', between(0.5, 0.75)],
  ['TermType', 'L12M', between(0.75, 1)],
  ['TermType', 'L3Y', between(1, 3)],
  ['TermType', 'L5Y', between(3, 5)],
  ['TermType', 'L7Y', between(5, 7)],
  ['TermType', 'L10Y', between(7, 10)],
  ['TermType', 'G10Y', between(10, 99)],
  ...same('SubjectRating', 'issuerRating', 'AAA AA'),
  ['SubjectRating', 'GAA', ({ issuerRating }) => issuerRating === 'AA+'],
  ['SubjectRating', 'OTHER', ({ issuerRating = '' }) => !/^AA[A+]?$/.test(issuerRating)],
  ...same('DebtRating', 'rating', 'AAA AA'),
  ['DebtRating', 'GAA', ({ rating }) => rating === 'AA+'],
  ['DebtRating', 'LAA', ({ rating }) => rating === 'AA-'],
  ['DebtRating', 'OTHER', ({ rating = '' }) => !rating.startsWith('AA')],
  ...same('EnterpriseType', 'enterprise', 'YQ DFQ MQ WZ OTHER'),
  ...same('CreditEnhancement', 'enhancement', 'DYZ DBR WDB'),
  ...same('Clause', 'clause', 'YXZ HS SH KDH BHQ'),
  ...same('ParValue', 'couponType', 'GX SHIBOR DEPO OTHER'),
  ['Time', 2024, ({ issued }) => String(dateOfDay(issued)).startsWith('2024')],
])('%s %s finds bonds, and only such', (key, option, has) => {
  const found = bondsOf({ [key]: [option] })
  // Without this an option that finds nothing would pass, since an empty list has no wrong bonds.
  expect(found.length).toBeGreaterThan(0)
  expect(found.filter((bond) => !has(bond))).toEqual([])
})

it.each(['Industry', 'Region'] as const)('every listed %s has its bonds', (key) => {
  const options = rowsOf(key)
  expect(options.length).toBeGreaterThan(10)
  for (const [name, code] of options) {
    // The key in lower case is the bond's field, Region giving region. Comparing sets demands at
    // least one bond and no second value among them.
    const terms = bondsOf({ [key]: [code] }).map((bond) => bond[key.toLowerCase() as 'region'])
    expect(new Set(terms)).toEqual(new Set([name]))
  }
})

it('joins the values of a key, and lets keys narrow one another', () => {
  const [treasuries, local] = ['GZ', 'DFZ'].map((type) => search({ BondType: [type] }))
  // The empty Clause must leave the answer as it is, not empty it.
  const both = search({ BondType: ['GZ', 'DFZ'], Clause: [] })
  expect(both.toSorted()).toEqual([...treasuries!, ...local!].sort())
  // Options are compared as text, so the number and the string have to find the same bonds.
  for (const exchange of [90, '90'])
    expect(search({ BondType: ['GZ'], SecuMarkets: [exchange] })).toEqual(
      treasuries!.filter((code) => code.endsWith('.SZ')),
    )
})

it('keeps the order of the codes that it is given, unless it is to sort', () => {
  const [a, b, c] = search({ BondType: ['GK'] }).sort()
  // One code is no bond and one is unknown; both should vanish without disturbing the rest.
  const GilCodes = [b, c, '600000.SH', 'nothing.IB', a]
  expect(search({ GilCodes })).toEqual([b, c, a])
  expect(search({ GilCodes, Sorts: [{ Field: 'GilCode', Sort: 'desc' }] })).toEqual([c, b, a])
})
