import { onScopeDispose, ref, shallowRef, watch } from 'vue'
import { useCommonStore } from '@/app_shell/store/common'
import { zuf } from '@/app_shell/zuf'
import type { SnapshotRecord } from '@/contract/security'
import { failureOf } from '../requests/refused'
import { afterLoading, type Load } from './afterLoading'
import type { Receive } from './delivery'
import { asOpening, beginsDay, withoutLeftOvers } from './formerDays'
import { sharesDayWith } from './marketReset'
import { inBackground, liveRequests, type Silence } from './requests'
import { isPushed } from './sources'
import { isFund, keyFor, openSubscription, type Subscription } from './subscriptions'
import { SNAPSHOTS, type SubscriptionFunction } from './types'
import { lastRecord } from './wantedCodes'

export interface LiveQuotesOptions<T extends object> {
  /** Whether quotes are wanted: they come only then. */
  active?: () => boolean
  /** The function to subscribe; plain snapshots without one. */
  funcid?: SubscriptionFunction
  /** Only of "subscribe_premium_rate". */
  premium_query_type?: () => readonly number[]
  /** Takes all pushes since the last frame, in their order, and the codes that they are of. */
  onQuotes?: Receive<T>
  /**
   * Fetches what pushes build upon, such as a chart's history: on the first push, and again after every restart.
   * `onQuotes` gets nothing before it is done. Histories have servers of their own: where one does not reach to the
   * quotes yet, the answer "behind" has it fetched again.
   */
  load?: Load<T>
  /** What is fetched says something without a quote too: after so many ms, `load` gets an empty one. */
  patience?: number
  /**
   * What the close of a day or the last moment before a break brings is in no live point: `load` runs again, until its
   * server has that, too. Only with one code.
   */
  reloadsAtClose?: boolean
  /**
   * The present day of the market is shown. A security may keep the record of an earlier one until its next deal: such a
   * record reaches `load` alone, and with that deal everything begins anew.
   */
  ofToday?: boolean
  /** One of the markets begins a new day, of which no quote has come yet. */
  onReset?: (markets: string[]) => void
  /**
   * What codes had brought before the subscription is gone: no server has confirmed it, as on a line that fell silent
   * while the view was hidden. Only of plain snapshots.
   */
  onForgotten?: (keys: string[]) => void
  /** The connection is back; what was pushed meanwhile is lost. */
  onReturn?: () => void
  /** No quote comes, of none of the codes: none ever will, or the servers don't answer either. Only of plain snapshots. */
  onSilent?: (why: Silence | 'failed') => void
  /** Has `isRefused` tell whether the user may see none of the codes. */
  asksForRights?: boolean
}

/** How long to wait before silence is asked about: the first quotes are there long before. */
const SILENCE = 1_500

/** How long former quotes may stand after a subscription, in ms. On a good line the first answer is there long before. */
const CONFIRMATION = 2_000

/** When what is behind is fetched again, in ms: its server may be so by some seconds, or by some minutes. */
export const CATCHING_UP = [5_000, 60_000, 300_000]
/** So often what trading has ended with is fetched again in any case. */
const SETTLING = 2

/** States in which nothing is dealt any more. */
const restingStates = new Set<string | undefined>(['BREAK', 'ENDTR'])

/**
 * Live quotes for a component, or any other scope. There is at most one subscription. It restarts when the codes
 * change and when the view is shown again; what is not pushed but fetched also with a new market day and after a lost
 * connection. Nothing of the subscription before arrives any more.
 *
 *     const quotes = useLiveQuotes(() => keyOf(security.value), { active: () => view.isActive })
 *     quotes.get()?.last_px // in a template
 */
