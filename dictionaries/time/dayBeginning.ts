import { AddDays, weekdayBefore } from './ranges'
import { isNightMinute, isPastMidnight, minutesToTime, type TradingDay } from './sessions'

const DAY = 1440

/**
 * YYYYMMDDHHMM from which on everything belongs to a trading day, whichever date its night is written under. `time`
 * (HHMM) is the present one: past midnight, a day that goes on may bear either date.
 */
export function beginningOfDay(day: TradingDay, tradingDate: number, time: number): number {
  const [first] = day.spans
  if (!first) return tradingDate * 10_000
  const isUncertain = isPastMidnight(day, time)
  const date = isNightMinute(day, 0)
    ? weekdayBefore(tradingDate)
    : AddDays(tradingDate, isUncertain ? -1 : 0)
  const minute = (first.from + DAY) % DAY
  return AddDays(date, Math.floor(first.from / DAY)) * 10_000 + minutesToTime(minute)
}
