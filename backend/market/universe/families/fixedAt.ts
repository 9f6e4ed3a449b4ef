/*
 * Turns a running series into one that moves once a trading day, at the close of the rule's first
 * section.
 */
import { timeToMinutes } from '@/dictionaries/time/sessions'
import { DAY, type Series } from '../../models/walk'
import { calendarOf } from '../../time/calendar'
import { tradeRules, type RuleName } from '../../time/rules'

/** What a rate was when it was last fixed. */
export function fixedAt(rule: RuleName, series: Series): Series {
  const { region, sections } = tradeRules[rule]
  const { days, indexAt } = calendarOf(region)
  const time = timeToMinutes(sections[0]!.close_time)
  // Taking the closing time off first sends a minute before today's close back to the previous
  // day.
  return (minute) => series(days[indexAt(Math.floor((minute - time) / DAY))]! * DAY + time)
}
