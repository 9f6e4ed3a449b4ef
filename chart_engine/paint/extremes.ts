import { ChartStyleResource as style } from '../style/resource'
import type { BarColumns, Pen } from '../types'
import { GetDevicePixelRatio } from '../pixel'
import type { BarGeometry } from './barGeometry'
import { textWidth } from './textWidth'

/** Half the height of a price, in CSS pixels. */
const HALF_TEXT = 6

/** The canvas y down to which a text has room between two x. */
export type Room = (from: number, to: number) => number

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
  sides: { left: number; right: number },
  roomBetween: Room,
): void {
  if (start >= end) return
  const { highest, lowest } = extremesOf(columns, start, end)
  pen.font = style.KLine.MaxMin.Font
  pen.fillStyle = style.KLine.MaxMin.Color ?? style.DefaultTextColor
  pen.textBaseline = 'middle'
  const { left, right } = sides
  const half = HALF_TEXT * GetDevicePixelRatio()
  const write = (i: number, price: number) => {
    const x = origin + i * slot
    const text = price.toFixed(decimals)
    const width = textWidth(pen, style.KLine.MaxMin.Font, `← ${text}`)
    const yFrom = (from: number) =>
      Math.min(scale.zero + price * scale.perUnit, roomBetween(from, from + width) - half)
    // The text lies towards the middle, where there is room for it, unless it had to give way to something there.
    const isInFirstHalf = x < (left + right) / 2
    const [inner, outer] = isInFirstHalf ? [x, x - width] : [x - width, x]
    const hasOuterRoom = outer >= left && outer + width <= right
    const from = hasOuterRoom && yFrom(outer) > yFrom(inner) ? outer : inner
    pen.textAlign = from === x ? 'left' : 'right'
    pen.fillText(from === x ? `← ${text}` : `${text} →`, x, yFrom(from))
  }
  write(highest, columns.High[highest]!)
  write(lowest, columns.Low[lowest]!)
}
