import type { BarColumns, PriceBar } from '../types/bars'

const columnNames = [
  'Date',
  'Time',
  'YClose',
  'Open',
  'High',
  'Low',
  'Close',
  'Vol',
  'Amount',
  'Position',
  'Settlement',
  'turnoverRatio',
] as const satisfies readonly (keyof BarColumns & keyof PriceBar)[]

export function makeColumns(capacity: number): BarColumns {
  return Object.fromEntries(
    columnNames.map((name) => [name, new Float64Array(capacity)]),
  ) as unknown as BarColumns
}

/** Writes a record's numbers to a position; a missing one becomes NaN. */
export function writeBar(columns: BarColumns, index: number, bar: PriceBar) {
  for (const name of columnNames) {
    const value = bar[name]
    columns[name][index] = value === undefined || value === null ? NaN : Number(value)
  }
}

/** Larger columns with the same values. */
export function growColumns(columns: BarColumns, capacity: number): BarColumns {
  const grown = makeColumns(capacity)
  for (const name of columnNames) grown[name].set(columns[name])
  return grown
}
