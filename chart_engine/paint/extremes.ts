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

/** How far from the middle of its bar a price is written: at the end of a wick at once, else beside the body. */
export function distanceOf(
  price: number,
  i: number,
  { Open, Close }: BarColumns,
  { bodyWidth, scale }: BarGeometry,
): number {
  const gap = Math.min(Math.abs(price - Open[i]!), Math.abs(price - Close[i]!))
  return gap * Math.abs(scale.perUnit) < HALF_TEXT * GetDevicePixelRatio() ? bodyWidth / 2 : 0
}

/** Writes the highest and the lowest price on screen beside their bars. */
export function drawExtremes(
  pen: Pen,
  columns: BarColumns,
  geometry: BarGeometry,
  decimals: number,
  sides: { left: number; right: number },
  roomBetween: Room,
): void {
  const { start, end, origin, slot, scale } = geometry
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
    const distance = distanceOf(price, i, columns, geometry)
    const [before, behind] = [x - distance - width, x + distance]
    const [inner, outer] = isInFirstHalf ? [behind, before] : [before, behind]
    const hasOuterRoom = outer >= left && outer + width <= right
    const from = hasOuterRoom && yFrom(outer) > yFrom(inner) ? outer : inner
    const isBehind = from === behind
    pen.textAlign = isBehind ? 'left' : 'right'
    pen.fillText(isBehind ? `← ${text}` : `${text} →`, isBehind ? from : from + width, yFrom(from))
  }
  write(highest, columns.High[highest]!)
  write(lowest, columns.Low[lowest]!)
}
