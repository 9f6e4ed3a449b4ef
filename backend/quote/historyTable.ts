import { NO_VALUE, type FieldValue } from '@/contract/security'
import type { FieldsTable } from '@/contract/server'
import { list, type Params } from '../http/call'

/** Rows by security, oldest first; each begins with its time. */
export type HistoryTable = FieldsTable<FieldValue[][]>

/** How one kind of rows travels; the context is what all rows of a security share. */
export interface RowFormat<Row, Context> {
  /** The name of the field that holds the time, and how that is written. */
  time: [name: string, read: (row: Row) => number]
  fields: Record<string, (row: Row, context: Context) => FieldValue>
  /** The fields that are sent when none are named. */
  usual?: readonly string[]
}

/** Writes the rows of each security that a request names, with the fields that it names. */
export function historyTable<Row, Context>(
  params: Params,
  { time: [timeName, timeOf], fields, usual = [] }: RowFormat<Row, Context>,
  rowsOf: (key: string) => { rows: Row[]; context: Context } | undefined,
): HistoryTable {
  const asked = list(params, 'fields')
  const names = (asked.length ? asked : usual).filter((name) => name !== timeName)
  const readers = names.map((name) => fields[name] ?? (() => NO_VALUE))
  const table: HistoryTable = { fields: [timeName, ...names] }
  for (const key of list(params, 'prod_code')) {
    const found = rowsOf(key)
    if (!found) continue
    const { rows, context } = found
    table[key] = rows.map((row) => [timeOf(row), ...readers.map((read) => read(row, context))])
  }
  return table
}
