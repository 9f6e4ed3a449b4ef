import { onScopeDispose, ref, watch, type Ref } from 'vue'
import { logFailure } from '@/app_shell/utils/logFailure'
import { pause } from '@/app_shell/utils/timing'
import type { SnapshotRecord } from '@/contract/security'
import type { Silence } from '@/market_data/live/requests'
import { useLiveQuotes } from '@/market_data/live/useLiveQuotes'
import { keepTrying } from '@/components/common/load/keepTrying'
import { isRefusal } from '@/market_data/requests/refused'
import type { ChartProps } from '../hub/types'

export type FeedState = 'loading' | 'failed' | Silence | 'shown'

/** A history that was asked for longer before the first quote would leave a hole in front of it, in ms. */
const EARLY_LIFETIME = 3_000

/** How long a walk through a list with a held key must rest before a history is asked for, in ms. */
const RESTING_TIME = 100

export interface FeedSetup<History> {
  props: Readonly<ChartProps>
  /** The quotes that the chart grows with; several for prices that come under different codes. */
  codes: () => string | readonly string[] | undefined
  /** What else the history depends on, such as the period. */
  inputs?: () => readonly unknown[]
  /** While another kind of chart is shown, this one stays current for its security. */
  keepsWhenHidden?: boolean
  /** The history is loaded once more at a break and at the close of a day. Only with one code. */
  reloadsAtClose?: boolean
  /** The chart shows the present day: what is left over from an earlier one never reaches `merge`. */
  ofToday?: boolean
  /** The history comes from elsewhere, also of a security that is never quoted: the wait for a first quote, in ms. */
  patience?: number
  /**
   * Asks for the history: at once, while the first quote is still on its way, and again with the quote. A request that
   * cannot do without one answers nothing before.
   */
  request: (first?: SnapshotRecord) => Promise<History> | undefined
  /**
   * Shows the history. The first quote tells units and decimals; the signal aborts when the history is outdated. What
   * does not reach to that quote yet is "behind", and is asked for again.
   */
  show: (history: History, first: SnapshotRecord, signal: AbortSignal) => 'behind' | void
  /** Takes all quotes since the last frame, behind the history. */
  merge: (quotes: SnapshotRecord[]) => void
  /** Another security, or other inputs: nothing of the old one may be seen under the new name. */
  clear: () => void
}

/**
 * The data of a chart: its history, and behind it the live quotes. A load that fails is tried again, later and later,
 * one that is refused only with the next subscription; only the newest load counts.
 */
export function useChartFeed<History>(setup: FeedSetup<History>) {
  const { props, inputs = () => [], request } = setup
  const state = ref<FeedState>('loading')
  const codes = () => [setup.codes() ?? []].flat().join()
  const lastShown = ref('')
  const isWanted = () =>
    props.isActive &&
    (props.isShown || (setup.keepsWhenHidden === true && lastShown.value === codes()))
  watch(
    () => (props.isShown ? codes() : lastShown.value),
    (shown) => (lastShown.value = shown),
    { immediate: true },
  )

  /** What is shown is not what was asked for. */
  let isOutdated = true
  function expectHistory() {
    isOutdated = true
    state.value = 'loading'
    setup.clear()
  }
  // Ahead of the next request, which may ask for as much as is shown.
  watch(() => [codes(), ...inputs()].join(), expectHistory)

  /** Ends the wait for data: not even what was shown before may stay. */
  function giveUp(why: Silence) {
    expectHistory()
    state.value = why
  }

  /** An older picture of what was asked for stays. */
  function fail() {
    if (!isOutdated) return
    state.value = 'failed'
    setup.clear()
  }

  let early: { answer: Promise<History> | undefined; askedAt: number } | undefined
  /**
   * The failure of an early request is found when it is waited for. A refusal is told at once: of what the user may not
   * see, no quote may ever come.
   */
  function ask() {
    const asked = isWanted() && codes() ? { answer: request(), askedAt: Date.now() } : undefined
    early = asked
    const isGivenUp = state.value === 'refused' || state.value === 'unknown'
    if (asked?.answer && isGivenUp) state.value = 'loading'
    asked?.answer?.catch((error) => early === asked && isRefusal(error) && giveUp('refused'))
  }

  let lastStep = { codes: codes(), time: -Infinity }
  /** Ends when a user who walks through a list has stood for a moment; a single step needs no rest. */
  let rest: Promise<unknown> | undefined
  onScopeDispose(() => (rest = undefined))

  function noteStep() {
    const step = { codes: codes(), time: Date.now() }
    if (!step.codes || step.codes === lastStep.codes) return
    rest = step.time - lastStep.time < RESTING_TIME ? pause(RESTING_TIME) : undefined
    lastStep = step
  }

  async function askAtRest() {
    noteStep()
    early = undefined
    const own = rest
    if (own) {
      await own
      if (own !== rest) return
      rest = undefined
    }
    ask()
  }
  watch(() => [isWanted(), codes(), ...inputs()].join(), askAtRest, { immediate: true })

  function takeEarly() {
    const asked = early
    early = undefined
    return asked && Date.now() - asked.askedAt <= EARLY_LIFETIME ? asked.answer : undefined
  }

  const quotes = useLiveQuotes(setup.codes, {
    active: isWanted,
    async load(first, signal) {
      if (rest) await rest
      const history = await keepTrying(
        () => takeEarly() ?? request(first)!,
        signal,
        (error) => {
          if (isRefusal(error)) return giveUp('refused')
          logFailure(`The chart of ${codes()} is loaded again`, error, 'warn')
          fail()
        },
      )
      if (history === undefined) return
      const reach = setup.show(history, first, signal)
      isOutdated = false
      state.value = 'shown'
      return reach
    },
    reloadsAtClose: setup.reloadsAtClose,
    ofToday: setup.ofToday,
    patience: setup.patience,
    onQuotes: setup.merge,
    // What does not wait for quotes needs no right to them.
    onSilent:
      setup.patience === undefined ? (why) => (why === 'failed' ? fail() : giveUp(why)) : undefined,
  })

  watch(() => inputs().join(), quotes.restart)

  return { state: state as Readonly<Ref<FeedState>>, restart: quotes.restart }
}
