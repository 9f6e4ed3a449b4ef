import { compareTime } from '../data/order'
import type { BarSeries, PriceBar } from '../types'

/**
 * Puts the rows that are older than the series in front of it and answers their number. A row of the
 * oldest bar's own time brings that bar the previous close that it could not know.
 */
export function prependOlder(series: BarSeries, rows: readonly PriceBar[]): number {
  const oldest = series.Data[0]
  if (!oldest) return 0
  const same = rows.find((row) => compareTime(row, oldest) === 0)
  if (same) oldest.YClose = same.YClose
  const older = rows.filter((row) => compareTime(row, oldest) < 0)
  if (older.length > 0 || same) series.Prepend(older)
  return older.length
}
