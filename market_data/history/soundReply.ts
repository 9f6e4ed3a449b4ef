import { isRecord } from '@/contract/kinds'
import type { FieldValue } from '@/contract/security'
import type { HistoryTable } from '@/contract/services/market'

/** Quote servers report some errors without the code that marks a failure. */
interface HiddenError {
  error?: string
  error_description?: string
  error_no?: string | number
}

const isNoNumber = (value: unknown) => Number.isNaN(Number(value))

const FIGURE = /_px$|^business_(amount|balance)$/

/** One damaged row must not cost a chart all the others, nor its scale. A figure may be missing, the time may not. */
function dropDamagedRows(table: HistoryTable) {
  const { fields, ...lists } = table
  const figures = fields.flatMap((field, index) => (FIGURE.test(field) ? index : []))
  const isSound = (row: unknown) =>
    Array.isArray(row) &&
    !isNoNumber(row[0] ?? NaN) &&
    !figures.some((index) => isNoNumber(row[index] ?? 0))
  for (const [key, rows] of Object.entries(lists))
    if (Array.isArray(rows)) table[key] = (rows as FieldValue[][]).filter(isSound)
}

/**
 * "No answer" must never look like "no bars": a chart would draw a hole as a line. `table`: the member of the data that
 * the answer is there for.
 */
export function requireData<Reply extends { data?: unknown }>(reply: Reply, table?: string): Reply {
  const { error, error_description, error_no } = reply as HiddenError
  const isThere = isRecord(reply.data) && (!table || isRecord(reply.data[table]))
  if (!error && !error_no && isThere) {
    for (const held of Object.values(reply.data as Record<string, HistoryTable | null>))
      if (held?.fields) dropDamagedRows(held)
    return reply
  }
  throw new Error(
    `User failed to get Kline Data：error:${error},error_description:${error_description},error_no:${error_no}。`,
  )
}
