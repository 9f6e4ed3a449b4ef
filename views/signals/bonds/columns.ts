/*
 * Describes a row of bond signals: what text each cell reads from a record, how it is coloured,
 * and how wide its column is. `cellsOf` walks `titleList`, whose tail is `figures`, and the widths
 * are computed from the same `figures`, so cells and grid tracks stay in one order. Readers answer
 * undefined when they have nothing, and the row puts `NO_TEXT` there.
 */
import { zuf } from '@/app_shell/zuf'
import { deviationKeys, YIELD_KEY, type AnomalySignalRecord } from '@/contract/signals'
import { NO_TEXT } from '@/dictionaries/format/fields'
import { toFixed } from '@/dictionaries/format/numbers'
import { isPrice } from '@/dictionaries/market/values'
import type { Cell, ListDescription } from '../list/description'
import { timeText, valueOf, type FormatMapping } from '../list/records'

interface Column extends Pick<Cell, 'isFigure' | 'hasTip'> {
  caption: string
  read: (record: AnomalySignalRecord, formats: FormatMapping) => string | undefined
  isColored?: boolean
  /** The least width of a figure's column, in em. */
  least?: number
}

const resultOf = ({ anomaly_signal_result_grp: results }: AnomalySignalRecord, key: number) =>
  valueOf(results?.find((result) => result.anomaly_signal_result_key === key))

/**
 * The key is fixed when the columns are built, while the formats arrive with each read. A result
 * whose key has no format gets no text.
 */
const formatted =
  (key: number): Column['read'] =>
  (record, formats) => {
    const format = formats.get(key)
    const result = resultOf(record, key)
    return format && result !== undefined ? toFixed(result, format.candle_period) : undefined
  }

/**
 * Two decimals stand in while the market's summary or its precision is absent.
 */
const priceText: Column['read'] = ({ last_px, hq_type_code }) =>
  isPrice(last_px)
    ? last_px.toFixed(zuf.api.fin.cache.getMarketSummary(hq_type_code)?.px_precision ?? 2)
    : undefined

/**
 * The names go into the captions, and their order is the order of the columns.
 */
const valuers = { 中债: deviationKeys.中债, 中证: deviationKeys.中证, 上清: deviationKeys.上清所 }

const figures: Column[] = [
  { caption: 'YTM', read: formatted(YIELD_KEY), least: 3.5 },
  { caption: '成交价', read: priceText, least: 4.5 },
  ...Object.entries(valuers).flatMap(([name, [points, percent, count]]): Column[] => [
    { caption: `${name}偏离BP`, read: formatted(points), isColored: true, least: 5.4 },
    { caption: `${name}偏离%`, read: formatted(percent), isColored: true, least: 5 },
    { caption: `${name}偏离次数`, read: (record) => resultOf(record, count)?.toString(), least: 6 },
  ]),
]

export const titleList: Column[] = [
  { caption: '时间', read: ({ time }) => timeText(time) },
  { caption: '债券代码', read: ({ prod_code }) => prod_code },
  { caption: '债券简称', read: ({ prod_name }) => prod_name, hasTip: true },
  ...figures.map((column) => ({ ...column, isFigure: true })),
]

/** Colours by the text, so that what is written as zero is flat. */
function colorOf(text: string) {
  // A deviation written "-0.00" becomes -0, which is neither above nor below zero. A text that is
  // no number becomes NaN and is flat too.
  if (Number(text) > 0) return 'increase'
  return Number(text) < 0 ? 'decrease' : 'flat'
}

/**
 * Needs a `least` on each figure, as the template would otherwise write "undefinedem".
 */
const figureWidths = figures.map(({ least }) => `minmax(${least}em, 1fr)`).join(' ')

/** Room for the time, the code, a name of which something can be read, and the figures, in em. */
const leastWidth = figures.reduce((sum, { least = 0 }) => sum + least, 5 + 9 + 6)
/**
 * Three leading columns and eleven figures make 14, so 8 × 15 = 120px, beside about 77.2em of
 * columns.
 */
const gaps = 8 * (titleList.length + 1)

export const bondList = (formats: FormatMapping): ListDescription => ({
  name: '债券成交',
  newestAt: 'top',
  // The first three tracks of `cellWidths` are written by hand and must match the first three of
  // `titleList`.
  cellsOf: (record) =>
    titleList.map(({ read, isFigure, hasTip, isColored }) => {
      const text = read(record, formats) ?? NO_TEXT
      return { text, isFigure, hasTip, color: isColored ? colorOf(text) : undefined }
    }),
  cellWidths: `5em 9em minmax(6em, 2.2fr) ${figureWidths}`,
  leastWidth: `calc(${leastWidth}em + ${gaps}px)`,
  wheelTurnsPages: true,
  lingers: true,
})
