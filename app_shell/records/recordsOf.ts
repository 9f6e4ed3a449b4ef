import { shallowRef } from 'vue'
import type { UserDataRecord } from '@/contract/server'
import { inTurn } from '../utils/inTurn'
import { logFailure } from '../utils/logFailure'
import { pause } from '../utils/timing'
import { type Fields, holds, knownRecords, UNSURE } from './knownRecords'
import { Refusal } from './refusal'
import { type Family, send } from './request'

/** Between two questions how a write has ended, in ms. */
const PATIENCE = 3_000
/** Between two questions to a service that lacks something, in ms: a copy that is behind soon has it. */
const LAG = 500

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

/** With a new token the service may think otherwise. */
const isFinal = (failure: unknown) => failure instanceof Refusal && !failure.isForOldToken

/**
 * The records of one family. Its user may be signed in elsewhere, so a change is made to what the service has at that
 * moment. `show` is called with what it has after each load and each change.
 */
export function recordsOf(
  family: Family,
  show: (records: readonly UserDataRecord[]) => unknown = () => {},
) {
  const known = knownRecords(family)
  let nextLook: ReturnType<typeof setTimeout> | undefined

  /** Answers when to look again, unless it is certain what the service has. */
  const lookOnce = async () => Math.min(await known.read(), LAG)

  /** Reads until it is certain what the service has. */
  async function settle(look = lookOnce) {
    let rest: number
    while ((rest = await look())) await pause(rest)
  }

  /** Waits for as long as the service tells nothing. With `endsByRefusal` it fails when the service refuses to. */
  const settlePatiently = (endsByRefusal: boolean) =>
    settle(() =>
      lookOnce().catch((failure) => {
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
        return take(await send<Answer>(family, operation, fields), fields)
      } catch (error) {
        const isRefused = error instanceof Refusal
        // The server may still be at work on it.
        if (!isRefused) await pause(UNSURE)
        await settlePatiently(isRefused)
        if (isDone()) return
        if (isLast || isFinal(error)) throw error
      }
    }
  }

  /** The ids that the present change has found. */
  let earlier = new Set<string>()
  /** A change may add several records side by side. */
  let settling: Promise<void> | undefined

  const writes: Omit<Stored, 'records'> = {
    async add(fields) {
      const sought = family.hasUniqueNames ? { name: fields.name } : fields
      const added = () => known.all().filter((each) => !earlier.has(each.id) && holds(each, sought))
      let newId = ''
      function take(id: unknown) {
        if (!id || typeof id === 'object') throw new Error(`No id for the new ${family.pid}`)
        newId = `${id}`
        known.added({ ...(fields as UserDataRecord), id: newId })
      }
      const isDone = () => added().length > 0
      // Another terminal may have added it since the change began.
      if (!isDone()) await write('add', { next: () => fields, isDone, take })
      // A browser may have sent it twice, and two terminals of a new user begin with the same: the first one stays.
      await (settling ??= settlePatiently(true)
        .catch(() => {})
        .finally(() => (settling = undefined)))
      const [first, ...twins] = added()
      for (const { id } of twins)
        await writes.delete(id).catch((error) => logFailure(`The twin ${id} stays`, error))
      if (!first) return newId
      if (!holds(first, fields)) await writes.update(first.id, () => fields)
      return first.id
    },

    async update(id, edit) {
      function next() {
        const record = known.get(id)
        if (!record) throw new Error(`The record ${id} of ${family.pid} is gone`)
        return { id, ...edit(record) }
      }
      await write('update', {
        next,
        isDone: () => holds(known.get(id)!, next()),
        take: (_, fields) => known.updated(id, fields),
      })
    },

    async delete(id) {
      if (!known.has(id)) return
      await write('delete', {
        next: () => ({ id }),
        isDone: () => !known.has(id),
        take: () => known.deleted(id),
      })
    },
  }

  const changeInTurn = inTurn(async <T>(run: (stored: Stored) => Promise<T>): Promise<T> => {
    await settle()
    const records = known.all()
    earlier = new Set(records.map(({ id }) => id))
    try {
      return await run({ records, ...writes })
    } finally {
      // Whatever fails from here on, the change is made.
      await Promise.resolve(known.all())
        .then(show)
        .catch((error) => logFailure(`After a change of ${family.pid}`, error))
    }
  })

  /** Shows what is stored, and again once it is certain. */
  async function load(): Promise<readonly UserDataRecord[]> {
    const rest = await known.read()
    await show(known.all())
    clearTimeout(nextLook)
    if (rest) nextLook = setTimeout(lookAgain, rest)
    return known.all()
  }
  function lookAgain() {
    load().catch(() => (nextLook = setTimeout(lookAgain, UNSURE)))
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
