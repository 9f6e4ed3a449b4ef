import { timeAfter, tradingDay, type TradeSection } from '@/dictionaries/time/sessions'
import { FormatTimeString } from '../format/times'

/** The time of every point of a trading day, from "09:30" to "15:00". */
export function minuteTimes(sections: readonly TradeSection[]): string[] {
  const day = tradingDay(sections)
  return Array.from({ length: day.minutes + 1 }, (_, minutes) =>
    FormatTimeString(timeAfter(day, minutes) % 2400, 'HH:MM'),
  )
}
