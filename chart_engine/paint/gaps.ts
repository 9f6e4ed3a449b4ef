import { ChartStyleResource as style } from '../style/resource'
import type { BarColumns, Pen } from '../types'
import type { BarGeometry } from './barGeometry'

export interface PriceGap {
  /** The bar behind the gap. */
  index: number
  top: number
  bottom: number
}

/** The newest gaps between neighbouring bars that later bars have not closed, newest first. */
export function openGaps(
  { High, Low }: Pick<BarColumns, 'High' | 'Low'>,
  from: number,
  to: number,
  most: number,
): PriceGap[] {
  const gaps: PriceGap[] = []
  let lowestSince = Infinity
  let highestSince = -Infinity
  for (let i = to - 1; i > from && gaps.length < most; i--) {
    lowestSince = Math.min(lowestSince, Low[i]!)
    highestSince = Math.max(highestSince, High[i]!)
    const above = High[i - 1]!
    const below = Low[i - 1]!
    if (lowestSince > above) gaps.push({ index: i, top: lowestSince, bottom: above })
    else if (highestSince < below) gaps.push({ index: i, top: below, bottom: highestSince })
  }
  return gaps
}

/** Each gap as a band from its bar to the right edge. */
export function drawGaps(
  pen: Pen,
  columns: BarColumns,
  { start, end, origin, slot, scale }: BarGeometry,
  most: number,
  right: number,
): void {
  pen.fillStyle = style.FrameGapBgColor
  for (const { index, top, bottom } of openGaps(columns, start, end, most)) {
    const x = Math.round(origin + (index - 0.5) * slot)
    const a = Math.round(scale.zero + top * scale.perUnit)
    const b = Math.round(scale.zero + bottom * scale.perUnit)
    pen.fillRect(x, Math.min(a, b), right - x, Math.max(1, Math.abs(a - b)))
  }
}
