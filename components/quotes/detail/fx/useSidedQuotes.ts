import { shallowReactive, watch } from 'vue'
import type { SnapshotRecord } from '@/contract/security'
import { usePanelQuotes } from '../usePanelQuotes'

/** The last quotes of some keys that say anything: between sessions, empty ones come. */
export function useSidedQuotes(keys: () => string[]): ReadonlyMap<string, SnapshotRecord> {
  const records = shallowReactive(new Map<string, SnapshotRecord>())
  watch(
    () => keys().join(),
    () => records.clear(),
  )
  usePanelQuotes(keys, {
    onQuotes: (pushed, ofKeys) =>
      pushed.forEach((record, i) => {
        if (record.data_timestamp) records.set(ofKeys[i]!, record)
      }),
    onForgotten: (forgotten) => forgotten.forEach((key) => records.delete(key)),
  })
  return records
}
