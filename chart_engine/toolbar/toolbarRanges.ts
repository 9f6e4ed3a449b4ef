import {
  CUSTOM,
  customRangeOption,
  dateRangeOf,
  datesOfValue,
  FormatRangeDateText,
  isPresetValue,
  presetOptionsOf,
  TodayRangeNumber,
  type DateRange,
  type RangeProfile,
  type ToolbarRangeOption,
} from '@/dictionaries/time/ranges'
import type { REDarorContainer } from '../container/redarorContainer'
import { REDAROR_EVENT_ID as EVENT } from '../types'

/** What is told of an entry that the user chose. */
export interface RangeChoice extends Partial<DateRange> {
  value: string
  label: string
  startDateText?: string
  endDateText?: string
  /** The user wants to enter dates. */
  isCustom: boolean
}

type Chart = Pick<
  REDarorContainer,
  'viewport' | 'SourceData' | 'IsDrawStart' | 'mapEvent' | 'toolbars'
>

/** The ranges that a chart's toolbar offers, and the one it names. Whoever listens gives them a meaning. */
export class ToolbarRanges {
  ToolbarRangeOptionProfile: RangeProfile = 'dayKline'
  readonly ToolbarRangeState = { Value: '', Label: '', Locked: false }
  private readonly customOptions = new Map<RangeProfile, readonly ToolbarRangeOption[]>()

  constructor(private readonly chart: Chart) {}

  // The list

  GetToolbarCustomRangeOptionsForProfile(profile = this.ToolbarRangeOptionProfile) {
    return this.customOptions.get(profile) ?? []
  }

  SetToolbarCustomRangeOptionsForProfile(
    profile: RangeProfile,
    options: readonly ToolbarRangeOption[],
  ): void {
    this.customOptions.set(profile, options)
    this.chart.toolbars.refresh()
  }

  GetProfileRangeOptions(): ToolbarRangeOption[] {
    const presets = presetOptionsOf(this.ToolbarRangeOptionProfile)
    return [...presets, ...this.GetToolbarCustomRangeOptionsForProfile()]
  }

  GetToolbarRangeOption(value: string): ToolbarRangeOption | undefined {
    return this.GetProfileRangeOptions().find(({ Value }) => Value === value)
  }

  /** The user's range that is selected; without any selection, the last one. */
  GetToolbarCustomRangeOption(): ToolbarRangeOption | undefined {
    const selected = this.ToolbarRangeState.Value
    const own = this.GetToolbarCustomRangeOptionsForProfile()
    return own.findLast(({ Value }) => !selected || Value === selected)
  }

  AddToolbarCustomRangeOption(
    start: number | string,
    end: number | string,
    { applySelection = true } = {},
  ): ToolbarRangeOption | null {
    const range = dateRangeOf(start, end)
    if (!range) return null
    const option = customRangeOption(range)
    if (!this.GetToolbarRangeOption(option.Value))
      this.setOwn([...this.GetToolbarCustomRangeOptionsForProfile(), option])
    if (applySelection) this.SetToolbarRangeSelection(option.Value)
    return option
  }

  RemoveToolbarCustomRangeOption(value: string): boolean {
    const own = this.GetToolbarCustomRangeOptionsForProfile()
    if (!own.some(({ Value }) => Value === value)) return false
    this.setOwn(own.filter(({ Value }) => Value !== value))
    if (value === this.ToolbarRangeState.Value) this.SetToolbarRangeSelection('')
    this.chart.mapEvent.fire(EVENT.ON_KLINE_TOOLBAR_CUSTOM_RANGE_REMOVE, { value })
    return true
  }

  private setOwn(options: readonly ToolbarRangeOption[]) {
    this.SetToolbarCustomRangeOptionsForProfile(this.ToolbarRangeOptionProfile, options)
  }

  // Selection and lock

  SetToolbarRangeSelection(Value: string, label?: string): void {
    const Label = label ?? this.GetToolbarRangeOption(Value)?.Label ?? ''
    Object.assign(this.ToolbarRangeState, { Value, Label })
    this.chart.toolbars.refresh()
  }

  SetToolbarRangeLocked(isLocked: boolean): void {
    this.ToolbarRangeState.Locked = isLocked
    this.chart.toolbars.refresh()
  }

  toggleLock(): void {
    this.SetToolbarRangeLocked(!this.ToolbarRangeState.Locked)
    const { Locked: locked, Value: value, Label: label } = this.ToolbarRangeState
    this.chart.mapEvent.fire(EVENT.ON_KLINE_TOOLBAR_LOCK_CHANGE, { locked, value, label })
  }

  /** Reports an entry. The listener loads it, and then selects it. */
  EmitToolbarRangeChange(value: string): void {
    const option = this.GetToolbarRangeOption(value)
    if (!option) return
    const isCustom = value === CUSTOM
    const dates = this.GetToolbarRangeDates(value)
    const choice: RangeChoice = {
      value,
      label: option.Label,
      isCustom,
      ...(!isCustom && {
        ...dates,
        startDateText: FormatRangeDateText(dates?.startDate),
        endDateText: FormatRangeDateText(dates?.endDate),
      }),
    }
    this.chart.mapEvent.fire(EVENT.ON_KLINE_TOOLBAR_RANGE_CHANGE, choice)
  }

  // Dates and bars

  private get points() {
    return this.chart.SourceData?.Data ?? []
  }

  /** A date without a bar moves inwards: a start to the next bar, an end to the one before. -1 for none. */
  ResolveToolbarDateIndex(date: number, isEnd: boolean): number {
    const { points } = this
    if (isEnd) return points.findLastIndex(({ Date }) => Date <= date)
    const first = points.findIndex(({ Date }) => Date >= date)
    return first < 0 ? points.length - 1 : first
  }

  /** The first and the last bar of a range; nothing when it holds none. */
  spanOf({ startDate, endDate }: DateRange): [first: number, last: number] | undefined {
    const first = this.ResolveToolbarDateIndex(startDate, false)
    const last = this.ResolveToolbarDateIndex(endDate, true)
    return first >= 0 && last >= first ? [first, last] : undefined
  }

  /** A preset begins with its first bar. */
  GetToolbarRangeDates(value: string): DateRange | undefined {
    const range = datesOfValue(value, TodayRangeNumber())
    if (!range || !isPresetValue(value)) return range
    const span = this.spanOf(range)
    return span && { ...range, startDate: this.points[span[0]]!.Date }
  }

  /** The dates of the first and the last bar on screen. */
  visibleRange(): DateRange | undefined {
    const { points } = this
    const { offset, count } = this.chart.viewport
    const last = Math.min(points.length, offset + count) - 1
    return this.chart.IsDrawStart
      ? dateRangeOf(points[offset]?.Date, points[last]?.Date)
      : undefined
  }
}
