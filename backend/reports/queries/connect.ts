import { text } from '../../http/call'
import { calendarOf, dateOfDay, dayOfDate } from '../../market/time/calendar'
import { dayMeant } from '../../market/time/clock'
import { dashed } from '../indicators'
import type { Queries } from './query'

const [OPEN, CLOSED] = [1, 2]
const MOST_DAYS = 366

export const connectQueries: Queries = {
  /** Each day of a range, and whether a direction trades on it. Odd types go north. */
  'Fund.Topic.Other.HSGTTradingDayInfo'({ market: { clock } }, query) {
    const { days, indexAt } = calendarOf(Number(query.TradingType) % 2 ? 'china' : 'hongKong')
    const dayOf = (name: string) => dayOfDate(Number(text(query, name).replaceAll('-', '')))
    const [first, last] = [dayOf('BeginDate'), dayOf('EndDate')]
    return Array.from({ length: Math.min(MOST_DAYS, last - first + 1) }, (_, passed) => {
      const date = dateOfDay(first + passed)
      const day = dayMeant(clock, date)
      return [dashed(date), days[indexAt(day)] === day ? OPEN : CLOSED]
    })
  },
}
