import { ref } from 'vue'
import type { SnapshotRecord, StockCodeKey } from '@/contract/security'
import type { TradeSection } from '@/dictionaries/time/sessions'
import { useReplayedDay } from '../../detail/playback/followers'
import { sectionsOf } from '../../detail/security'
import type { FeedState } from '../frame/useChartFeed'

interface ReplaySetup {
  security: () => StockCodeKey
  /** Shows a day without any trade. */
  open: (sections: readonly TradeSection[], first: SnapshotRecord) => void
  merge: (quotes: SnapshotRecord[]) => void
  clear: () => void
}

/** The data of a chart whose day is played again. It asks for no quotes; the player says what is missing. */
export function useReplayFeed({ security, open, merge, clear }: ReplaySetup) {
  /** Quotes that wait for the sections of their day. */
  let waiting: SnapshotRecord[] | undefined = []

  async function start(queue: SnapshotRecord[]) {
    const sections = await sectionsOf(security())
    if (waiting !== queue) return
    waiting = undefined
    open(sections, queue[0]!)
    merge(queue)
  }

  useReplayedDay({
    begin() {
      waiting = []
      clear()
    },
    add(quotes) {
      if (!waiting) return merge(quotes)
      if (!waiting.length) void start(waiting)
      waiting.push(...quotes)
    },
  })
  return { state: ref<FeedState>('shown'), restart: () => {} }
}
