import { handleColor, NO_TEXT } from '@/dictionaries/format/fields'
import type { MultiTermSeriesOption, SeriesLine, SeriesRecord } from './types'

export const TICK_COLORS = '--quote-chart-line-color-'
export const HISTORY_COLORS = '--fx-option-kline-chart-color'

export type DressedLine = SeriesLine & Required<Pick<SeriesLine, 'name' | 'color' | 'isShow'>>

/** Fills in what lines leave open. `colors` is what the names of the style variables begin with, before a number. */
export const dressLines = (lines: readonly SeriesLine[], colors: string): DressedLine[] =>
  lines.map((line, index) => ({
    ...line,
    name: line.name ?? '',
    color: line.color ?? `${colors}${index + 1}`,
    isShow: line.isShow ?? true,
  }))

/** Lines as the header of a curve offers them. */
export const seriesOptionsOf = (lines: readonly DressedLine[]): MultiTermSeriesOption[] =>
  lines.map(({ id, name, color }) => ({ name, value: id, color: `var(${color})` }))

/** Stands for what has to be fetched for some lines: a mark or a colour changes nothing of it. */
export const sourcesOf = (lines: readonly SeriesLine[]) =>
  lines.map(({ id, businessType }) => `${id}:${businessType}`)

/** Servers fill days and moments without a price with 0. */
export function valueText(record: SeriesRecord | undefined, field: string, precision?: number) {
  const value = Number(record?.[field])
  return value ? value.toFixed(precision ?? record?.Px_precision ?? 2) : NO_TEXT
}

/** What each line has in a record, by id. */
export const valueTexts = (
  record: SeriesRecord | undefined,
  lines: readonly DressedLine[],
  precision?: number,
) =>
  Object.fromEntries(
    lines.map(({ id, isShow }) => [id, isShow ? valueText(record, id, precision) : NO_TEXT]),
  )

/** A line's value against the previous close, both as they are written. */
export const colorOfValue = (record: SeriesRecord | undefined, id: string) =>
  handleColor('last_px', valueText(record, id), {
    preclose_px: Number(valueText(record, 'YClose')),
  })
