import { linearRegression } from 'simple-statistics'
import { PriceColumn } from '@/components/analysis/pairedBars'
import { formatNumberByPrecision } from '@/dictionaries/format/numbers'
import { percentOf } from '@/dictionaries/market/values'
import { pearsonCorrelation, varies, type BarRow } from '@/dictionaries/series/correlation'

export const CalculateType = { Percent: 0, Value: 1 } as const

/** One price of every bar, or how far in per cent it lies from the close before. */
export function valuesOf(rows: readonly BarRow[], column: number, calculateType: number): number[] {
  return rows.map((row, i) => {
    const price = row[column]!
    if (calculateType === CalculateType.Value) return price
    const base = row[PriceColumn.PreviousClose] || rows[i - 1]?.[PriceColumn.Close]
    return base ? percentOf(price - base, base) : 0
  })
}

/** NaN for what the values do not determine. */
export interface Fit {
  beta: number
  alpha: number
  r: number
}

/** The line of least squares. There is none through points that lie over one another. */
export function fitLine(xs: number[], ys: number[]): Fit {
  if (!varies(xs)) return { beta: NaN, alpha: NaN, r: NaN }
  // Sums of squares lose the digits of prices that move little, unless these are counted from one of them.
  const [x0, y0] = [xs[0]!, ys[0]!]
  const { m: beta, b } = linearRegression(xs.map((x, i) => [x - x0, ys[i]! - y0]))
  return { beta, alpha: y0 + b - beta * x0, r: pearsonCorrelation(xs, ys) }
}

export const fitText = (value = NaN) =>
  Number.isNaN(value) ? '-' : formatNumberByPrecision(value, 2)
