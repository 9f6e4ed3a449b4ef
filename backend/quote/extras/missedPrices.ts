import { timeAfter } from '../../market/quote'
import { isZoned } from '../../market/time/zoneHours'
import type { Reading } from '../fields'

type Pick = (...prices: number[]) => number

/** What prices did between two looks at an alert, such as while its terminal was cut off. */
export function createMissedPrices() {
  const looks = new Map<string, { mark: string; minute: number }>()

  /** The quote as it was at its highest and at its lowest since the last look. Another mark says that the alert is a new one. */
  return function missed(id: string, mark: string, { quote, key, source }: Reading): Reading[] {
    const before = looks.get(id)
    looks.set(id, { mark, minute: quote.minute })
    if (before?.mark !== mark || isZoned(key)) return []
    // The minute of the last look may have had its extremes before the alert was set.
    const from = before.minute + 2
    if (from > quote.minute) return []
    const { highs, lows } = quote.path

    function extreme(prices: Int32Array, pick: Pick): Reading {
      const since = prices.subarray(from, quote.minute + 1)
      const last = pick(...since)
      const minute = from + since.indexOf(last)
      return { key, source, quote: { ...quote, last, minute, time: timeAfter(quote, minute) } }
    }
    return [extreme(highs, Math.max), extreme(lows, Math.min)]
  }
}
