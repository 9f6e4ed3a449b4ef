import { handleDataPrecision } from '@/dictionaries/format/numbers'
import type { Reference } from './tickRows'

export interface Sides {
  buy: Reference
  sell: Reference
}

/** What the shown prices are compared with; the middle alone with the middle of both sides. */
export function globalReference(
  shown: readonly string[],
  { buy, sell }: Sides,
  decimals: number,
): number {
  const sides = [
    ...(shown.includes('buyPrice') ? [buy] : []),
    ...(shown.includes('sellPrice') ? [sell] : []),
  ]
  if (!sides.length) {
    const [low, high] = [buy, sell].map(({ yclose, open }) => yclose || open)
    return handleDataPrecision((low! + high!) / 2, decimals)
  }
  const known = [...sides.map(({ yclose }) => yclose), ...sides.map(({ open }) => open)]
  return known.find(Boolean) ?? 0
}
