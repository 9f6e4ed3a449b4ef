import { shallowRef } from 'vue'
import { recordsIn } from '@/contract/kinds'
import type { UserDataRecord } from '@/contract/server'
import { base64Decode } from '../utils/base64Utils'
import { inTurn } from '../utils/inTurn'
import { logFailure } from '../utils/logFailure'
import { pause } from '../utils/timing'
import { Refusal } from './refusal'
import { type Family, send } from './request'

/** So far apart, two answers are believed in what they lack, in ms. The service may also still be at work for so long. */
const FAR_APART = 10_000
/** Between two questions how a write has ended, in ms. */
const PATIENCE = 3_000

type Fields = Partial<Omit<UserDataRecord, 'id'>>

/** The records of a family as the service has them now, and the only way to write there. */
export interface Stored {
  readonly records: readonly UserDataRecord[]
  /** Answers the new record's id. */
  add(fields: Fields): Promise<string>
  /**
   * `edit` says what is meant of a record as it is stored at that moment: when a write fails, of what it is then. Fields
   * that are left out stay as they are. Fails for a record that is gone.
   */
  update(id: string, edit: (record: UserDataRecord) => Fields): Promise<void>
  delete(id: string): Promise<void>
}

interface Write<Answer> {
  /** What is to be sent, by what is stored at that moment. */
  next(): Fields & { id?: string }
  isDone(): boolean
  take(answer: Answer, fields: Fields): void
}

/** How many of the user's changes are still to be saved. */
export const unsavedChanges = shallowRef(0)

/** Every stored value is a list of ids or a JSON text: in brackets, both are JSON. */
function isReadable(value: string) {
  try {
    return (JSON.parse(`[${base64Decode(value)}]`) as unknown[]).length > 0
  } catch {
    return false
  }
}

const holds = (record: UserDataRecord, fields: Fields) =>
  (Object.keys(fields) as (keyof Fields)[]).every(
    (name) => String(record[name] ?? '') === String(fields[name] ?? ''),
  )

/** With a new token the service may think otherwise. */
const isFinal = (failure: unknown) => failure instanceof Refusal && !failure.isForOldToken

/** Stands for all records among the ids of what is missing. */
const ALL = ''

/**
 * The records of one family. Its user may be signed in elsewhere, so a change is made to what the service has at that
 * moment. `show` is called with what it has after each load and each change.
 */
