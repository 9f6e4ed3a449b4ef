/*
 * Turns the rows and columns of an option matrix into chart data, either down one column or along
 * one row. Both ways rely on a row's securities standing in the order of the columns, so that one
 * index finds both.
 */
import type { CurveChartData } from '@/components/quotes/charts/panel/integratedChart'
import type { MatrixRow } from '@/components/quotes/live_table/matrix'
import type { Choice } from '@/dictionaries/choices'
import { alongStrikeAxis } from '@/dictionaries/options/markets'
import type { OptionScreenDescription } from './description'

const titled = (name: string) => `${name}   波动率`

/** One column through all terms. */
export function columnCurve(
  { captionOf = ({ name }) => name, isLeftTitleBare }: OptionScreenDescription,
  rows: readonly MatrixRow[],
  columns: readonly Choice[],
  index: number,
): CurveChartData {
  const column = columns[index]
  // An index outside the columns, or a matrix without rows, gives an empty chart.
  if (!column || !rows.length) return {}
  return {
    title: isLeftTitleBare ? captionOf(column) : titled(captionOf(column)),
    xAxisNames: rows.map(({ title }) => title),
    prodCodes: rows.map(({ securities }) => securities[index]),
  }
}

/** One term through all columns. Strikes are put in their order, which makes it the smile. */
export function rowCurve(
  { market, pointOf = ({ value }) => value }: OptionScreenDescription,
  row: MatrixRow | undefined,
  columns: readonly Choice[],
  { areStrikes, atmRate }: { areStrikes: boolean; atmRate?: number },
): CurveChartData {
  if (!row) return {}
  // Each column takes its security along before any sorting. Looked up by index afterwards, the
  // securities would no longer match their strikes.
  const all = columns.map((column, index) => ({ ...column, security: row.securities[index] }))
  const points = areStrikes ? alongStrikeAxis(market, all, atmRate) : all
  return {
    title: titled(row.title),
    xAxisNames: points.map(pointOf),
    prodCodes: points.map(({ security }) => security),
  }
}
