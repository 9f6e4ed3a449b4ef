import type { SnapshotRecord } from '@/contract/security'
import type { FieldsTable } from '@/contract/server'
import { checkField } from './checkFields'
import { correctSnapshot } from './corrections'

/**
 * One row of a quote table as a record of named fields, with the types and the corrections that all screens rely on.
 * Nothing for what is no row, or has something else in the place of its type.
 */
export function readSnapshot(
  key: string,
  fields: readonly string[],
  values: unknown,
): SnapshotRecord | undefined {
  if (!Array.isArray(values)) return undefined
  const snapshot = { prod_code_all: key, prod_code: key } as unknown as SnapshotRecord
  for (let i = 0; i < fields.length; i++) {
    const field = fields[i]!
    const value = checkField(field, values[i])
    if (value !== undefined) snapshot[field] = value
    else if (field === 'hq_type_code') return undefined
  }
  correctSnapshot(snapshot)
  return snapshot
}

/** All securities of a quote table, in its order: by key text, or as a list. */
export function parseSnapshot(table: FieldsTable, mode: 'array'): SnapshotRecord[]
export function parseSnapshot(table: FieldsTable): Record<string, SnapshotRecord>
export function parseSnapshot(table: FieldsTable, mode?: 'array') {
  const { fields, ...rows } = table
  const snapshots = Object.entries(rows).flatMap(([key, values]) => {
    const snapshot = readSnapshot(key, fields, values)
    return snapshot ? [[key, snapshot] as const] : []
  })
  return mode === 'array'
    ? snapshots.map(([, snapshot]) => snapshot)
    : Object.fromEntries(snapshots)
}

/** As `parseSnapshot`, for the members of a list. Rows that can all not be read are a failure, and no empty list. */
export function parseMembers(table: FieldsTable) {
  const members = parseSnapshot(table)
  const { fields: _, ...rows } = table
  if (Object.keys(rows).length && !Object.keys(members).length)
    throw new Error('No member of the list can be read')
  return members
}
