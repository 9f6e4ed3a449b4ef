/*
 * Checks the benchmark queries against a market stopped on 23 December 2026, so each run sees the
 * same bonds and prices. The tests ask through answerQuery as a caller would and compare the
 * answers with each other and with the quotes read from the same market. A second market, stopped
 * later, shows that past days do not change.
 */
import { describe, expect, it } from 'vitest'
import { stoppedMarket } from '../../testing/market'
import { answerQuery } from '.'

type Row = Record<string, string | number>

const at = stoppedMarket({ date: 20261223 })
const ask = <T = Row>(name: string, fields: object, { source } = at) =>
  answerQuery(source, { ApiName: `FT.Bondamentals.Quotation.BenchmarkOf${name}`, ...fields }).data
    .rows as T[]

/**
 * A code "123.IB" becomes the quote key "CN123.T.BONDCFES".
 */
const keyOf = (code: unknown) => `CN${String(code).replace('.IB', '.T')}.BONDCFES`
/**
 * Entry 1 is the group of yields, the same number that the queries use for it.
 */
const previousOf = (code: unknown) =>
  at.read<Row[]>(keyOf(code), 'business_data_grp')[1]!.business_final_px
const autumn = { BeginDate: '2026-10-23', EndDate: '2026-12-23', WriteType: 'json' }

// The table is filtered by the class's name, but samples and history take its number, which counts
// from 1.
describe.each(['国债', '国开债', '非国开'].map((name, index) => [name, index + 1] as const))(
  '%s',
  (Value, BondType) => {
    const rows = ask('InterestRateDebt', { Filters: [{ Field: 'BondType', Value }] })

    it('has a bond of its own for every term, and yields that rise with it', () => {
      // Terms without a bond become 0 and are dropped, so 13 means that all 13 terms are filled
      // and no bond serves twice.
      expect(new Set(rows.map(({ couponcode }) => couponcode ?? 0).filter(Boolean)).size).toBe(13)
      // The comparison skips one term: 1Y against 3M, then 2Y against 6M.
      const yields = rows.map((row) => Number(row.historicaltrendofcouponcode))
      // Neighbours may change places by what is a bond's own.
      yields.slice(2).forEach((value, index) => expect(value).toBeGreaterThan(yields[index]!))
    })

    it('takes no bond that is silent today while another of its term deals', () => {
      const isDealt = (code: unknown) => at.read<number>(keyOf(code), 'business_amount') > 0
      for (const { remainingterm: RemainingTerm, couponcode } of rows) {
        const samples = ask('InterestRateDebtOfCoupon', { BondType, RemainingTerm })
        // Equality works both ways: a silent benchmark is right only if all samples of its term
        // are silent.
        expect(isDealt(couponcode)).toBe(samples.some((sample) => isDealt(sample.couponcode)))
      }
    })

    it('shows the same bond and close in table, samples, history and quote', () => {
      for (const { remainingterm, couponcode, historicaltrendofcouponcode: close } of rows) {
        const term = { BondType: String(BondType), RemainingTerm: remainingterm }
        expect(ask('InterestRateDebtOfCoupon', term)[0]!.couponcode).toBe(couponcode)
        expect(previousOf(couponcode)).toBe(close)
        const history = ask('InterestRateDebtOfHistoricalTrend', { ...term, ...autumn })
        // The range asks for the 23rd too, but the last close is that of the 22nd.
        expect(history.at(-1)).toEqual(['2026-12-22', close])
      }
    })
  },
)

it('tells the same of a past day whenever it is asked, also after the year and its bonds have ended', () => {
  const later = stoppedMarket({ date: 20270201 })
  for (const [name, more] of [
    ['InterestRateDebt', { BondType: '1', RemainingTerm: '3M' }],
    ['InterestRateDebt', { BondType: '2', RemainingTerm: '8Y' }],
    ['CreditDebt', { BondType: '6', SubjectRating: 'AAA', RemainingTerm: '6M' }],
    ['CreditDebt', { BondType: '5', SubjectRating: 'AA%2B', RemainingTerm: '2Y' }],
  ] as const) {
    const query = { ...more, ...autumn, EndDate: '2026-12-22' }
    const [before, after] = [at, later].map((one) => ask(`${name}OfHistoricalTrend`, query, one))
    // Two empty histories would be equal as well, so the length is checked first.
    expect(before!.length).toBeGreaterThan(30)
    expect(after).toEqual(before)
  }
})

describe('credit bonds', () => {
  // Drops the rating at the head of each row and parses the other cells; an empty cell becomes
  // undefined.
  const matrixOf = (BondType: number) =>
    ask<string[]>('CreditDebt', { BondType, WriteType: 'json' }).map(([, ...cells]) =>
      cells.map((cell) => (cell ? (JSON.parse(cell) as Record<string, string>) : undefined)),
    )

  it.each([6, 1, 2, 3, 5])(
    'class %i begins with a bond, and pays more for a lower rating',
    (type) => {
      const matrix = matrixOf(type)
      expect(previousOf(matrix[0]![0]!.基准代码)).toBe(Number(matrix[0]![0]!.昨收益率))
      for (let term = 0; term < 7; term++) {
        // Goes down one term from the best rating to the lowest, passing over ratings without a
        // benchmark.
        const valued = matrix.flatMap((row) => (row[term] ? Number(row[term]!.中债昨收益率) : []))
        expect(valued).toEqual([...valued].sort((a, b) => a - b))
      }
    },
  )

  it('reads an encoded rating, and lists the youngest issues first', () => {
    const cell = { BondType: 6, RemainingTerm: '3Y', SubjectRating: 'AA%2B' }
    // Row 1 is AA+ and column 3 is 3Y; "%2B" stands for the plus sign.
    expect(ask('CreditDebtOfCoupon', cell)[0]!.couponcode).toBe(matrixOf(6)[1]![3]!.基准代码)
    const issues = ask('NewCreditBond', cell)
    expect(new Set(issues.map(({ term }) => term))).toEqual(new Set([3]))
    const dates = issues.map(({ begindate }) => begindate)
    expect(dates).toEqual([...dates].sort().reverse())
    // A lone "%" is no valid encoding. It must lead to an empty answer, not to an error.
    expect(ask('CreditDebtOfCoupon', { ...cell, SubjectRating: '%' })).toEqual([])
  })
})
