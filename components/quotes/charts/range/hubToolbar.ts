import { inject, provide, shallowReactive, shallowRef, type InjectionKey } from 'vue'
import type { DateRange, RangeProfile } from '@/dictionaries/time/ranges'
import { nextRangeState, noRange, type RangeEvent, type RangeState } from './rangeState'
import type { RangeLimits } from './rangeForm'

/** A chart's wish for dates from the user. */
export interface RangeQuestion {
  proposed: DateRange
  limits?: RangeLimits
  answer: (range: DateRange) => void
}

function createHubToolbar(host: () => HTMLElement | null) {
  const states = shallowReactive<Record<RangeProfile, RangeState>>({
    dayKline: noRange,
    minuteKline: noRange,
    historyTick: noRange,
  })
  const question = shallowRef<RangeQuestion>()
  function send(profile: RangeProfile, event: RangeEvent) {
    states[profile] = nextRangeState(states[profile], event)
  }
  return {
    /** Where the toolbar of the shown chart stands; nothing for its own canvas. */
    host,
    stateOf: (profile: RangeProfile) => states[profile],
    send,
    question,
    /** Only locked ranges go along to another security. */
    changeSymbol() {
      question.value = undefined
      for (const profile of Object.keys(states) as RangeProfile[])
        send(profile, { type: 'newSecurity' })
    },
  }
}

const key: InjectionKey<ReturnType<typeof createHubToolbar>> = Symbol('hubToolbar')

/** What the toolbars of a hub's charts share: their ranges, the dialog for dates and their place. */
export function provideHubToolbar(host: () => HTMLElement | null) {
  const toolbar = createHubToolbar(host)
  provide(key, toolbar)
  return toolbar
}

/** A chart outside of a hub has all that for itself. */
export const useHubToolbar = () => inject(key, () => createHubToolbar(() => null), true)
