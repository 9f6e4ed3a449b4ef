import type { ExrightsEntry } from '@/chart_engine'
import type { ExrightsMarker } from '@/chart_engine/container/exrightsMarkers'
import type { Size } from '@/components/common/placement'

/** Ten times a value, without the noise of binary fractions: 0.35 gives 3.5. */
const tenTimes = (value: unknown) => Number((Number(value) * 10).toPrecision(12))

/** What happened on one day; of shares, to ten of them. */
export function exrightsLine(row: ExrightsEntry, isFund: boolean): string {
  const [date, bonus, rights, price, cash] = row
  const day = String(date).replace(/(\d{4})(\d\d)(\d\d)/, '$1-$2-$3')
  if (isFund) return `${day} ${bonus}`
  const parts = [
    [bonus, `送转股${tenTimes(bonus)}股 `],
    [cash, `红利${tenTimes(cash)}元 `],
    [rights, `配${tenTimes(rights)}股 `],
    [price, `配股价${price}元`],
  ]
  return `${day} 每十股 ${parts.map(([value, text]) => (Number(value) ? text : '')).join('')}`
}

/** What the box may need, in px. */
const ROOM: Size = { width: 350, height: 30 }

/** Places the box to the right of its marker and below it, where the chart has room there. */
export const exrightsPosition = (
  { left, right, top, bottom }: Omit<ExrightsMarker, 'data'>,
  { width, height }: Size,
) => ({
  ...(right + ROOM.width < width ? { left: `${right}px` } : { right: `${width - left}px` }),
  ...(bottom + ROOM.height < height ? { top: `${bottom}px` } : { bottom: `${height - top}px` }),
})
