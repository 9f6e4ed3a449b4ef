import type { SnapshotRecord } from '@/contract/security'
import type { FieldsTable } from '@/contract/server'
import { summaryOf } from '../../caches/marketTables'
import { checkField } from './checkFields'
import { correctSnapshot } from './corrections'

type Groups = (Partial<SnapshotRecord> | null)[]

/** A group that is left out, or a figure of one, stays as it was. */
const layGroups = (groups: Groups, before: Groups = []): Groups =>
  Array.from({ length: Math.max(groups.length, before.length) }, (_, i) =>
    groups[i] && before[i] ? { ...before[i], ...groups[i] } : (groups[i] ?? before[i] ?? null),
  )

/**
 * Writes one row of a quote table into a record, with the types that all screens rely on. Answers how many fields that
 * has gained; nothing for what is no row, or has something else in the place of its type.
 */
function readRow(record: SnapshotRecord, fields: readonly string[], values: unknown) {
  if (!Array.isArray(values)) return undefined
  const type = fields.indexOf('hq_type_code')
  if (type >= 0 && checkField('hq_type_code', values[type]) === undefined) return undefined
  let gained = 0
  for (let i = 0; i < fields.length; i++) {
    const field = fields[i]!
    const value = checkField(field, values[i])
    if (value === undefined) continue
    if (!(field in record)) gained++
    record[field] =
      field === 'business_data_grp' ? layGroups(value as Groups, record[field] as Groups) : value
  }
  return gained
}

const blank = (key: string) => ({ prod_code_all: key, prod_code: key }) as unknown as SnapshotRecord

/** A quote that doesn't tell its decimals has those of its market. */
function withDecimals(snapshot: SnapshotRecord) {
  if (snapshot.tick_size !== undefined) return snapshot
  const decimals = summaryOf(snapshot.hq_type_code ?? '')?.px_precision
  if (decimals !== undefined) snapshot.tick_size = decimals
  return snapshot
}

/** What a connection has told of securities, by their keys. */
export type ToldQuotes = Map<string, SnapshotRecord>

/**
 * A push holds what has changed: it is laid over what its connection has told before, and only then what follows from
 * several fields is worked out.
 */
export function readPush(
  told: ToldQuotes,
  key: string,
  fields: readonly string[],
  values: unknown,
): SnapshotRecord | undefined {
  const record = told.get(key) ?? blank(key)
  const gained = readRow(record, fields, values)
  if (gained === undefined) return undefined
  // The engine copies an object slowly that has grown name by name, but not its copy.
  if (gained) told.set(key, { ...record })
  return correctSnapshot(withDecimals({ ...record }))
}

function readSnapshot(key: string, fields: readonly string[], values: unknown) {
  const record = blank(key)
  if (readRow(record, fields, values) === undefined) return undefined
  // Who has not asked for them may know them from elsewhere.
  return correctSnapshot(fields.includes('tick_size') ? withDecimals(record) : record)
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
