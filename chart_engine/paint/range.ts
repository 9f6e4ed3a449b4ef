import type { ValueRange, Viewport } from '../types'

/** First and last index, the last not included, of what is on screen. */
export const visibleSpan = (
  view: Pick<Viewport, 'offset' | 'count'>,
  length: number,
): [from: number, to: number] => [
  Math.max(0, view.offset),
  Math.min(length, view.offset + view.count),
]

/** The range of some columns between two indexes; missing values don't count. */
export function rangeOf(
  from: number,
  to: number,
  highs: ArrayLike<number>,
  lows: ArrayLike<number> = highs,
): ValueRange | null {
  let Max = -Infinity
  let Min = Infinity
  for (let i = from; i < to; i++) {
    if (highs[i]! > Max) Max = highs[i]!
    if (lows[i]! < Min) Min = lows[i]!
  }
  return Max >= Min ? { Max, Min } : null
}
