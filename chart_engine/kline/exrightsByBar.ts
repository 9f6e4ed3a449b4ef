import type { ExrightsEntry, PriceBar } from '../types'

/** The first eight digits: minute bars of some sources carry the time behind the date. */
const dateOf = (bar: PriceBar) => Number(String(bar.Date).slice(0, 8))

/**
 * Puts each event on the first bar of its date or later. One before the first bar or after the last
 * has no place.
 */
export function GetExrightsArray(
  bars: readonly PriceBar[],
  list: readonly ExrightsEntry[] | undefined,
): (ExrightsEntry[] | undefined)[] {
  const first = bars[0]
  if (!first || !list) return []
  const slots: (ExrightsEntry[] | undefined)[] = Array.from({ length: bars.length })
  for (const entry of list) {
    const date = Number(entry[0])
    if (date < dateOf(first)) continue
    const index = firstOnOrAfter(bars, date)
    if (index < bars.length) (slots[index] ??= []).push(entry)
  }
  return slots
}

export function firstOnOrAfter(bars: readonly PriceBar[], date: number): number {
  let low = 0
  let high = bars.length
  while (low < high) {
    const middle = (low + high) >> 1
    if (dateOf(bars[middle]!) < date) low = middle + 1
    else high = middle
  }
  return low
}
