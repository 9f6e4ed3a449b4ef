import { KLineInfoFactory } from '../kline/info/factories'
import type { InfoData } from '../kline/info/infoByBar'
import { InfoTypeId } from '../kline/info/infoLayer'
import { GetDevicePixelRatio } from '../pixel'
import type { BarSeries, Pen } from '../types'
import type { BarGeometry } from './barGeometry'

/** In CSS pixels. */
const [RADIUS, STEP] = [4, 10]

/** A question is round, a day's traders a triangle, and whatever is announced a diamond. */
const cornersOf: Partial<Record<number, number>> = {
  [InfoTypeId.Investor]: 12,
  [InfoTypeId.TradeDetail]: 3,
}

/** Draws one small shape above a bar for each type of its events. Without room there, they hang below it. */
export function drawInfoMarks(
  pen: Pen,
  info: InfoData,
  { Data: bars, columns }: BarSeries,
  { start, end, origin, slot, scale }: BarGeometry,
  top: number,
): void {
  const ratio = GetDevicePixelRatio()
  const [radius, step] = [RADIUS * ratio, STEP * ratio]
  for (let i = start; i < end; i++) {
    const events = info.get(`${bars[i]!.Date}`)
    if (!events) continue
    const types = [...new Set(events.Data.map(({ InfoType }) => InfoType))]
    const ends = [columns.High[i]!, columns.Low[i]!].map(
      (price) => scale.zero + price * scale.perUnit,
    )
    const isAbove = Math.min(...ends) - types.length * step - radius > top
    types.forEach((type, index) => {
      const away = (index + 1) * step
      const y = isAbove ? Math.min(...ends) - away : Math.max(...ends) + away
      const corners = cornersOf[type] ?? 4
      pen.beginPath()
      for (let corner = 0; corner < corners; corner++) {
        const angle = (2 * Math.PI * corner) / corners
        pen.lineTo(origin + i * slot + radius * Math.sin(angle), y - radius * Math.cos(angle))
      }
      pen.fillStyle = KLineInfoFactory.GetIconFont(type).Color
      pen.fill()
    })
  }
}
