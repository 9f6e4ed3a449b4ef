/*
 * Follows daily bars through the seasonal calculations: they are laid out as seasons, from which
 * come monthly changes, comparison lines and colour bands. The cases use few bars, so that each
 * expected figure can be worked out by hand, and also cover how a live quote joins the history.
 */
import { expect, it, vi } from 'vitest'
import { withDay } from './history'
import { compareLines } from './lines'
import { bandOf, computeSeasonalMonthlyStats } from './months'
import { CalculateType, seasonsOf, type SeasonRange, type Seasons } from './seasons'

// `history` imports this module, but the tested `withDay` fetches nothing.
vi.mock('@/market_data/history/fetches', () => ({}))

/**
 * The dates are integer keys, which `Object.entries` gives in ascending order whatever order they
 * were written in.
 */
const bars = (closes: Record<number, number>) =>
  Object.entries(closes).map(([date, close]) => ({
    date: +date,
    close,
    high: close + 1,
    low: close,
  }))
const closesOf = ({ years }: Seasons) =>
  Object.fromEntries(years.map(({ year, slots }) => [year, slots.map((slot) => slot?.close)]))
/**
 * Months without bars are dropped, while a month without a change stays as an empty text.
 */
const rates = (seasons: Seasons, range: SeasonRange) =>
  computeSeasonalMonthlyStats(seasons, range).years.map(({ months }) =>
    months.flatMap((month) => month?.priceChangeRateStr ?? []),
  )
const _ = undefined

it('lays all years on the days of any, and is empty before the listing and after the last bar', () => {
  const range = [20220101, 20251231] as const
  const history = bars({ 20230228: 10, 20231231: 20, 20240105: 25, 20240229: 30, 20250105: 33 })
  const seasons = seasonsOf([history], CalculateType.Single, range)
  expect(seasons.monthDays).toEqual([105, 228, 229, 1231])
  expect(closesOf(seasons)).toEqual({
    2023: [_, 10, 10, 20],
    2024: [25, 25, 30, 30],
    2025: [33, _, _, _],
  })
  // January 2024 goes from 20 to 25, February from 25 to 30. December has no November before it,
  // so it starts from its own close and shows no change. January 2025 starts from the 30 carried
  // to New Year's Eve: 33 is 10 per cent more.
  expect(rates(seasons, range)).toEqual([[], ['', ''], ['25.00', '20.00', ''], ['10.00']])
  const { lines, rest } = compareLines(seasons, 2)
  // On 5 January there are 25 and 33: highest 33, lowest 25, mean 29. The newest year has its last
  // value at index 0.
  expect([rest, ...lines.map(({ values }) => values[0])]).toEqual([0, 33, 33, 25, 29])
})

it('a season of twelve months begins in the year before, from the end of the one before', () => {
  const range = [20230801, 20250731] as const
  const history = bars({ 20230801: 10, 20240731: 20, 20240801: 22, 20250731: 11 })
  const seasons = seasonsOf([history], CalculateType.Single, range)
  expect(closesOf(seasons)).toEqual({ 2024: [10, 20], 2025: [22, 11] })
  // August 2024 starts from July's 20, in the season before, and reaches 22. July 2025 has no June
  // to start from.
  expect(rates(seasons, range)[1]).toEqual(['10.00', ''])
})

it('a negative spread that gets higher rises, and a leg that rests stands at its close', () => {
  const range = [20240101, 20241231] as const
  const legs = [
    bars({ 20240531: 10, 20240603: 12, 20240604: 15 }),
    bars({ 20240531: 20, 20240603: 20 }),
  ]
  const seasons = seasonsOf(legs, CalculateType.Spread, range)
  expect(closesOf(seasons)).toEqual({ 2024: [-10, -8, -5] })
  const june = computeSeasonalMonthlyStats(seasons, range).years[0]!.months[5]
  // June starts from May's −10. The rise of 5 to −5 is measured against 10, hence 50; the closes
  // −8 and −5 lie 3 apart, hence 30.
  expect(june).toMatchObject({ priceChangeRate: 50, amplitude: 30 })
})

// An older quote is ignored, one of the last day replaces its bar, and a later one is added.
it.each([
  [20240102, [1, 2]],
  [20240103, [1, 9]],
  [20240104, [1, 2, 9]],
])('puts a quote of %i into its own day', (date, closes) => {
  const history = withDay(bars({ 20240102: 1, 20240103: 2 }), bars({ [date]: 9 })[0])
  expect(history.map(({ close }) => close)).toEqual(closes)
})

it('bands rates by thirds of the largest', () => {
  // 4 of 9 is 1.33 thirds, so band 2; −3 of −6 is 1.5 thirds, so band 5.
  const bands = [9, 4, 3, 1, 0, -1, -3, -6].map((rate) => bandOf(rate, 9, -6))
  expect(bands).toEqual([1, 2, 1, 3, 0, 4, 5, 6])
})
