import { Feature } from '@/dictionaries/features'
/** Periods as screens number them: below 0 within a day, above it bars. */
export const Period = {
  Minutes: -1,
  Days: -2,
  Ticks: -3,
  PastTicks: -4,
  Day: 6,
  Week: 7,
  Month: 8,
  Year: 9,
} as const

/** The chart engine's own numbers. */
const enginePeriods: Readonly<Partial<Record<number, number>>> = {
  1: 4,
  2: 5,
  3: 6,
  4: 7,
  5: 8,
  6: 0,
  7: 1,
  8: 2,
  9: 3,
  13: 11,
  14: 12,
}
export const enginePeriodOf = (code: number) => enginePeriods[code] ?? 0

/** The bars of a security's page and of the two grids have a period of their own; all other screens share one. */
const withOwnPeriod: number[] = [Feature.QuotePage, Feature.SecurityGrid, Feature.PeriodGrid]
export const hasOwnPeriod = (featureType: number) => withOwnPeriod.includes(featureType)
