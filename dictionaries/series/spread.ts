import { safeDivisor } from '../format/numbers'
import type { TimedPrice } from './align'

export const Calculation = { Difference: 1, Ratio: 2 } as const

/** How the prices of two legs become one value. Each counts as `W` times its price plus `C`. */
export interface SpreadFormula {
  calculateType: number
  /** The long leg's `W` and `C`. */
  multiW: number
  multiC: number
  shortW: number
  shortC: number
}

/** The formula that takes both prices as they are. */
export const plainWeights = { multiW: 1, multiC: 0, shortW: 1, shortC: 0 } as const

/** The value at which both legs are even. */
export const evenValue = ({ calculateType }: Pick<SpreadFormula, 'calculateType'>): number =>
  calculateType === Calculation.Difference ? 0 : 1

export function spreadValue(formula: SpreadFormula, longPrice: number, shortPrice: number): number {
  const long = longPrice * formula.multiW + formula.multiC
  const short = shortPrice * formula.shortW + formula.shortC
  return formula.calculateType === Calculation.Ratio ? long / safeDivisor(short) : long - short
}

export const PriceType = { Last: 0, Settlement: 1 } as const

/** A day that was not settled counts with its close. */
export const priceOfDay = (type: number, close: number, settlement?: number) =>
  (type === PriceType.Settlement && settlement) || close

/** The rate of a date: its own, else the nearest earlier one, else the first. Without any it is 1. */
export const rateAt = (rates: readonly TimedPrice[], date: number): number =>
  (rates.findLast(([day]) => day <= date) ?? rates[0])?.[1] ?? 1
