import type { FieldValue, SnapshotRecord } from '@/contract/security'
import type { FieldsTable } from '@/contract/server'
import { correctSnapshot } from './corrections'

/** One row of a quote table as a record of named fields, with the corrections that all screens rely on. */
export function readSnapshot(
  key: string,
  fields: readonly string[],
  values: readonly FieldValue[],
): SnapshotRecord {
  const snapshot = { prod_code_all: key, prod_code: key } as unknown as SnapshotRecord
  for (let i = 0; i < fields.length; i++) snapshot[fields[i]!] = values[i]
  correctSnapshot(snapshot)
  return snapshot
}

/** All securities of a quote table, in its order: by key text, or as a list. */
export function parseSnapshot(table: FieldsTable, mode: 'array'): SnapshotRecord[]
export function parseSnapshot(table: FieldsTable): Record<string, SnapshotRecord>
export function parseSnapshot(table: FieldsTable, mode?: 'array') {
  const { fields, ...rows } = table
  const snapshots = Object.entries(rows).map(
    ([key, values]) => [key, readSnapshot(key, fields, values)] as const,
  )
  return mode === 'array'
    ? snapshots.map(([, snapshot]) => snapshot)
    : Object.fromEntries(snapshots)
}
