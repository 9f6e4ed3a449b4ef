import { RoundStepTable, type SplitTable } from './priceSplitTable'

/** Away with what multiplying by an interval leaves behind: 0.30000000000000004. */
const clean = (value: number) => Number(value.toPrecision(12))

/** The multiples of an interval that lie in a range. */
export function linesWithin(min: number, max: number, interval: number): number[] {
  const first = Math.ceil(clean(min / interval))
  const last = Math.floor(clean(max / interval))
  return Array.from({ length: Math.max(0, last - first + 1) }, (_, i) =>
    clean((first + i) * interval),
  )
}

/** Two to `most` lines at even values. Zero is among them whenever the range spans it. */
export function evenLines(min: number, max: number, most: number, table: SplitTable): number[] {
  const wished = (max - min) / Math.max(1, most - 1)
  // A day's turnover lies beyond the table.
  let interval = (table.Find(wished) ?? RoundStepTable.Find(wished))?.FixInterval ?? wished
  const count = linesWithin(min, max, interval).length
  if (count > most) interval *= Math.ceil(count / most)
  if (most > 1 && linesWithin(min, max, interval).length < 2) interval /= 2
  return linesWithin(min, max, interval)
}
