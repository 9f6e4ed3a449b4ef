import { UpDownFlag } from '../constants/states'
import type { Place } from '../paint/line'

/** A part of a line that lies on one side of a level. */
export interface Segment {
  side: number
  places: Place[]
}

/** Canvas positions grow downwards: what is higher has the smaller y. */
const sideOf = ({ y }: Place, level: number) =>
  y < level ? UpDownFlag.Up : y > level ? UpDownFlag.Down : UpDownFlag.Equal

function crossing(a: Place, b: Place, level: number): Place {
  const before = Math.abs(a.y - level)
  const after = Math.abs(b.y - level)
  return { x: a.x + (before * (b.x - a.x)) / (before + after), y: level }
}

/** Cuts a line where it crosses a level. Neighbouring parts share the place of the crossing. */
export function cutAtLevel(line: readonly Place[], level: number): Segment[] {
  const segments: Segment[] = []
  let current: Segment | null = null
  const begin = (side: number, places: Place[]) => {
    current = { side, places }
    segments.push(current)
  }
  line.forEach((place, i) => {
    const side = sideOf(place, level)
    if (current?.side === side) {
      current.places.push(place)
      return
    }
    const before = line[i - 1]
    if (!current || !before) return begin(side, [place])
    const isCrossing = side !== UpDownFlag.Equal && current.side !== UpDownFlag.Equal
    const border = isCrossing ? crossing(before, place, level) : side ? before : place
    if (border !== before) current.places.push(border)
    begin(side, border === place ? [place] : [border, place])
  })
  return segments
}
