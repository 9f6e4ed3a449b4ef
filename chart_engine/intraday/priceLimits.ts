import { GetLimitPriceRange } from '@/dictionaries/market/priceLimits'

export interface LimitPrice {
  Max: number
  Min: number
}

const toCents = (price: number) => Math.round(price * 100) / 100

/** The day's limits as the packet has them, else by the rule of the market; null without limits. */
export function CaclutateLimitPrice(
  security: { Symbol: string; Name: string },
  base: number | undefined,
  { max, min }: { max?: number | null; min?: number | null },
): LimitPrice | null {
  if (max && min) return { Max: max, Min: min }
  const range = GetLimitPriceRange(security.Symbol, security.Name)
  if (!range || !base || base < 0) return null
  return { Max: toCents(base * (1 + range.Max)), Min: toCents(base * (1 + range.Min)) }
}
