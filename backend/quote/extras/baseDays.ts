import type { RecordStore } from '../../records/store'
import { readRecords, sealRecord } from './userRecords'

/** Stand among the user records, each under its index; no terminal asks for them. */
const FAMILY = 'index base days'

/** Dates as YYYYMMDD. */
interface BaseDay {
  asked: string
  used: number
}

/**
 * The date on which an index began when it was first shown. The one that its user asked for may have had no close by
 * then: once it has, the index must not begin anew.
 */
export function keptBaseDate(
  store: Pick<RecordStore, 'list' | 'add'>,
  indexId: string,
  asked: string,
  usable: number,
): number {
  const kept = readRecords<BaseDay>(store, indexId, FAMILY).find((one) => one.asked === asked)
  if (kept) return kept.used
  store.add(indexId, FAMILY, { value: sealRecord({ asked, used: usable }) })
  return usable
}
