/*
 * Keeps users' records in the database through statements prepared once when the store is created.
 * Lists are read by user and pid in order of sort, then id. Adding reads that list first to place
 * the new record behind the last one, and ids come from a counter shared by all stores in the
 * process.
 */
import type { UserDataRecord } from '@/contract/server'
import type { Storage } from '../storage'

export type RecordFields = Partial<Pick<UserDataRecord, 'name' | 'value' | 'sort' | 'state'>>

let lastId = 0n

/** 19 digits that rise with the time, so records come back in the order of their making. */
function nextId(): string {
  // The shift leaves room for 4,194,304 ids within each millisecond.
  const byTime = BigInt(Date.now()) << 22n
  // Within the same millisecond, or if the clock steps back, counting on from the last id keeps
  // ids unique and rising.
  lastId = byTime > lastId ? byTime : lastId + 1n
  return lastId.toString()
}

export type RecordStore = ReturnType<typeof createRecordStore>

export function createRecordStore(storage: Storage) {
  const select = storage.prepare(
    `SELECT id, name, value, sort, '0' AS parentId, pid, state FROM record
     WHERE ucode = ? AND pid = ? ORDER BY sort, id`,
  )
  const insert = storage.prepare(
    `INSERT INTO record (id, ucode, pid, name, value, sort, state)
     VALUES (@id, @ucode, @pid, @name, @value, @sort, @state)`,
  )
  // A field that was not sent keeps its value.
  const update = storage.prepare(
    `UPDATE record SET name = coalesce(@name, name), value = coalesce(@value, value),
       sort = coalesce(@sort, sort), state = coalesce(@state, state)
     WHERE id = @id AND ucode = @ucode AND pid = @pid`,
  )
  const remove = storage.prepare('DELETE FROM record WHERE id = ? AND ucode = ? AND pid = ?')

  const selectOne = storage.prepare('SELECT name, value FROM record WHERE id = ?')

  return {
    /** A record by its id alone, as the quote servers know it. */
    find: (id: string) => selectOne.get(id) as Pick<UserDataRecord, 'name' | 'value'> | undefined,
    list: (ucode: string, pid: string) => select.all(ucode, pid) as UserDataRecord[],

    add(ucode: string, pid: string, fields: RecordFields): string {
      const id = nextId()
      // One more than the highest sort, not the count, so gaps left by removals do no harm. An
      // empty list starts at 1. This calls list through this, so add must be called on the store
      // and not detached from it.
      const sort = (this.list(ucode, pid).at(-1)?.sort ?? 0) + 1
      // The fields come last, so a sort or state that was sent replaces the default.
      insert.run({ id, ucode, pid, name: '', value: '', state: 1, sort, ...fields })
      return id
    },

    // Fields left at null keep their stored value through coalesce. The result is false when no
    // row matches id, user and pid.
    update: (ucode: string, pid: string, id: string, fields: RecordFields): boolean =>
      update.run({ id, ucode, pid, name: null, value: null, sort: null, state: null, ...fields })
        .changes > 0,

    remove: (ucode: string, pid: string, id: string): boolean =>
      remove.run(id, ucode, pid).changes > 0,
  }
}
