/*
 * Works out an index's change from the previous close, absolute and in percent, as coloured texts:
 * 41 after 40 gives 2.50% and 1.
 */
import type { SeriesRecord } from '@/components/quotes/charts/series/types'
import { handleColor, NO_TEXT } from '@/dictionaries/format/fields'
import { toFixed } from '@/dictionaries/format/numbers'

/** The rate and the change of a day, as they stand behind its close. */
export function changesOf({ close_px, preclose_px, Px_precision }: SeriesRecord = {}) {
  // `Number(null)` is 0, so a missing price is made NaN first.
  const change = Number(close_px ?? NaN) - Number(preclose_px ?? NaN)
  const rate = (change / Number(preclose_px)) * 100
  function figure(value: number, decimals = 0, unit = '') {
    if (!Number.isFinite(value)) return { text: NO_TEXT }
    const text = toFixed(value, decimals)
    // Coloured by the rounded text: -0.0025% counts as 0.00.
    return { text: text + unit, color: handleColor('px_change', text) }
  }
  return [figure(rate, 2, '%'), figure(change, Px_precision)]
}
