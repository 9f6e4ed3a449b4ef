import { barMinutes } from '@/dictionaries/time/periods'
import {
  customRangeOption,
  datesOfValue,
  isPresetValue,
  ParseCustomRangeValue,
  rangeLabel,
  type DateRange,
  type RangeProfile,
  type ToolbarRangeOption,
} from '@/dictionaries/time/ranges'
import type { ChartKind } from '../hub/types'
import { historyTickKinds } from './kinds'

/** What the user has chosen in the charts of one profile. */
export interface RangeState {
  /** A preset or one of `customRanges`; empty when the chart just shows its newest data. */
  value: string
  isLocked: boolean
  /** The dates of a lock. One that was closed over an empty chart gets them with the first data. */
  lockedDates?: DateRange
  customRanges: readonly ToolbarRangeOption[]
  /** Counts the times that the data had to be loaded anew. Closing the lock is none: it moves nothing. */
  loads: number
}

export const noRange: RangeState = { value: '', isLocked: false, customRanges: [], loads: 0 }

export type RangeEvent =
  | { type: 'choose'; value: string; today: number }
  | { type: 'enter'; range: DateRange }
  | { type: 'remove'; value: string }
  /** `shown` are the dates that the toolbar names. */
  | { type: 'lock'; shown: DateRange | undefined; today: number }
  /** The data may be those of the lock's dates, which nobody wants any more. */
  | { type: 'unlock'; isOutdated: boolean }
  | { type: 'newSecurity' }

/** A lock moves to whatever is chosen. */
const select = (state: RangeState, value: string, dates: DateRange): RangeState => ({
  ...state,
  value,
  lockedDates: state.isLocked ? dates : undefined,
  loads: state.loads + 1,
})

export function nextRangeState(state: RangeState, event: RangeEvent): RangeState {
  switch (event.type) {
    case 'choose': {
      const dates = datesOfValue(event.value, event.today)
      return dates ? select(state, event.value, dates) : state
    }
    case 'enter': {
      const option = customRangeOption(event.range)
      const isKnown = state.customRanges.some(({ Value }) => Value === option.Value)
      const customRanges = isKnown ? state.customRanges : [...state.customRanges, option]
      return select({ ...state, customRanges }, option.Value, event.range)
    }
    case 'remove': {
      const customRanges = state.customRanges.filter(({ Value }) => Value !== event.value)
      if (event.value !== state.value) return { ...state, customRanges }
      return { ...state, customRanges, value: '', loads: state.loads + (state.isLocked ? 0 : 1) }
    }
    case 'lock': {
      const chosen = datesOfValue(state.value, event.today)
      const lockedDates = ParseCustomRangeValue(state.value) ?? event.shown ?? chosen
      // The user may have zoomed into a preset: then it is not that which is held.
      const value = rangeLabel(lockedDates) === rangeLabel(chosen) ? state.value : ''
      return { ...state, value, isLocked: true, lockedDates }
    }
    case 'unlock': {
      const loads = state.loads + (event.isOutdated ? 1 : 0)
      return { ...state, isLocked: false, lockedDates: undefined, loads }
    }
    case 'newSecurity':
      return state.isLocked ? state : { ...state, value: '' }
  }
}

/** The dates to load; nothing for the newest data. */
export const fetchRangeOf = (state: RangeState, today: number): DateRange | undefined =>
  state.lockedDates ?? datesOfValue(state.value, today)

/** An unlocked preset moves on with the date. */
export const followsToday = ({ isLocked, value }: RangeState) => !isLocked && isPresetValue(value)

/** What a chart was last given. */
export interface Loaded {
  range?: DateRange
  /** The trading date at that time. */
  today: number
}

/**
 * The last trading date whose quotes reach the chart. Newest data that were locked afterwards stay whole until their
 * day is over, wherever the view stood.
 */
export function allowedEndOf(state: RangeState, loaded: Loaded): number {
  if (followsToday(state)) return Infinity
  const end = fetchRangeOf(state, loaded.today)?.endDate ?? Infinity
  return Math.max(end, loaded.range?.endDate ?? loaded.today)
}

export function profileOf(kind: ChartKind, period: number): RangeProfile {
  if (historyTickKinds.includes(kind)) return 'historyTick'
  return barMinutes[period] ? 'minuteKline' : 'dayKline'
}
