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
] as const

type Figures<Figure> = Record<(typeof columnNames)[number], Figure>

/**
 * The numbers of a series, one array a field: what painters and indicators read.
 * A value that is missing is NaN. The arrays may be longer than the series: `BarSeries.length` counts.
 */
export type BarColumns = Figures<Float64Array>

export function makeColumns(capacity: number): BarColumns {
  return Object.fromEntries(
    columnNames.map((name) => [name, new Float64Array(capacity)]),
  ) as unknown as BarColumns
}

const numberOf = (value: number | null | undefined) =>
  value === undefined || value === null ? NaN : Number(value)

/**
 * Writes a record's numbers to a position; a missing one becomes NaN. Every push of a chart of trades
 * passes here thousands of times: written out, it takes a fifth of the time of a loop over the names.
 */
export function writeBar(columns: BarColumns, index: number, bar: Partial<Figures<number | null>>) {
  columns.Date[index] = numberOf(bar.Date)
  columns.Time[index] = numberOf(bar.Time)
  columns.YClose[index] = numberOf(bar.YClose)
  columns.Open[index] = numberOf(bar.Open)
  columns.High[index] = numberOf(bar.High)
  columns.Low[index] = numberOf(bar.Low)
  columns.Close[index] = numberOf(bar.Close)
  columns.Vol[index] = numberOf(bar.Vol)
  columns.Amount[index] = numberOf(bar.Amount)
  columns.Position[index] = numberOf(bar.Position)
  columns.Settlement[index] = numberOf(bar.Settlement)
  columns.turnoverRatio[index] = numberOf(bar.turnoverRatio)
}

/** Larger columns with the same values. */
export function growColumns(columns: BarColumns, capacity: number): BarColumns {
  const grown = makeColumns(capacity)
  for (const name of columnNames) grown[name].set(columns[name])
  return grown
}
