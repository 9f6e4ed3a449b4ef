import { beijingNow, formatDateYmd } from '@/dictionaries/time/dates'

/** "YYYY-MM-DD" */
export function dayFromToday(days: number) {
  const day = beijingNow()
  day.setDate(day.getDate() + days)
  return formatDateYmd(day)
}

/** As many days ahead as the present month has. */
export function dayInAMonth() {
  const today = beijingNow()
  return dayFromToday(new Date(today.getFullYear(), today.getMonth() + 1, 0).getDate())
}
