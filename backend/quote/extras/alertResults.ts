import type { TriggeredAlert } from '@/contract/alerts'
import type { RecordStore } from '../../records/store'
import { readRecords, sealRecord } from './userRecords'

/** Stands among the user records; no terminal asks for it. */
const FAMILY = 'alert results'

/** Two days on which every alert strikes. */
const KEPT = 1000

interface Strike {
  /** Which alert struck with which threshold on which day. */
  mark: string
  /** The market's time. */
  at: number
  result: TriggeredAlert
}

const sealed = ({ mark, at, result }: Strike) => ({ value: sealRecord({ mark, at, result }) })

/** What has struck for a user until `now`, and what of it has been read. */
export function openResults(store: RecordStore, userId: string, now: number) {
  const kept = readRecords<Strike>(store, userId, FAMILY).sort(
    (a, b) => b.result.start_pos - a.result.start_pos,
  )
  // Never used again: a terminal may mark as read what it listed a while ago.
  let position = kept[0]?.result.start_pos ?? 0
  // A market that was shown at 10:30 before the opening begins anew with it: what is still to come has not struck.
  const ahead = kept.filter(({ at }) => at > now)
  for (const { id } of ahead) store.remove(userId, FAMILY, id)
  const strikes = kept.filter((strike) => !ahead.includes(strike))
  const marks = new Set(strikes.map(({ mark }) => mark))

  return {
    has: (mark: string) => marks.has(mark),

    /** The newest first. */
    list: () => strikes.map(({ result }) => result),

    add(mark: string, at: number, struck: Omit<TriggeredAlert, 'read_flag' | 'start_pos'>) {
      const strike = { mark, at, result: { ...struck, read_flag: 0, start_pos: ++position } }
      strikes.unshift({ ...strike, id: store.add(userId, FAMILY, sealed(strike)) })
      marks.add(mark)
      for (const { id } of strikes.splice(KEPT)) store.remove(userId, FAMILY, id)
      return strike.result
    },

    read(positions: number[]) {
      for (const strike of strikes.filter(({ result }) => positions.includes(result.start_pos))) {
        strike.result.read_flag = 1
        store.update(userId, FAMILY, strike.id, sealed(strike))
      }
    },
  }
}
