import { sampleCorrelation } from 'simple-statistics'

/** The bar's time, then whatever was asked for. */
export type BarRow = readonly [time: number, ...values: number[]]

/** Row by row of the same times, the oldest first. */
export interface AlignedPair {
  first: BarRow[]
  second: BarRow[]
  dataCount: number
}

/** The bars of the times that both lists have. */
export function alignBarsByTime(rowsA: readonly BarRow[], rowsB: readonly BarRow[]): AlignedPair {
  const [first, second]: [BarRow[], BarRow[]] = [[], []]
  for (let i = 0, k = 0; i < rowsA.length && k < rowsB.length;) {
    const ahead = rowsA[i]![0] - rowsB[k]![0]
    if (ahead === 0) {
      first.push(rowsA[i++]!)
      second.push(rowsB[k++]!)
    } else if (ahead < 0) i++
    else k++
  }
  return { first, second, dataCount: first.length }
}

/** The mean of equal values may be rounded beside them, and their deviation is then not quite 0. */
export const varies = (values: readonly number[]) => values.some((value) => value !== values[0])

/** From -1 to 1; NaN where one of the lists does not vary. */
export function pearsonCorrelation(xs: number[], ys: number[]): number {
  if (!varies(xs) || !varies(ys)) return NaN
  return Math.max(-1, Math.min(sampleCorrelation(xs, ys), 1))
}
