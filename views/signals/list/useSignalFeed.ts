import { computed, ref, watch } from 'vue'
import { logFailure } from '@/app_shell/utils/logFailure'
import { zuf } from '@/app_shell/zuf'
import { keepTrying } from '@/components/common/load/keepTrying'
import type { LoadStatus } from '@/components/common/load/useLoad'
import { useReachable } from '@/components/common/load/useReachable'
import { useNewMarketDay } from '@/components/quotes/shared/useNewMarketDay'
import type { AnomalySignalRecord } from '@/contract/signals'
import { openSubscription } from '@/market_data/live/subscriptions'
import { isRefusal } from '@/market_data/requests/refused'
import { createSignalLog } from './signalLog'

export interface FeedOptions {
  /** The list's. */
  name: string
  /** A new day of the first one begins the list anew. */
  markets: () => readonly string[]
  types: () => readonly number[]
  pageSize: () => number
  /** The server hears a second later that the list has gone. */
  lingers?: boolean
}

export interface FeedListener {
  cleared(): void
  /** So many rows were put before the oldest one, or behind the newest. */
  grew(end: 'oldest' | 'newest', added: number): void
}

/** In ms: how soon one load may follow another, and the head start of a subscription before the first page. */
const [SETTLE, HEAD_START] = [300, 100]

/** The day's signals of some types, while the user sees them: the newest page, older ones on demand, and all new ones. */
export function useSignalFeed(options: FeedOptions, listener: FeedListener) {
  const { markets, types, pageSize } = options
  const isReachable = useReachable()

  let signals = createSignalLog()
  let load = new AbortController()
  let lastLoad = -Infinity
  let isPaging = false
  /** The rows are plain; this says that they changed. */
  const total = ref(0)
  const phase = ref<'loading' | 'failed' | 'refused' | 'loaded'>('loading')

  async function requestPage(start_pos: number, data_count: number) {
    const { data } = await zuf.api.fin.quote.getShortLineList({
      anomaly_signal_type: types().join(),
      qry_type: 2,
      en_prod_code: markets().join(),
      search_direction: 1,
      data_count,
      start_pos,
      market_date: 0,
    })
    return data.anomaly_signal_grp ?? []
  }

  function fail(error: unknown) {
    if (isRefusal(error)) return void (phase.value = 'refused')
    logFailure(`Signals of ${markets().join()} are loaded again`, error, 'warn')
    phase.value = 'failed'
  }

  /** Answers whether the list is still the one that asked. */
  async function loadPage() {
    const { signal } = load
    isPaging = true
    // Pushes that outrun a page leave it with known rows alone.
    for (let added = 0; !added && !signals.isComplete;) {
      const [offset, size] = [signals.nextOffset(), pageSize()]
      const page = await keepTrying(() => requestPage(offset, size), signal, fail)
      if (!page) return false
      added = signals.addPage(page, offset, size)
      total.value = signals.entries.length
      phase.value = 'loaded'
      listener.grew('oldest', added)
    }
    isPaging = false
    return true
  }

  function takePushes(records: object[]) {
    signals.addPushes(records as AnomalySignalRecord[])
    const added = signals.entries.length - total.value
    total.value += added
    if (added) listener.grew('newest', added)
  }

  function subscribe() {
    const data = markets().flatMap((market) => types().map((type) => `${market}_${type}`))
    let isOpen = false
    const subscription = openSubscription(
      { funcid: 'subscribe_signal_by_market', data },
      (records) => isOpen && takePushes(records),
      { onReturn: restart },
    )
    // A subscription is first handed the last push of each item, however old.
    subscription.deliver()
    isOpen = true
    load.signal.addEventListener('abort', () => subscription.close(!options.lingers))
  }

  function after(time: number, work: () => unknown) {
    const timer = setTimeout(work, time)
    load.signal.addEventListener('abort', () => clearTimeout(timer))
  }

  function restart() {
    load.abort()
    isPaging = true
    if (!isReachable() || pageSize() <= 0) return
    load = new AbortController()
    signals = createSignalLog()
    total.value = 0
    phase.value = 'loading'
    listener.cleared()
    // A list that is dragged wider loads once it rests; one that was just opened has nothing to wait for.
    const now = performance.now()
    const delay = now - lastLoad < SETTLE ? SETTLE : 0
    lastLoad = now
    after(delay, subscribe)
    after(delay + HEAD_START, loadPage)
  }

  watch(
    () => [isReachable(), markets(), types(), pageSize()].join(),
    (_now, _before, onCleanup) => {
      restart()
      onCleanup(() => load.abort())
    },
    { immediate: true },
  )

  useNewMarketDay(() => markets()[0]!, `${options.name}信号`, restart)

  return {
    total: () => total.value,
    slice: (from: number, to: number) => signals.entries.slice(from, Math.min(to, total.value)),
    state: computed((): LoadStatus => {
      if (total.value && phase.value !== 'refused') return 'ready'
      return phase.value === 'loaded' ? 'empty' : phase.value
    }),
    /** An older page did not come, and is asked for again. */
    isStuck: computed(() => phase.value === 'failed' && total.value > 0),
    hasOlder: () => !signals.isComplete,
    /** Does nothing while a page is on its way. */
    loadOlder: async () => !isPaging && loadPage(),
    restart,
  }
}
