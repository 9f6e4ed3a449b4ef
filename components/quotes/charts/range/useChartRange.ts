import { computed, ref, shallowRef, type Ref } from 'vue'
import type { RangeChoice } from '@/chart_engine/toolbar/toolbarRanges'
import type { SnapshotRecord } from '@/contract/security'
import {
  AddMonthsClamped,
  rangeLabel,
  TodayRangeNumber,
  type DateRange,
} from '@/dictionaries/time/ranges'
import { useChartFeed, type FeedSetup, type FeedState } from '../frame/useChartFeed'
import type { EngineChart } from '../frame/useEngineChart'
import type { ChartKind } from '../hub/types'
import { useHubToolbar } from './hubToolbar'
import { rangeToolbarChartKinds } from './kinds'
import type { RangeLoad } from './rangeFetch'
import type { RangeLimits } from './rangeForm'
import {
  allowedEndOf,
  fetchRangeOf,
  followsToday,
  noRange,
  profileOf,
  type Loaded,
  type RangeEvent,
} from './rangeState'
import { useRangeView } from './useRangeView'

interface RangeSetup<History> extends Omit<FeedSetup<History>, 'request'> {
  kind: ChartKind
  period?: () => number
  /** What the dialog lets the user enter. */
  limits?: RangeLimits
  /** Asks for the history of a range; without one, for the newest. */
  request: (load: RangeLoad | undefined, first?: SnapshotRecord) => Promise<History> | undefined
  /** What the chart holds, after `show`. */
  rows: () => readonly unknown[]
}

/**
 * `useChartFeed` for a chart whose dates the user may choose and lock. A new choice is one more input of the feed; what
 * was loaded for a range fills the chart after `SetData`, and quotes from behind its end never reach `merge`.
 */
export function useChartRange<History>(chart: EngineChart, setup: RangeSetup<History>) {
  const { kind } = setup
  const hub = useHubToolbar()
  const profile = () => profileOf(kind, setup.period?.() ?? 0)
  const hasToolbar = rangeToolbarChartKinds.includes(kind)
  const state = () => (hasToolbar ? hub.stateOf(profile()) : noRange)
  const send = (event: RangeEvent) => hub.send(profile(), event)

  let tradingDate: number | undefined
  const today = () => tradingDate ?? TodayRangeNumber()
  const wanted = () => fetchRangeOf(state(), today())
  const loaded = shallowRef<Loaded>()
  const isEmpty = ref(false)
  /** The chart lacks quotes, which came while its lock kept them out. */
  let hasRefused = false

  const view = useRangeView(chart, {
    state,
    range: () => (loaded.value && !followsToday(state()) ? loaded.value.range : wanted()),
  })

  // The feed

  const input = () => `${profile()} ${state().loads}`
  const inputs = () => [...(setup.inputs?.() ?? []), input()]
  const subject = () => [setup.codes(), inputs()].join()

  function load(): RangeLoad | undefined {
    const [range, asked] = [wanted(), subject()]
    const isOutdated = () => subject() !== asked
    return range && { ...range, isCurrent: range.endDate >= today(), isOutdated }
  }

  function request(first?: SnapshotRecord) {
    // Only a quote tells with which day a preset ends.
    if (!first && followsToday(state())) return undefined
    tradingDate = first?.market_date || tradingDate
    const range = load()
    return setup.request(range, first)?.then((history) => ({ history, range }))
  }

  function admitted(quotes: SnapshotRecord[]): SnapshotRecord[] {
    const end = loaded.value ? allowedEndOf(state(), loaded.value) : Infinity
    return quotes.filter(({ market_date }) => (market_date || today()) <= end)
  }

  const feed = useChartFeed<{ history: History; range?: DateRange }>({
    ...setup,
    inputs,
    request,
    show({ history, range }, first, signal) {
      tradingDate = first.market_date || undefined
      // The same dates come again at a break and at the close, while the user may look at a part of them.
      if (!loaded.value) view.expect(range !== undefined)
      loaded.value = { range, today: today() }
      hasRefused = false
      const reach = setup.show(history, first, signal)
      isEmpty.value = setup.rows().length === 0
      if (state().isLocked && !state().lockedDates) lock()
      return reach
    },
    merge(quotes) {
      tradingDate = quotes.at(-1)?.market_date || tradingDate
      const own = admitted(quotes)
      hasRefused ||= own.length < quotes.length
      if (own.length) setup.merge(own)
      view.followNewest()
      isEmpty.value &&= setup.rows().length === 0
    },
    clear() {
      loaded.value = undefined
      setup.clear()
      view.expect(false)
      view.writeLabel()
    },
  })

  // The toolbar

  const lock = () => send({ type: 'lock', shown: view.dates(), today: today() })

  function unlock() {
    const free = fetchRangeOf({ ...state(), lockedDates: undefined }, today())
    const { range } = loaded.value ?? {}
    // Without a choice any data will do that are still current.
    const isFit = free
      ? rangeLabel(free) === rangeLabel(range)
      : !hasRefused && (range?.endDate ?? Infinity) >= today()
    send({ type: 'unlock', isOutdated: !loaded.value || !isFit })
  }

  function askForDates() {
    const lastMonth = { startDate: AddMonthsClamped(today(), -1), endDate: today() }
    hub.question.value = {
      proposed: view.dates() ?? lastMonth,
      limits: setup.limits,
      answer: (range) => send({ type: 'enter', range }),
    }
  }

  chart.listen({
    ON_KLINE_TOOLBAR_RANGE_CHANGE: ({ value, isCustom }: RangeChoice) =>
      isCustom ? askForDates() : send({ type: 'choose', value, today: today() }),
    ON_KLINE_TOOLBAR_LOCK_CHANGE: ({ locked }: { locked: boolean }) => (locked ? lock() : unlock()),
    ON_KLINE_TOOLBAR_CUSTOM_RANGE_REMOVE: ({ value }: { value: string }) =>
      send({ type: 'remove', value }),
  })

  chart.keep(
    () => [profile(), state()] as const,
    ({ REDarorContainer: container }, [name, { customRanges, isLocked }]) => {
      if (!container) return
      const { ranges } = container
      container.IsShowRangeToolbar = hasToolbar
      ranges.ToolbarRangeOptionProfile = name
      ranges.SetToolbarCustomRangeOptionsForProfile(name, customRanges)
      ranges.SetToolbarRangeLocked(isLocked)
      view.writeLabel()
    },
  )

  const note: Readonly<Ref<FeedState | 'empty'>> = computed(() => {
    if (feed.state.value !== 'shown' || !isEmpty.value) return feed.state.value
    return loaded.value?.range ? 'empty' : 'unknown'
  })
  return {
    /** The state that `ChartNote` tells. */
    state: note,
    restart: feed.restart,
    /** For the feeds of overlays: their further input, their dates and the quotes that they may take. */
    range: { input, load, admitted },
  }
}

export type ChartRange = ReturnType<typeof useChartRange>['range']
