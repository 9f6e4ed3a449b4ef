import { ref, shallowRef, triggerRef } from 'vue'
import type { SnapshotRecord } from '@/contract/security'
import { useReplayedDay, useReplayedMoment } from '../playback/followers'
import { tradeBetween, type Tick } from './ticks'
import type { Tape } from './useTape'

/** The tape of a day that is played again: a row for each of its quotes so far. */
export function useReplayedTape(key: () => string) {
  const rows = shallowRef<Tick[]>([])
  let last: SnapshotRecord | undefined

  useReplayedDay({
    begin() {
      rows.value = []
      last = undefined
    },
    add(quotes) {
      for (const quote of quotes) {
        rows.value.push(tradeBetween(last, quote))
        last = quote
      }
      triggerRef(rows)
    },
  })
  const moment = useReplayedMoment()

  const tape: Tape<Tick> = {
    key,
    rows,
    failure: ref(),
    loadOlder: () => Promise.resolve(0),
    quote: () => moment.value,
  }
  return { tape, cursor: () => moment.value?.index }
}
