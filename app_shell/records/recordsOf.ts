import { shallowRef } from 'vue'
import { isRecord, recordsIn } from '@/contract/kinds'
import type { UserDataRecord } from '@/contract/server'
import { base64Decode } from '../utils/base64Utils'
import { inTurn } from '../utils/inTurn'
import { logFailure } from '../utils/logFailure'
import { pause } from '../utils/timing'
import { type Family, send } from './request'

/** So far apart, two answers are believed in what they lack, in ms. */
const FAR_APART = 10_000
/** Between two questions how a write has ended, in ms. */
const PATIENCE = 3_000

type Fields = Partial<Omit<UserDataRecord, 'id'>>

/** The records of a family as the service has them now, and the only way to write there. */
export interface Stored {
  readonly records: readonly UserDataRecord[]
  /** Answers the new record's id. */
  add(fields: Fields): Promise<string>
  /** Fields that are left out stay as they are. Fails for a record that is gone. */
  update(id: string, fields: Fields): Promise<void>
  delete(id: string): Promise<void>
}

/** One at a time: the engine has six connections to a server, and each write keeps one until it is answered. */
const afterOthers = inTurn(<T>(work: () => Promise<T>) => work())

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

const holds = (record: UserDataRecord | undefined, fields: Fields) =>
  isRecord(record) &&
  Object.entries(fields).every(
    ([name, value]) => String(record[name] ?? '') === String(value ?? ''),
  )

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
  /** What the last answer lacked, and since when. */
  let lacking = new Map<string, number>()
  let writesEnded = 0
  let nextLook: ReturnType<typeof setTimeout> | undefined

  const all = () => [...held.values()]
  const isWhole = ({ name, value }: UserDataRecord) =>
    (family.isNameless || name !== undefined) && (family.isPlain ? !!value : isReadable(value))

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
    const writesBefore = writesEnded
    const { items } = (await send<{ items?: unknown } | null>(family, 'get')) ?? {}
    // An answer from before a write would undo it here.
    if (writesBefore !== writesEnded) return read()
    const found = recordsIn<UserDataRecord>(items).filter(({ id }) => id)
    if (!Array.isArray(items) || (items.length && !found.length))
      throw new Error(`The user records answered no list of ${family.pid}`)

    const records = new Map(
      found.map((record) => [`${record.id}`, { ...record, id: `${record.id}` }]),
    )
    const now = Date.now()
    lacking = new Map(missingIn(records).map((id) => [id, lacking.get(id) ?? now]))
    const doubted = [...lacking].filter(([, since]) => now - since < FAR_APART)
    for (const [id] of doubted) if (held.has(id)) records.set(id, held.get(id)!)
    held = records
    return Math.max(0, ...doubted.map(([, since]) => since + FAR_APART - now))
  }

  /** Reads until it is certain what the service has. */
  async function settle() {
    let rest: number
    while ((rest = await read().catch(() => PATIENCE))) await pause(rest)
  }

  /** Only an answer tells how a write has ended; where it is lost, what is stored does. */
  async function write<Answer>(
    operation: 'add' | 'update' | 'delete',
    fields: Record<string, unknown>,
    take: (answer: Answer) => void,
    isDone: () => boolean,
  ) {
    try {
      take(await send<Answer>(family, operation, fields))
      // What this page has emptied itself is not missing.
      for (const id of missingIn(held)) lacking.set(id, -Infinity)
      writesEnded++
    } catch (error) {
      writesEnded++
      await settle()
      if (!isDone()) throw error
    }
  }

  /** The records that the present change has added. */
  let added: string[] = []

  /** When a connection breaks, the engine sends by itself once more what the service may have had already. */
  async function dropTwins(earlier: ReadonlySet<string>) {
    if (!added.length) return
    await settle()
    const own = added.flatMap((id) => held.get(id) ?? [])
    const isTwin = (record: UserDataRecord) =>
      !earlier.has(record.id) &&
      !added.includes(record.id) &&
      own.some(({ name, value }) => holds(record, { name, value }))
    for (const { id } of all().filter(isTwin)) await writes.delete(id)
  }

  const writes: Omit<Stored, 'records'> = {
    async add(fields) {
      const earlier = new Set(held.keys())
      let newId = ''
      function take(id: unknown) {
        if (!id || typeof id === 'object') throw new Error(`No id for the new ${family.pid}`)
        newId = String(id)
        held.set(newId, { ...(fields as UserDataRecord), id: newId })
      }
      const find = () => all().find((each) => !earlier.has(each.id) && holds(each, fields))?.id
      await write('add', fields, take, () => !!(newId = find() ?? ''))
      added.push(newId)
      return newId
    },

    async update(id, fields) {
      const before = held.get(id)
      if (!before) throw new Error(`The record ${id} of ${family.pid} is gone`)
      function take() {
        // Those that get their places one after another end in that order.
        if (fields.sort) held.delete(id)
        held.set(id, { ...before!, ...fields })
      }
      await write('update', { id, ...fields }, take, () => holds(held.get(id), fields))
    },

    async delete(id) {
      if (!held.has(id)) return
      await write(
        'delete',
        { id },
        () => held.delete(id),
        () => !held.has(id),
      )
    },
  }

  async function edit<T>(run: (stored: Stored) => Promise<T>) {
    const rest = await read()
    if (rest) return { rest }
    const earlier = new Set(held.keys())
    added = []
    try {
      return { answer: await run({ records: all(), ...writes }) }
    } finally {
      // Whatever fails from here on, the change is made.
      await dropTwins(earlier)
        .then(() => show(all()))
        .catch((error) => logFailure(`After a change of ${family.pid}`, error))
    }
  }

  const changeInTurn = inTurn(async <T>(run: (stored: Stored) => Promise<T>): Promise<T> => {
    for (;;) {
      const outcome = await afterOthers(() => edit(run))
      if ('answer' in outcome) return outcome.answer!
      await pause(outcome.rest)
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
     * shows. It fails when the service has not made it.
     */
    async change<T>(run: (stored: Stored) => Promise<T>): Promise<T> {
      unsavedChanges.value++
      try {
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
