/*
 * Turns a coefficient into the text and colour of a matrix cell, and provides fixed cells for
 * those without one. The waiting, failed and refused cells are single shared objects that
 * useMatrix finds by identity, so they must be passed on uncopied.
 */
import { handleDataPrecision } from '@/dictionaries/format/numbers'
import './bands.css'

export interface MatrixCellRecord {
  value: string
  colorClass: string
  tip: string
}

export const waitingCell: MatrixCellRecord = { value: '—', colorClass: '', tip: '' }
const withoutValue = (tip: string) => ({ value: '-', colorClass: 'cell-no-data', tip })
export const failedCell = withoutValue('行情未能加载')
export const refusedCell = withoutValue('无权限访问此行情')
const emptyCell = withoutValue('采样点小于10个不计算系数')

const bounds = [-1, -0.8, -0.6, -0.3, 0, 0.3, 0.6, 0.8, 1]

/** From the strongest negative correlation to the strongest positive one. */
export const bands = bounds.slice(1).map((to, index) => {
  // Nine bounds make eight bands: indices 0 to 3 become down1 to down4, and 4 to 7 become up1 to
  // up4.
  const from = bounds[index]!
  return {
    colorClass: from < 0 ? `cell-color-down${index + 1}` : `cell-color-up${index - 3}`,
    legend: `${from.toFixed(2)}~${to.toFixed(2)}`,
    // A bound belongs to the band that is nearer to 0.
    holds: (r: number) => (from < 0 ? from <= r && r < to : from < r && r <= to),
  }
})

export function cellOf(coefficient?: number): MatrixCellRecord {
  if (coefficient === undefined) return emptyCell
  // Rounded before the band is chosen, so that colour and text agree: 0.304 is shown as 0.30 and
  // belongs to up1. A rounded 0 is in no band and stays flat.
  const r = handleDataPrecision(coefficient, 2)
  const colorClass = bands.find(({ holds }) => holds(r))?.colorClass ?? 'cell-color-flat'
  return { value: r.toFixed(2), colorClass, tip: '' }
}
