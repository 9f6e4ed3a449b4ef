import { percentOf } from '@/dictionaries/market/values'
import type { PriceBar } from '../types/bars'

/** Neither missing nor 0: a price of 0 says that there was none. */
export const isPriced = (value: number | null | undefined): value is number => Boolean(value)

const priceNames = ['Open', 'High', 'Low', 'Close', 'AvPrice'] as const

/** A bar in which nothing was traded stands at the last price. */
export function setAllPrices(bar: PriceBar, price: number | null | undefined) {
  bar.Open = bar.High = bar.Low = bar.Close = price
}

export function dropUnpriced(bar: PriceBar) {
  for (const name of priceNames)
    if (typeof bar[name] === 'number' && bar[name] <= 0) bar[name] = null
}

/** The change against a base in percent; nothing without a base or a price. */
export function changeRate(
  price: number | null | undefined,
  base: number | null | undefined,
): number | undefined {
  return typeof price === 'number' && isPriced(base) ? percentOf(price - base, base) : undefined
}

/** Takes another security's prices to those of the main one: equal changes since a price of each lie at one height. */
export function pricesBeside(main: number, other: number) {
  const factor = Math.abs(main / other)
  return { factor, shift: main - other * factor }
}
