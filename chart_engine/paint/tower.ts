import type { BarColumns, Pen } from '../types'
import type { BarGeometry } from './barGeometry'
import type { DirectionColors } from './direction'

/** The colour of a bar depends on the bars before it; after this many it no longer matters. */
const RUN_UP = 100

/**
 * Bars from close to close. The price has to leave the previous bar before the colour turns: the
 * part that lies within it keeps its colour.
 */
export function drawTower(
  pen: Pen,
  { Close }: BarColumns,
  { start, end, origin, slot, bodyWidth, scale }: BarGeometry,
  colors: DirectionColors,
): void {
  const { zero, perUnit } = scale
  const left = -(bodyWidth >> 1)
  const fill = (i: number, from: number, to: number, isUp: boolean) => {
    if (i < start) return
    const a = Math.round(zero + from * perUnit)
    const b = Math.round(zero + to * perUnit)
    pen.fillStyle = colors[isUp ? 0 : 1]
    pen.fillRect(
      Math.round(origin + i * slot) + left,
      Math.min(a, b),
      bodyWidth,
      Math.max(1, Math.abs(a - b)),
    )
  }

  let isUp = true
  const first = Math.max(1, start - RUN_UP)
  let [low, high] = [Close[first - 1]!, Close[first - 1]!]
  for (let i = first; i < end; i++) {
    const from = Close[i - 1]!
    const to = Close[i]!
    const turn = isUp ? Math.min(from, low) : Math.max(from, high)
    const turns = isUp ? to < turn : to > turn
    if (turns) {
      if (from !== turn) fill(i, from, turn, isUp)
      fill(i, turn, to, !isUp)
      isUp = !isUp
    } else fill(i, from, to, isUp)
    low = Math.min(from, to)
    high = Math.max(from, to)
  }
}
