import { timeAfter } from '../../market/quote'
import { isZoned } from '../../market/time/zoneHours'
import type { Reading } from '../fields'

/** What prices did between two looks at an alert, such as while its terminal was cut off. */
export function createMissedPrices() {
  const looks = new Map<string, { mark: string; next: number }>()

  /** The quote as it was at its highest and at its lowest since the last look. Another mark says that the alert is a new one. */
  return function missed(id: string, mark: string, { quote, key, source }: Reading): Reading[] {
    const { minute, path } = quote
    const before = looks.get(id)
    const isNew = before?.mark !== mark
    // The minute that goes on counts from its beginning, unless it may have had its extremes before the alert was set.
    const from = isNew ? minute + 2 : before.next
    looks.set(id, { mark, next: Math.max(from, minute + 1) })
    if (from > minute || isZoned(key)) return []

    function extreme(prices: Int32Array, pick: (...prices: number[]) => number): Reading {
      const since = prices.subarray(from, minute + 1)
      const last = pick(...since)
      const reached = from + since.indexOf(last)
      return {
        key,
        source,
        quote: { ...quote, last, minute: reached, time: timeAfter(quote, reached) },
      }
    }
    return [extreme(path.highs, Math.max), extreme(path.lows, Math.min)]
  }
}
