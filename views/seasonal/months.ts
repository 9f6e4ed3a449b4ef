import { safeDivisor, toFixed } from '@/dictionaries/format/numbers'
import { percentOf } from '@/dictionaries/market/values'
import type { Bar } from './history'
import { buildMonthLabels, monthOf, yearsOf, type SeasonRange, type Seasons } from './seasons'

/** Both in per cent of the price that the month began from. */
export interface MonthStats {
  priceChangeRate: number
  amplitude: number
  /** Empty for a month without a change, unless that is still going on. */
  priceChangeRateStr: string
}

export interface MonthlyStats {
  /** The oldest first, each with its twelve months in the order of a season. */
  years: { year: number; months: (MonthStats | undefined)[] }[]
  monthStrArray: string[]
}

const NEW_YEARS_EVE = 1231

function statsOf(bars: Bar[], before?: Bar, liveDate?: number): MonthStats {
  const [first, last] = [bars[0]!, bars.at(-1)!]
  const canStartFrom = monthOf(first.date) > 1 || (before?.date ?? 0) % 10_000 === NEW_YEARS_EVE
  const startPrice = ((canStartFrom && before) || first).close
  const ofStart = (change: number) => percentOf(change, safeDivisor(startPrice))
  const priceChangeRate = ofStart(last.close - startPrice)
  const maxPrice = Math.max(...bars.map(({ high }) => high))
  const minPrice = Math.min(...bars.map(({ low }) => low))
  return {
    priceChangeRate,
    amplitude: ofStart(maxPrice - minPrice),
    priceChangeRateStr:
      priceChangeRate || last.date === liveDate ? toFixed(priceChangeRate, 2) : '',
  }
}

/** A month begins from the last value of the month before it or, without one, from its own first. */
export function computeSeasonalMonthlyStats(
  seasons: Seasons,
  range: SeasonRange,
  liveDate?: number,
): MonthlyStats {
  const monthStrArray = buildMonthLabels(monthOf(range[0]))
  let before: Bar | undefined
  const years = yearsOf(range).map((year) => {
    const slots = seasons.years.find((season) => season.year === year)?.slots ?? []
    const months = monthStrArray.map((month) => {
      const bars = slots.filter((slot): slot is Bar => !!slot && monthOf(slot.date) === +month)
      const stats = bars.length ? statsOf(bars, before, liveDate) : undefined
      before = bars.at(-1)
      return stats
    })
    return { year, months }
  })
  return { years, monthStrArray }
}

/** One figure of one month, in the years that have it. */
export const acrossYears = (
  { years }: MonthlyStats,
  month: number,
  figure: 'priceChangeRate' | 'amplitude',
) =>
  years.flatMap(({ year, months }) => (months[month] ? { year, value: months[month][figure] } : []))

/** 1 to 3 for the strongest to the weakest rises, 4 to 6 for the weakest to the strongest falls; 0 without a change. */
export function bandOf(rate: number, largestRise: number, largestFall: number): number {
  if (!rate) return 0
  const thirds = (3 * rate) / (rate > 0 ? largestRise : largestFall)
  const strength = thirds < 1 ? 1 : thirds > 1 && thirds < 2 ? 2 : 3
  return rate > 0 ? 4 - strength : 3 + strength
}
