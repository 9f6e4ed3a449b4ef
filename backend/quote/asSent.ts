import { isRecord } from '@/contract/kinds'
import { NO_VALUE } from '@/contract/security'
import type { FieldsTable } from '@/contract/server'
import { hashText } from '../market/random'

/**
 * A field's value as it travels. Where there is none, half of the fields say null, as some servers do: terminals must
 * know both.
 */
export function asSent(field: string, value: unknown): unknown {
  if (value === NO_VALUE) return hashText(field) % 2 ? value : null
  // The groups of a business are records of their own.
  return Array.isArray(value) ? value.map(groupAsSent) : value
}

const groupAsSent = (group: unknown) =>
  isRecord(group)
    ? Object.fromEntries(
        Object.entries(group).map(([field, value]) => [field, asSent(field, value)]),
      )
    : group

/** Rewrites the tables in the data of an answer, which has been made for nobody else. */
export function answerAsSent(answer: unknown): unknown {
  const data = isRecord(answer) ? answer.data : undefined
  if (isRecord(data))
    for (const table of [data, ...Object.values(data)]) if (isTable(table)) rewrite(table)
  return answer
}

const isTable = (table: unknown): table is FieldsTable =>
  isRecord(table) && Array.isArray(table.fields)

function rewrite(table: FieldsTable) {
  const { fields } = table
  const rewriteRow = (row: unknown[]) => {
    for (let i = 0; i < fields.length; i++) {
      const value = row[i]
      if (value === NO_VALUE || typeof value === 'object') row[i] = asSent(fields[i]!, value)
    }
  }
  for (const key in table) {
    const list = table[key] as unknown[]
    if (list === fields) continue
    if (Array.isArray(list[0])) (list as unknown[][]).forEach(rewriteRow)
    else rewriteRow(list)
  }
}
