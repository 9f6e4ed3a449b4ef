import { isRecord, recordsIn } from '@/contract/kinds'
import type { UserDataRecord } from '@/contract/server'
import { base64Decode } from '../utils/base64Utils'
import { type Family, send } from './request'

/** So long, in ms, the service may answer what was replaced or still be at work, and is not believed in what it lacks. */
export const UNSURE = 10_000

export type Fields = Partial<Omit<UserDataRecord, 'id'>>

/** Stands for all records among the ids of what is missing. */
const ALL = ''

export const holds = (record: UserDataRecord, fields: Fields) =>
  (Object.keys(fields) as (keyof Fields)[]).every(
    (name) => String(record[name] ?? '') === String(fields[name] ?? ''),
  )

/** Every stored value is a list of ids or a JSON text: in brackets, both are JSON. */
function isReadable(value: string) {
  try {
    return (JSON.parse(`[${base64Decode(value)}]`) as unknown[]).length > 0
  } catch {
    return false
  }
}

const placeOf = ({ sort }: UserDataRecord) => Number(sort) || Infinity

/**
 * As the user has placed them, then as they were made. A service may answer in any order, and two terminals that keep the
 * first of two twins must mean the same one.
 */
const inOrder = (one: UserDataRecord, other: UserDataRecord) =>
  placeOf(one) - placeOf(other) || one.id.length - other.id.length || (one.id < other.id ? -1 : 1)

/** Ids are texts: they have more digits than a number holds. */
async function ask(family: Family): Promise<Map<string, UserDataRecord>> {
  // Who has stored nothing may be answered nothing.
  const answer = (await send<unknown>(family, 'get')) ?? {}
  const items = isRecord(answer) ? (answer.items ?? []) : undefined
  const found = recordsIn<UserDataRecord>(items).filter(({ id }) => id)
  if (!Array.isArray(items) || (items.length && !found.length))
    throw new Error(`The user records answered no list of ${family.pid}`)
  const named = found.filter(({ name }) => family.isNameless || typeof name === 'string')
  return new Map(named.map((record) => [`${record.id}`, { ...record, id: `${record.id}` }]))
}

/** There may be nothing of a record (0), a value that cannot be read (1), no value (2), or all. */
const WHOLE = 3

/** An answer had only this `extent` of a record. */
interface Doubt {
  extent: number
  expected: number
  since?: number
}

/**
 * What the service has of a family, as far as this page knows. The page writes on that, so no answer may take away what
 * is there:
 *
 * - What this page has replaced or deleted itself is old, also where an answer still has it: it comes from a copy that is
 *   behind.
 * - What an answer lacks is there, until it has been missing for long enough.
 */
export function knownRecords(family: Family) {
  /** Each news makes another map. */
  let known: ReadonlyMap<string, UserDataRecord> = new Map()
  let replaced: { id: string; before: Fields; time: number }[] = []
  /** What is not believed to be missing yet, by id. At first it is not known whether there is anything. */
  let missing = new Map<string, Doubt>([[ALL, { extent: 0, expected: WHOLE }]])

  function extentOf(record?: UserDataRecord) {
    if (!record) return 0
    if (!record.value) return 2
    return family.isPlain || isReadable(record.value) ? WHOLE : 1
  }

  /** `before` is what stood there in place of what this page has written. */
  function note(id: string, record: UserDataRecord | undefined, before?: Fields) {
    const records = new Map(known)
    if (record) records.set(id, record)
    else records.delete(id)
    known = records
    missing.delete(id)
    if (before) replaced.push({ id, before, time: performance.now() })
  }

  /** Takes an answer in, and answers what `read` does. */
  function take(records: Map<string, UserDataRecord>): number {
    const now = performance.now()
    const leave = (id: string) =>
      known.has(id) ? records.set(id, known.get(id)!) : records.delete(id)

    replaced = replaced.filter(({ time }) => now - time < UNSURE)
    for (const { id, before } of replaced) {
      const isIn = (all: typeof known) => all.has(id) && holds(all.get(id)!, before)
      if (isIn(records) && !isIn(known)) leave(id)
    }

    const doubts: typeof missing = new Map()
    let rest = 0
    const ids = new Set([...records.keys(), ...known.keys()])
    if (!records.size && missing.has(ALL)) ids.add(ALL)
    for (const id of ids) {
      const extent = extentOf(records.get(id))
      const doubt = missing.get(id)
      // What is known to be empty may be so.
      const expected = doubt?.expected ?? (known.has(id) ? extentOf(known.get(id)) : WHOLE)
      if (extent >= expected) continue
      const since = (doubt && extent >= doubt.extent ? doubt.since : now) ?? now
      const left = since + UNSURE - now
      if (left <= 0) continue
      rest = Math.max(rest, left)
      doubts.set(id, { extent, expected, since })
      if (known.has(id)) leave(id)
    }
    missing = doubts
    known = records
    return rest
  }

  async function read(): Promise<number> {
    const earlier = known
    const records = await ask(family)
    // The answer may be older than the news that has come meanwhile.
    return known === earlier ? take(records) : read()
  }

  return {
    has: (id: string) => known.has(id),
    get: (id: string) => known.get(id),
    all: () => [...known.values()].toSorted(inOrder),
    /** Asks the service. Answers how long something is still to be missing until that is believed. */
    read,

    added: (record: UserDataRecord) => note(record.id, record),
    updated(id: string, fields: Fields) {
      const record = known.get(id)!
      const names = Object.keys(fields) as (keyof Fields)[]
      const before = Object.fromEntries(names.map((name) => [name, record[name]]))
      note(id, { ...record, ...fields }, before)
    },
    /** Whatever an answer has of it is old. */
    deleted: (id: string) => note(id, undefined, {}),
  }
}
