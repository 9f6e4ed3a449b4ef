/** Days and times, under one roof. @public */

import dayjs from 'dayjs'
import { beijingNow } from '@/dictionaries/time/dates'

export * from '@/dictionaries/time/dates'
export * from '@/dictionaries/time/periods'
export {
  minutesToTime as transformMinToTime,
  timeToMinutes as transformTimeToMin,
} from '@/dictionaries/time/sessions'

const DATE = 'YYYY-MM-DD'

const clocks = new Map<string, Intl.DateTimeFormat>()

/** Made once a zone: that takes far longer than to read the time, which clocks do every second. */
function clockOf(timeZone: string) {
  const two = '2-digit'
  const clock =
    clocks.get(timeZone) ??
    new Intl.DateTimeFormat('en-US', {
      timeZone,
      month: two,
      day: two,
      hour: two,
      minute: two,
      second: two,
      hourCycle: 'h23',
    })
  clocks.set(timeZone, clock)
  return clock
}

/** The time in a zone such as "Europe/London", as "MM/DD HH:mm:ss". */
export const getZoneTime = (zone: string) => clockOf(zone).format(Date.now()).replace(',', '')

/** Today, or so many days from now. */
export const getCurrentDate = (days = 0) => dayjs(beijingNow()).add(days, 'day').format(DATE)

/** Now, as "09-05". */
export const getCurrentTime = () => dayjs(beijingNow()).format('HH-mm')

/** The date so many days later, or earlier below 0; with 0 days the date as it was given. */
export const getDatePreOrAfter = <T extends string | number | Date>(date: T, days: number) =>
  days === 0 ? date : dayjs(date).add(days, 'day').format(DATE)

/** Whole calendar years with type 1, else years that end with the current month; as YYYYMMDD. */
export function getSeasonalCycleTimeRange(
  startYear: number,
  endYear: number,
  type: number,
): [start: string, end: string] {
  const month = beijingNow().getMonth()
  if (type === 1) return [`${startYear}0101`, `${endYear}1231`]
  const end = dayjs(new Date(endYear, month, 1)).endOf('month')
  const start = dayjs(new Date(startYear - 1, month + 1, 1))
  return [start.format('YYYYMMDD'), end.format('YYYYMMDD')]
}
