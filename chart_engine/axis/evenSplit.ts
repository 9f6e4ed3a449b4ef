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

/** Up to `most` lines at even values. Zero is among them whenever the range spans it. */
export function evenLines(min: number, max: number, most: number, table: SplitTable): number[] {
  if (most === 1) return loneLine(min, max)
  const wished = (max - min) / (most - 1)
  // A day's turnover lies beyond the table.
  let interval = (table.Find(wished) ?? RoundStepTable.Find(wished))?.FixInterval ?? wished
  let lines = linesWithin(min, max, interval)
  while (lines.length > most) {
    const next = RoundStepTable.Find(interval * 1.1)!.FixInterval
    // A step from 2 to 5 is a long way: one line may be left.
    interval = linesWithin(min, max, next).length > 1 ? next : interval * 2
    lines = linesWithin(min, max, interval)
  }
  return lines.length > 1 ? lines : linesWithin(min, max, interval / 2)
}

/** Zero between gains and losses, else a line near the middle: that every volume begins at 0 tells nothing of its size. */
function loneLine(min: number, max: number): number[] {
  const third = (max - min) / 3
  if (Math.min(max, -min) > third / 2) return [0]
  const middle = (min + max) / 2
  return linesWithin(min, max, RoundStepTable.Find(third)?.FixInterval ?? third)
    .toSorted((one, other) => Math.abs(one - middle) - Math.abs(other - middle))
    .slice(0, 1)
}
