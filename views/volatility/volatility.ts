import { max, mean, median, min, sampleStandardDeviation } from 'simple-statistics'
import { isValue, type LineValues } from '@/components/analysis/legendLines'
import { colorOfSign, NO_TEXT, type ColorClass } from '@/dictionaries/format/fields'
import { toFixed } from '@/dictionaries/format/numbers'
import { varies } from '@/dictionaries/series/correlation'
import type { Bar } from './bars'

/** What the volatility is computed of. */
export const Basis = { Close: 0, Volume: 1 } as const

/** The logarithm of each bar against the one before it. */
export function changesOf(bars: readonly Bar[], basis: number): number[] {
  return bars.map(({ close, volume, preclose }, i) => {
    const before = bars[i - 1]
    if (basis === Basis.Volume) return before ? Math.log(volume / before.volume) : 1
    return Math.log(close / (before?.close ?? preclose))
  })
}

/**
 * The deviation of the changes in a window that ends with each bar from an index on, as a fraction a year. There is
 * none before the window is full, and none while it holds a close or a volume of 0.
 */
export function volatilities(changes: number[], window: number, annualized: number, from: number) {
  return changes.slice(from).map((_, i) => {
    const end = from + i + 1
    if (end < window) return undefined
    const value = sampleStandardDeviation(changes.slice(end - window, end)) * Math.sqrt(annualized)
    return isValue(value) ? value : undefined
  })
}

export interface Figure {
  text: string
  color?: ColorClass
}

const plain = (value?: number): Figure => ({ text: isValue(value) ? toFixed(value, 4) : NO_TEXT })

function signed(value?: number): Figure {
  const { text } = plain(value)
  return { text, color: isValue(value) ? colorOfSign(Number(text)) : undefined }
}

const aboveMean = (values: number[]) => values.at(-1)! - mean(values)

function percentile(values: number[]): Figure {
  const lower = values.filter((value) => value < values.at(-1)!).length
  const rank = values.length > 1 ? (100 * lower) / (values.length - 1) : 100
  return { text: rank === 100 ? '100%' : `${rank.toFixed(2)}%`, color: colorOfSign(rank - 50) }
}

const statistics: Record<string, (values: number[]) => Figure> = {
  最新: (values) => plain(values.at(-1)),
  均值: (values) => plain(mean(values)),
  距均值: (values) => signed(aboveMean(values)),
  中值: (values) => plain(median(values)),
  标准差: (values) => plain(values.length > 1 ? sampleStandardDeviation(values) : undefined),
  '距均值/标准差': (values) =>
    signed(varies(values) ? aboveMean(values) / sampleStandardDeviation(values) : undefined),
  百分位: percentile,
  最高: (values) => plain(max(values)),
  最低: (values) => plain(min(values)),
}

/** A row for each statistic, with a figure for each series. */
export function statisticsOf(series: readonly LineValues[]) {
  const known = series.map((values) => values.filter(isValue))
  return Object.entries(statistics).map(([name, of]) => ({
    name,
    figures: known.map((values) => (values.length ? of(values) : plain())),
  }))
}
