import type { HistoryTable } from '@/contract/services/market'

/** Figures in the order of the table's columns. One that is not known is absent. */
export type HistoryRow = [time: number, ...figures: number[]]

/** The rows of a security; none for one that the table lacks. */
export const rowsOf = (table: HistoryTable, key: string) =>
  (table[key] ?? []) as unknown as HistoryRow[]

/** Those of a table of bars with a close: a day without deals is no bar, though it may have a row. */
export function barsOf(candle: HistoryTable, key: string) {
  const close = candle.fields.indexOf('close_px')
  const rows = rowsOf(candle, key)
  return close < 0 ? rows : rows.filter((row) => row[close] !== undefined)
}
