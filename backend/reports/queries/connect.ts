import { dateIn } from '../../http/call'
import { calendarOf, dateOfDay, dayOfDate } from '../../market/time/calendar'
import { dayMeant } from '../../market/time/clock'
import { dashed } from '../indicators'
import type { Queries } from './query'

const [OPEN, CLOSED] = [1, 2]
const MOST_DAYS = 366

export const connectQueries: Queries = {
  /** Each day of a range, and whether China and Hong Kong trade with one another on it: both ways, or not at all. */
  'Fund.Topic.Other.HSGTTradingDayInfo'({ market: { clock } }, query) {
    const { days, indexAt } = calendarOf('connect')
    const dayOf = (name: string) => dayOfDate(dateIn(query, name))
    const [first, last] = [dayOf('BeginDate'), dayOf('EndDate')]
    return Array.from({ length: Math.min(MOST_DAYS, last - first + 1) }, (_, passed) => {
      const date = dateOfDay(first + passed)
      const day = dayMeant(clock, date)
      return [dashed(date), days[indexAt(day)] === day ? OPEN : CLOSED]
    })
  },
}