export function useLiveQuotes<T extends object = SnapshotRecord>(
  codes: () => string | readonly string[] | undefined,
  options: LiveQuotesOptions<T> = {},
) {
  const { active = () => true, funcid = SNAPSHOTS, onQuotes = () => {} } = options
  const records = new Map<string, T>()
  /** The codes whose record is no longer true. */
  const outdated = new Set<string>()
  /** All that is reactive: whoever renders a record renders again after a delivery. */
  const deliveries = shallowRef(0)
  const isRefused = ref(false)
  let keys: string[] = []
  let subscription: Subscription | undefined
  let loading = new AbortController()

  const listOfCodes = () => [codes() ?? []].flat().filter(Boolean)

  function setRecord(key: string, record: T) {
    records.set(key, record)
    outdated.delete(key)
  }

  function stop() {
    loading.abort()
    subscription?.close()
    subscription = undefined
  }

  /** How often the history has been fetched again since the last restart, and how often it is to be. */
  let catchUps = 0
  let due = 0

  const load: Load<T> | undefined =
    options.load &&
    (async (first, signal) => {
      const opening = options.ofToday ? asOpening(first) : first
      const isBehind = (await options.load!(opening, signal)) === 'behind'
      if (signal.aborted) return
      // Once it has caught up, it may still lack a part of the minute with which the quotes began.
      if (isBehind) due = catchUps + 2
      const wait = catchUps < due ? CATCHING_UP[catchUps++] : undefined
      if (wait !== undefined) setTimeout(() => signal.aborted || begin(), wait)
    })

  function restart() {
    catchUps = 0
    due = 0
    begin()
  }

  function begin() {
    stop()
    isRefused.value = false
    const data = listOfCodes()
    if (!data.length || !active()) return
    keys = data.map((code) => keyFor(funcid, code))
    dropFormer()
    loading = new AbortController()
    const show = options.ofToday ? withoutLeftOvers(onQuotes) : onQuotes
    const receive = load ? afterLoading(load, show, loading.signal, options.patience) : show
    let state: string | undefined
    const take: Receive<T> = (pushed, pushedKeys) => {
      const isNewDay =
        options.ofToday &&
        pushed.some((record, i) => beginsDay(record, records.get(pushedKeys[i]!)))
      pushedKeys.forEach((key, i) => setRecord(key, pushed[i]!))
      deliveries.value++
      isRefused.value = false
      if (isNewDay) return restart()
      receive(pushed, pushedKeys)
      if (!options.reloadsAtClose) return
      const states = pushed.map((record) => (record as SnapshotRecord).trade_status)
      const before = state ?? states[0]
      state = states.at(-1)
      if (!restingStates.has(state) || [before, ...states].every((each) => each === state)) return
      restart()
      due = SETTLING
    }
    const premium_query_type = options.premium_query_type?.()
    subscription = openSubscription({ data, funcid, premium_query_type }, take as Receive, {
      onReturn() {
        options.onReturn?.()
        renew()
      },
    })
    const { signal } = loading
    forgetUnlessConfirmed(signal)
    if (options.onSilent || options.asksForRights)
      setTimeout(() => inBackground(askWhySilent(signal)), SILENCE)
  }

  /** A new security starts from empty values, or from what the page knows of it already. */
  function dropFormer() {
    const wanted = new Set(keys)
    for (const key of records.keys()) if (!wanted.has(key)) records.delete(key)
    for (const key of wanted) {
      const last = lastRecord(funcid, key)
      if (last) setRecord(key, last as T)
    }
  }

  /**
   * Only snapshots are sure to be answered at once: elsewhere, silence may mean that nothing is new. The value of an
   * open-end fund holds for a day.
   */
  function forgetUnlessConfirmed(signal: AbortSignal) {
    if (funcid !== SNAPSHOTS) return
    /** A server that is behind confirms the very record. */
    const isUnconfirmed = ([key, record]: [string, T]) =>
      records.get(key) === record && !lastRecord(funcid, key)
    const former = [...records].filter(
      (entry) => !outdated.has(entry[0]) && !isFund(entry[0]) && isUnconfirmed(entry),
    )
    if (!former.length) return
    setTimeout(() => {
      const forgotten = former.filter(isUnconfirmed).map(([key]) => key)
      if (signal.aborted || !forgotten.length) return
      for (const key of forgotten) outdated.add(key)
      deliveries.value++
      options.onForgotten?.(forgotten)
    }, CONFIRMATION)
  }

  /**
   * No quote ever comes of what has expired, or the user may not see, and no push says why: silence has to be asked
   * about. Where one of several codes is heard, there is something to show.
   */
  async function askWhySilent(signal: AbortSignal) {
    const isOver = () =>
      signal.aborted || keys.some((key) => isFund(key) || lastRecord(funcid, key))
    if (isOver()) return
    const why = await liveRequests().whySilent(keys).catch(failureOf)
    if (!why || isOver()) return
    isRefused.value = why === 'refused'
    options.onSilent?.(why)
  }

  /** Pushes begin anew by themselves; what was fetched has to be fetched again. */
  function renew() {
    const isFetched = load || !isPushed(funcid) || keys.some(isFund)
    if (subscription && isFetched) restart()
  }

  const resets = zuf.channel.subscribe('quote/marketReset', (markets) => {
    if (!subscription || !keys.some(sharesDayWith(markets))) return
    // The tables take longer than the first quotes, and on a closed market there are no second ones.
    if (!keys.some((key) => lastRecord(funcid, key))) options.onReset?.(markets)
    renew()
  })
  onScopeDispose(() => {
    zuf.channel.unSubscribe('quote/marketReset', resets)
    stop()
  })

  const store = useCommonStore()
  watch(
    () => store.networkStatus,
    (status) => {
      if (status === 'ONLINE') renew()
    },
  )
  watch(() => [active(), listOfCodes(), options.premium_query_type?.()].join(), restart, {
    immediate: true,
  })

  /** The last record of a code, also one that is forgotten: it still tells how many shares a lot has. */
  function last(code = listOfCodes()[0]): T | undefined {
    void deliveries.value
    return code === undefined ? undefined : records.get(keyFor(funcid, code))
  }

  return {
    last,
    /** The last record of a code, or of the first one. */
    get(code = listOfCodes()[0]): T | undefined {
      const record = last(code)
      return record && outdated.has(keyFor(funcid, code!)) ? undefined : record
    },
    /** Subscribes and loads anew, as after a change of what is loaded. */
    restart,
    isRefused,
  }
}
