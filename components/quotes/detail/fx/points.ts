import { handleDataPrecision } from '@/dictionaries/format/numbers'

/** Currencies move by points: their fourth decimal, or their last one before it. */
export const pointsOf = (decimals: number) => 10 ** Math.min(decimals, 4)

/** How far a price has moved, as the screens write both prices. */
export function movement(price: number, base: number, decimals: number, unit = 1): number {
  const rounded = (value: number) => handleDataPrecision(value, decimals)
  return handleDataPrecision((rounded(price) - rounded(base)) * unit, decimals)
}
