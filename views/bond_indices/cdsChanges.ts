import type { SeriesRecord } from '@/components/quotes/charts/series/types'
import { handleColor, NO_TEXT } from '@/dictionaries/format/fields'

/** The rate and the change of a day, as they stand behind its close. */
export function changesOf({ close_px, preclose_px, Px_precision }: SeriesRecord = {}) {
  const change = Number(close_px ?? NaN) - Number(preclose_px ?? NaN)
  const rate = (change / Number(preclose_px)) * 100
  const figure = (value: number, decimals?: number, unit = '') =>
    Number.isFinite(value)
      ? { text: value.toFixed(decimals) + unit, color: handleColor('px_change', value) }
      : { text: NO_TEXT }
  return [figure(rate, 2, '%'), figure(change, Px_precision)]
}
