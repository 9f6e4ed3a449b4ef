import { shallowRef } from 'vue'
import type { PlaybackSnapshot } from '@/contract/topics'
import { useTopic } from '@/components/common/useTopic'

interface DayFollower {
  /** The day begins anew: another one was chosen, or another moment in it. */
  begin(): void
  /** The quotes that follow those before; never none. */
  add(quotes: PlaybackSnapshot[]): void
}

/** Hears a day that is played again, from its opening on. */
export function useReplayedDay({ begin, add }: DayFollower) {
  useTopic('playBackEvent', ({ type, data }) => {
    if (type === 'data') begin()
    const quotes = [data].flat().filter(({ data_timestamp }) => data_timestamp)
    if (quotes.length) add(quotes)
  })
}

/**
 * The quote under the cursor of a day that is played again. A listener gets it behind the one before it, where there is
 * one.
 */
export function useReplayedMoment(onMoment?: (quotes: PlaybackSnapshot[]) => void) {
  const moment = shallowRef<PlaybackSnapshot>()
  let before: PlaybackSnapshot[] = []
  useTopic('playBackPrevHistorySnapshot', ({ type, data }) => {
    if (type === 'snapshot') before = [data]
  })
  useTopic('playBackHistorySnapshot', ({ type, data }) => {
    if (type !== 'snapshot') return
    moment.value = data
    onMoment?.([...before, data])
    before = []
  })
  return moment
}
