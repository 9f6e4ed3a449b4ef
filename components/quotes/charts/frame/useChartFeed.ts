import { ref, watch, type Ref } from 'vue'
import { log } from '@/app_shell/utils/commonUtils'
import type { SnapshotRecord } from '@/contract/security'
import { useLiveQuotes } from '@/market_data/live/useLiveQuotes'
import { keepTrying } from '@/components/common/load/keepTrying'
import type { ChartProps } from '../hub/types'

export type FeedState = 'loading' | 'failed' | 'shown'

export interface FeedSetup<History> {
  props: Readonly<ChartProps>
  /** The quotes that the chart grows with; several for prices that come under different codes. */
  codes: () => string | readonly string[] | undefined
  /** What else the history depends on, such as the period. */
  inputs?: () => readonly unknown[]
  /** While another kind of chart is shown, this one stays current for its security. */
  keepsWhenHidden?: boolean
  /**
   * Asks for the history: at once, while the first quote is still on its way, and again with the quote. A request that
   * cannot do without one answers nothing before.
   */
  request: (first?: SnapshotRecord) => Promise<History> | undefined
  /** Shows the history. The first quote tells units and decimals. */
  show: (history: History, first: SnapshotRecord) => void
  /** Takes all quotes since the last frame, behind the history. */
  merge: (quotes: SnapshotRecord[]) => void
  /** Another security: nothing of the old one may be seen under the new name. */
  clear: () => void
}

/**
 * The data of a chart: its history, and behind it the live quotes. A load that fails is tried again, later and later;
 * only the newest load counts.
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
  }
  watch(codes, () => {
    expectHistory()
    setup.clear()
  })

  let early: Promise<History> | undefined
  /** The failure of an early request is found when it is waited for. */
  function ask() {
    early = isWanted() && codes() ? request() : undefined
    early?.catch(() => undefined)
  }
  watch(() => [isWanted(), codes()].join(), ask, { immediate: true })

  const quotes = useLiveQuotes(setup.codes, {
    active: isWanted,
    async load(first, signal) {
      const history = await keepTrying(
        () => {
          const asked = early ?? request(first)
          early = undefined
          return asked!
        },
        signal,
        (error) => {
          log(`The chart of ${codes()} is loaded again: ${String(error)}`, 'warn')
          if (!isOutdated) return
          state.value = 'failed'
          setup.clear()
        },
      )
      if (history === undefined) return
      setup.show(history, first)
      isOutdated = false
      state.value = 'shown'
    },
    onQuotes: setup.merge,
  })

  watch(
    () => inputs().join(),
    () => {
      expectHistory()
      ask()
      quotes.restart()
    },
  )

  return { state: state as Readonly<Ref<FeedState>>, restart: quotes.restart }
}
