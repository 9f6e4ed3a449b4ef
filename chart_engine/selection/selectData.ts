import type { REDarorContainer } from '../container/redarorContainer'
import type { SelectRectData } from '../types'

/** The indexes of the first and the last point of an interval. */
export type Interval = readonly [start: number, end: number]

/** Canvas pixels. */
const LEAST_WIDTH = 5

/** The nearest point under an x position that may be selected. */
export const indexAt = (chart: REDarorContainer, x: number): number =>
  Math.min(Math.max(chart.GetDataIndexByPoint(x), chart.firstSelectable), chart.mainLength - 1)

export const ordered = (a: number, b: number): Interval => [Math.min(a, b), Math.max(a, b)]

/** The points between two x positions; nothing when they lie too close together to be a selection. */
export function intervalBetween(chart: REDarorContainer, a: number, b: number): Interval | null {
  if (Math.abs(a - b) < LEAST_WIDTH || chart.mainLength <= chart.firstSelectable) return null
  return ordered(indexAt(chart, a), indexAt(chart, b))
}

export function visibleInterval(chart: REDarorContainer): Interval {
  const { offset, count } = chart.viewport
  return [Math.max(offset, chart.firstSelectable), offset + chart.GetLastDataIndex(count)]
}

/** The middle of a point in canvas pixels, also of one that is out of view. */
export const xOf = (chart: REDarorContainer, index: number): number =>
  chart.Frame.main.placer()(index - chart.viewport.offset)

export const selectData = (chart: REDarorContainer, [Start, End]: Interval): SelectRectData => ({
  Data: chart.Frame.Data,
  REDarorContainer: chart,
  Start,
  End,
  XStart: xOf(chart, Start),
  XEnd: xOf(chart, End),
  Stock: { Symbol: chart.Symbol, Name: chart.Name },
})
