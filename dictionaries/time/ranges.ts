import { addMonthsKeepDay, beijingNow, getNumberDateByTime } from './dates'

/** Dates are YYYYMMDD. Both ends belong to the range. */
export interface DateRange {
  startDate: number
  endDate: number
}

/** Charts of one profile offer the same ranges, and share the user's own. */
export type RangeProfile = 'dayKline' | 'minuteKline' | 'historyTick'

/** An entry of a chart's list of ranges. Only the user's own have dates. */
export interface ToolbarRangeOption {
  Value: string
  Label: string
  StartDate?: number
  EndDate?: number
}

// Dates

/** The date with which a number or a text begins, whatever stands between its digits. */
export function NormalizeRangeDate(value: unknown): number | undefined {
  const digits = String(value ?? '').replace(/\D/g, '')
  return digits.length < 8 ? undefined : Number(digits.slice(0, 8))
}

/** 20240305 → "2024-03-05" */
export const FormatRangeDateText = (date?: number, between = '-'): string =>
  String(date ?? '').replace(/^(\d{4})(\d\d)(\d\d)$/, `$1${between}$2${between}$3`)

const calendarDate = (date: number, daysLater = 0) =>
  new Date(Math.trunc(date / 10_000), (Math.trunc(date / 100) % 100) - 1, (date % 100) + daysLater)

export const TodayRangeNumber = () => getNumberDateByTime(beijingNow())

export const AddDays = (date: number, days: number) => getNumberDateByTime(calendarDate(date, days))

/** A Monday follows a Friday. */
export const weekdayBefore = (date: number) =>
  AddDays(date, -([2, 3][calendarDate(date).getDay()] ?? 1))

/** A shorter month ends the count at its last day. */
export const AddMonthsClamped = (date: number, months: number) =>
  getNumberDateByTime(addMonthsKeepDay(calendarDate(date), months))

export const AddYearsClamped = (date: number, years: number) => AddMonthsClamped(date, 12 * years)

// Ranges

/** Nothing when a date is none, or the start lies behind the end. */
export function dateRangeOf(start: unknown, end: unknown): DateRange | undefined {
  const [startDate, endDate] = [NormalizeRangeDate(start), NormalizeRangeDate(end)]
  return startDate && endDate && startDate <= endDate ? { startDate, endDate } : undefined
}

/** "20240102-20240329"; empty without a range. */
export const rangeLabel = (range?: DateRange) =>
  range ? `${range.startDate}-${range.endDate}` : ''

/** Every day of a range. */
export function enumerateToolbarCompactDates({ startDate, endDate }: DateRange): number[] {
  const dates: number[] = []
  for (let date = startDate; date <= endDate; date = AddDays(date, 1)) dates.push(date)
  return dates
}

// Presets

const daysBack = (days: number) => (end: number) => AddDays(end, -days)
const monthsBack = (months: number) => (end: number) => AddMonthsClamped(end, -months)
const yearsBack = (years: number) => monthsBack(12 * years)

const presetStarts = new Map([
  ['10d', daysBack(10)],
  ['20d', daysBack(20)],
  ['ytd', (end: number) => end - (end % 10_000) + 101],
  ['1m', monthsBack(1)],
  ['3m', monthsBack(3)],
  ['6m', monthsBack(6)],
  ['1y', yearsBack(1)],
  ['3y', yearsBack(3)],
  ['5y', yearsBack(5)],
  ['10y', yearsBack(10)],
  ['20y', yearsBack(20)],
  ['listing', yearsBack(20)],
])

export const isPresetValue = (value: string) => presetStarts.has(value)

/** The value of the entry that asks the user for dates. */
export const CUSTOM = 'custom'

const optionsOf = (labels: Record<string, string>): readonly ToolbarRangeOption[] =>
  Object.entries({ ...labels, [CUSTOM]: '自定义' }).map(([Value, Label]) => ({ Value, Label }))

const DayKLineRangeOptions = optionsOf({
  ytd: '年初至今',
  '1m': '近1月',
  '3m': '近3月',
  '6m': '近6月',
  '1y': '近1年',
  '3y': '近3年',
  '5y': '近5年',
  '10y': '近10年',
  '20y': '近20年',
  listing: '上市至今',
})
const IntradayRangeOptions = optionsOf({ '10d': '近10天', '20d': '近20天', '1m': '近一个月' })

export const presetOptionsOf = (profile: RangeProfile) =>
  profile === 'dayKline' ? DayKLineRangeOptions : IntradayRangeOptions

// The user's own ranges

export const customRangeOption = (range: DateRange): ToolbarRangeOption => ({
  Value: `custom-range-${rangeLabel(range)}`,
  Label: rangeLabel(range),
  StartDate: range.startDate,
  EndDate: range.endDate,
})

export function ParseCustomRangeValue(value: string): DateRange | undefined {
  const [, start, end] = /^custom-range-(\d{8})-(\d{8})$/.exec(value) ?? []
  return dateRangeOf(start, end)
}

/** The dates of an entry: a preset ends today, a range of the user's has its own. */
export function datesOfValue(value: string, today: number): DateRange | undefined {
  const startDate = presetStarts.get(value)?.(today)
  return startDate ? { startDate, endDate: today } : ParseCustomRangeValue(value)
}
