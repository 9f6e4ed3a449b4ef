import { ChartStyleResource as style } from '../style/resource'
import type { BarColumns, Pen } from '../types'
import type { BarGeometry } from './barGeometry'

/** The indexes of the highest and of the lowest bar. */
export function extremesOf({ High, Low }: BarColumns, from: number, to: number) {
  let highest = from
  let lowest = from
  for (let i = from; i < to; i++) {
    if (High[i]! > High[highest]!) highest = i
    if (Low[i]! < Low[lowest]!) lowest = i
  }
  return { highest, lowest }
}

/** Writes the highest and the lowest price on screen beside their bars. */
export function drawExtremes(
  pen: Pen,
  columns: BarColumns,
  { start, end, origin, slot, scale }: BarGeometry,
  decimals: number,
  middle: number,
): void {
  if (start >= end) return
  const { highest, lowest } = extremesOf(columns, start, end)
  pen.font = style.KLine.MaxMin.Font
  pen.fillStyle = style.KLine.MaxMin.Color ?? style.DefaultTextColor
  pen.textBaseline = 'middle'
  const write = (i: number, price: number) => {
    const x = origin + i * slot
    // The text lies towards the middle, where there is room for it.
    const isLeft = x < middle
    pen.textAlign = isLeft ? 'left' : 'right'
    const text = price.toFixed(decimals)
    pen.fillText(isLeft ? `← ${text}` : `${text} →`, x, scale.zero + price * scale.perUnit)
  }
  write(highest, columns.High[highest]!)
  write(lowest, columns.Low[lowest]!)
}