export function recordsOf(
  family: Family,
  show: (records: readonly UserDataRecord[]) => unknown = () => {},
) {
  /** What the service has, as far as this page knows. Ids are texts: they have more digits than a number holds. */
  let held = new Map<string, UserDataRecord>()
  /** What the answers lack, and since when. Each write of this page replaces it. */
  let missing = new Map<string, number>()
  let nextLook: ReturnType<typeof setTimeout> | undefined

  const all = () => [...held.values()]
  const isWhole = ({ value }: UserDataRecord) => (family.isPlain ? !!value : isReadable(value))

  function missingIn(records: ReadonlyMap<string, UserDataRecord>) {
    const damaged = [...records.values()].filter((record) => !isWhole(record)).map(({ id }) => id)
    const lost = [...held.keys()].filter((id) => !records.has(id))
    return [...damaged, ...lost, ...(records.size ? [] : [ALL])]
  }

  /**
   * Whoever finds nothing stored will write there, so no single answer is believed that something is missing: until it
   * is, what was known before stands there. Answers how long that is still to last.
   */
  async function read(): Promise<number> {
    const marks = missing
    const { items } = (await send<{ items?: unknown } | null>(family, 'get')) ?? {}
    // An answer from before a write would undo it here.
    if (marks !== missing) return read()
    const found = recordsIn<UserDataRecord>(items).filter(({ id }) => id)
    if (!Array.isArray(items) || (items.length && !found.length))
      throw new Error(`The user records answered no list of ${family.pid}`)

    const named = found.filter(({ name }) => family.isNameless || typeof name === 'string')
    const records = new Map(
      named.map((record) => [`${record.id}`, { ...record, id: `${record.id}` }]),
    )
    const now = performance.now()
    const since = missingIn(records).map((id) => [id, missing.get(id) ?? now] as const)
    missing.clear()
    for (const [id, time] of since) missing.set(id, time)
    const doubted = since.filter(([, time]) => now - time < FAR_APART)
    for (const [id] of doubted) if (held.has(id)) records.set(id, held.get(id)!)
    held = records
    return Math.max(0, ...doubted.map(([, time]) => time + FAR_APART - now))
  }

  /** Reads until it is certain what the service has. */
  async function settle(look = read) {
    let rest: number
    while ((rest = await look())) await pause(rest)
  }

  /** Waits for as long as the service tells nothing. With `endsByRefusal` it fails when the service refuses to. */
  const settlePatiently = (endsByRefusal: boolean) =>
    settle(() =>
      read().catch((failure) => {
        if (endsByRefusal && isFinal(failure)) throw failure
        return PATIENCE
      }),
    )

  /**
   * A write is sent once. Only its answer tells how it has ended; without the service's consent, what is stored does. What
   * is left to do then is sent once more, unless the service refuses it.
   */
  async function write<Answer>(
    operation: 'add' | 'update' | 'delete',
    { next, isDone, take }: Write<Answer>,
  ) {
    for (let isLast = false; ; isLast = true) {
      const fields = next()
      try {
        take(await send<Answer>(family, operation, fields), fields)
        // What this page has emptied itself is not missing.
        missing = new Map(missingIn(held).map((id) => [id, -Infinity]))
        return
      } catch (error) {
        const isRefused = error instanceof Refusal
        if (!isRefused) {
          missing = new Map()
          // The server may still be at work on it.
          await pause(FAR_APART)
        }
        await settlePatiently(isRefused)
        if (isDone()) return
        if (isLast || isFinal(error)) throw error
      }
    }
  }

  /** The ids that the present change has found. */
  let earlier = new Set<string>()

  const writes: Omit<Stored, 'records'> = {
    async add(fields) {
      const sought = family.hasUniqueNames ? { name: fields.name } : fields
      const added = () => all().filter((each) => !earlier.has(each.id) && holds(each, sought))
      let newId = ''
      await write<unknown>('add', {
        next: () => fields,
        isDone: () => added().length > 0,
        take(id) {
          if (!id || typeof id === 'object') throw new Error(`No id for the new ${family.pid}`)
          newId = `${id}`
          held.set(newId, { ...(fields as UserDataRecord), id: newId })
        },
      })
      // A browser may have sent it twice, and two terminals of a new user begin with the same: the first one stays.
      await settlePatiently(true).catch(() => {})
      const [first, ...twins] = added()
      for (const { id } of twins)
        await writes.delete(id).catch((error) => logFailure(`The twin ${id} stays`, error))
      if (!first) return newId
      if (!holds(first, fields)) await writes.update(first.id, () => fields)
      return first.id
    },

    async update(id, edit) {
      function next() {
        const record = held.get(id)
        if (!record) throw new Error(`The record ${id} of ${family.pid} is gone`)
        return { id, ...edit(record) }
      }
      await write('update', {
        next,
        isDone: () => holds(held.get(id)!, next()),
        take(_, fields) {
          const record = { ...held.get(id)!, ...fields }
          // Those that get their places one after another end in that order.
          if (fields.sort) held.delete(id)
          held.set(id, record)
        },
      })
    },

    async delete(id) {
      if (!held.has(id)) return
      await write('delete', {
        next: () => ({ id }),
        isDone: () => !held.has(id),
        take: () => held.delete(id),
      })
    },
  }

  const changeInTurn = inTurn(async <T>(run: (stored: Stored) => Promise<T>): Promise<T> => {
    await settle()
    earlier = new Set(held.keys())
    try {
      return await run({ records: all(), ...writes })
    } finally {
      // Whatever fails from here on, the change is made.
      await Promise.resolve(all())
        .then(show)
        .catch((error) => logFailure(`After a change of ${family.pid}`, error))
    }
  })

  /** Shows what is stored, and again once it is certain. */
  async function load(): Promise<readonly UserDataRecord[]> {
    const rest = await read()
    await show(all())
    clearTimeout(nextLook)
    if (rest) nextLook = setTimeout(lookAgain, rest)
    return all()
  }
  function lookAgain() {
    load().catch(() => (nextLook = setTimeout(lookAgain, FAR_APART)))
  }

  return {
    load,

    /**
     * Every change says what is meant, such as "this one behind that one": it may meet other records than the page
     * shows. It fails when the service has not made it. `ready` is for what takes long: what is stored is read afterwards,
     * and written as soon as it has been read.
     */
    async change<T>(run: (stored: Stored) => Promise<T>, ready?: Promise<unknown>): Promise<T> {
      unsavedChanges.value++
      try {
        await ready
        return await changeInTurn(run)
      } finally {
        unsavedChanges.value--
      }
    },

    /** A change that no user has asked for, such as the first records: nobody waits for it, or is told of it. */
    async begin(run: (stored: Stored) => Promise<unknown>) {
      await changeInTurn(run).catch((error) =>
        logFailure(`The records of ${family.pid} were not changed`, error),
      )
    },
  }
}
