import type { FieldValue } from '@/contract/security'
import type { HistoryTable } from '@/contract/services/market'

/** The rows of a security, in the order of the table's columns; none for one that the table lacks. */
export const rowsOf = (table: HistoryTable, key: string) => (table[key] ?? []) as FieldValue[][]
