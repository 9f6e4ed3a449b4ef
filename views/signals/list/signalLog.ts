import type { AnomalySignalRecord } from '@/contract/signals'
import { identityOf } from './records'

export interface Entry {
  id: string
  record: AnomalySignalRecord
}

/** Pages and pushes as one list without repeats, oldest first. */
export function createSignalLog() {
  const known = new Set<string>()
  /** Pushes wait here for the first page. */
  let waiting: AnomalySignalRecord[] | undefined = []
  let paged = 0

  const unknown = (records: readonly AnomalySignalRecord[]): Entry[] =>
    records
      .map((record) => ({ id: identityOf(record), record }))
      .filter(({ id }) => !known.has(id) && known.add(id))

  const log = {
    entries: [] as Entry[],
    /** The server has nothing older. */
    isComplete: false,

    /**
     * Offsets count from the server's newest signal, which may not have come yet: a page from here can repeat rows, but
     * never skips one.
     */
    nextOffset: () => Math.max(paged, log.entries.length),

    addPushes(records: readonly AnomalySignalRecord[]) {
      if (waiting) waiting = waiting.concat(records)
      else for (const entry of unknown(records)) log.entries.push(entry)
    },

    /** A page is newest first. Answers how many rows it put in front. */
    addPage(page: readonly AnomalySignalRecord[], offset: number, size: number) {
      const older = unknown(page).reverse()
      log.entries = older.concat(log.entries)
      log.isComplete = page.length < size
      paged = offset + page.length

      // A slow first page may begin behind some pushes; those come with later pages, in their place.
      const oldest = page.at(-1)?.time ?? 0
      const pushed = waiting?.filter(({ time }) => time >= oldest) ?? []
      waiting = undefined
      log.addPushes(pushed)
      return older.length
    },
  }
  return log
}
