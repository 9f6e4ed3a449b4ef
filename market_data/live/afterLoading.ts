import { logFailure } from '@/app_shell/utils/logFailure'
import type { Receive } from './delivery'

/** Fetches what pushes build upon. The signal aborts as soon as nobody waits for the answer. */
export type Load<T extends object> = (first: T, signal: AbortSignal) => unknown

const RETRY = 60_000
/** A load may go on trying for days. What came before so many further records is in its answer by then. */
const MOST_WAITING = 5_000

/**
 * Holds pushes back until what they build upon is there. The first push begins the loading, or with `patience` so many
 * ms without one.
 */
export function afterLoading<T extends object>(
  load: Load<T>,
  receive: Receive<T>,
  signal: AbortSignal,
  patience?: number,
): Receive<T> {
  let isLoading = false
  let isLoaded = false
  let records: T[] = []
  let keys: string[] = []

  async function begin() {
    isLoading = true
    try {
      await load(records[0] ?? ({} as T), signal)
    } catch (error) {
      if (signal.aborted) return
      logFailure('Loaded again in a minute', error)
      setTimeout(retry, RETRY)
      return
    }
    if (signal.aborted) return
    isLoaded = true
    receive(records, keys)
  }

  /** What came meanwhile will be in the answer. */
  function retry() {
    if (signal.aborted) return
    records = records.slice(-1)
    keys = keys.slice(-1)
    void begin()
  }

  if (patience !== undefined)
    setTimeout(() => {
      if (!isLoading && !signal.aborted) void begin()
    }, patience)

  return (newRecords, newKeys) => {
    if (isLoaded) return receive(newRecords, newKeys)
    records = records.concat(newRecords).slice(-MOST_WAITING)
    keys = keys.concat(newKeys).slice(-MOST_WAITING)
    if (!isLoading) void begin()
  }
}
