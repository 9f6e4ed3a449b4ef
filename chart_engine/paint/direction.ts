import type { BarColumns } from '../types'

/** 0 rising, 1 falling, 2 unchanged: positions in a list of three colours. */
export type Direction = 0 | 1 | 2

export type DirectionColors = readonly [up: string, down: string, unchanged: string]

/** A bar that closes where it opened goes by the previous close. */
export function directionOf({ Open, Close, YClose }: BarColumns, i: number): Direction {
  const close = Close[i]!
  const open = Open[i]!
  if (close > open) return 0
  if (close < open) return 1
  const before = YClose[i]!
  return close > before ? 0 : close < before ? 1 : 2
}
