import type { AnomalySignalRecord, SignalCatalogueEntry } from '@/contract/signals'
import { NO_TEXT } from '@/dictionaries/format/fields'
import type { Cell, ListDescription } from '../list/description'
import { timeText, valueOf, type FormatMapping } from '../list/records'
import { risingTypes } from './vocabulary'

/** The values of these types are written as they are sent. */
const ownUnits: Partial<Record<number, string>> = { 0: '万股', 1: '万股', 12: '万元', 13: '万元' }

export function valueText(record: AnomalySignalRecord, formats: FormatMapping) {
  const result = record.anomaly_signal_result_grp?.[0]
  const value = valueOf(result)
  if (value === undefined) return NO_TEXT
  const unit = ownUnits[record.anomaly_signal_type]
  if (unit) return value + unit
  const format = formats.get(result!.anomaly_signal_result_key)
  return format ? value.toFixed(format.candle_period) + (format.format_suffix ?? '') : NO_TEXT
}

const MOST_COLUMNS = 5

/** How many columns of at least some width fit. */
export const columnsOf = (least: number) => (width: number) =>
  Math.min(MOST_COLUMNS, Math.max(1, Math.ceil(width / least) - 1))

function cellsOf(record: AnomalySignalRecord, formats: FormatMapping, caption?: string): Cell[] {
  const color = risingTypes.has(record.anomaly_signal_type) ? 'increase' : 'decrease'
  return [
    { text: timeText(record.time), color },
    { text: record.prod_name, color, hasTip: true },
    ...(caption ? [{ text: caption, color } as const] : []),
    { text: valueText(record, formats), color, isFigure: true, hasTip: true },
  ]
}

const stream = { name: '短线精灵', newestAt: 'bottom' } as const

/** All chosen types, running on from column to column. */
export function tiledList(
  chosen: readonly SignalCatalogueEntry[],
  formats: FormatMapping,
): ListDescription {
  const names = new Map(chosen.map((one) => [one.anomaly_signal_type, one.anomaly_signal_name]))
  return {
    ...stream,
    cellsOf: (record) => cellsOf(record, formats, names.get(record.anomaly_signal_type) ?? NO_TEXT),
    cellWidths: '4.5em 1fr 6.2em 6.6em',
    columnsIn: columnsOf(325),
    wheelTurnsPages: true,
  }
}

/** One type in a cell of the grid, whose own pages the wheel turns. */
export const cellList = (formats: FormatMapping): ListDescription => ({
  ...stream,
  cellsOf: (record) => cellsOf(record, formats),
  cellWidths: '4.5em 1fr 6.6em',
})
