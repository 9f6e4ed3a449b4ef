import { addMonthsKeepDay, beijingNow, getNumberDateByTime } from '@/dictionaries/time/dates'

/** All dates are YYYYMMDD. */
export interface TimeRangeData {
  timeRangeValue: number
  timeRangeName: string
  startDate: number
  endDate: number
  hasToday: boolean
  /** Known only for a range that the user has set. */
  customStartDate?: number
  customEndDate?: number
}

export const CUSTOM_RANGE = 5

export const monthsBack = (months: number) => (today: Date) => addMonthsKeepDay(today, -months)
const newYear = (years: number) => (today: Date) => new Date(today.getFullYear() - years, 0, 1)

/** Screens store the value. */
export const timeRanges = [
  { value: 0, name: '近3月', start: monthsBack(3) },
  { value: 1, name: '近6月', start: monthsBack(6) },
  { value: 2, name: '近1年', start: monthsBack(12) },
  { value: 3, name: '近3年', start: monthsBack(36) },
  { value: 4, name: '年初至今', start: newYear(0) },
  { value: CUSTOM_RANGE, name: '自定义', start: newYear(1) },
]

/** The range of a choice as of today. Only the user's own takes the given dates. */
export function timeRangeOf(
  choice: number,
  given: { startDate?: number; endDate?: number } = {},
): TimeRangeData {
  const now = beijingNow()
  const today = getNumberDateByTime(now)
  const { value, name, start } = timeRanges[choice] ?? timeRanges[0]!
  const isCustom = value === CUSTOM_RANGE
  const startDate = (isCustom && given.startDate) || getNumberDateByTime(start(now))
  const endDate = (isCustom && given.endDate) || today
  return {
    timeRangeValue: value,
    timeRangeName: name,
    startDate,
    endDate,
    hasToday: endDate === today,
    ...(isCustom && { customStartDate: startDate, customEndDate: endDate }),
  }
}
