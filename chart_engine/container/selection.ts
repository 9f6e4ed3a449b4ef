import type { SelectRectData } from '../types'
import type { Container } from './staticPicture'

/** Canvas pixels. */
const LEAST_WIDTH = 5

/** The points between the two x positions of a selection, of those that the windows show. */
export function fillSelection(chart: Container, record: SelectRectData): boolean {
  const series = chart.Frame.Data
  const isWide = Math.abs(record.XStart - record.XEnd) >= LEAST_WIDTH
  if (!isWide || !series || !('length' in series) || series.length === 0) return false
  const ends = [record.XStart, record.XEnd].map((x) =>
    Math.min(chart.GetDataIndexByPoint(x), series.length - 1),
  )
  record.Data = series
  record.Start = Math.min(...ends)
  record.End = Math.max(...ends)
  return true
}

/** From the first visible point to the last one. */
export function selectVisible(chart: Container): SelectRectData {
  const { Frame, viewport, Symbol, Name } = chart
  return {
    Data: null,
    REDarorContainer: chart,
    Start: 0,
    End: 0,
    XStart: Frame.GetXFromIndex(0),
    XEnd: Frame.GetXFromIndex(chart.GetLastDataIndex(viewport.count)),
    Stock: { Symbol, Name },
  }
}
