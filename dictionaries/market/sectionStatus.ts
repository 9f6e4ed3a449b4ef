import {
  isNightTrading,
  isTradingTime,
  minutesPassed,
  minutesToTime,
  timeToMinutes,
  tradingDay,
  type TradeSection,
} from '../time/sessions'
import { type Clock, isWeekend } from './clock'

export enum MarketStatus {
  Closed,
  BeforeOpen,
  Trading,
  AfterClose,
}

/** Late data still arrive for so many minutes after the close. */
const SETTLING = 40

const earlier = (time: number, minutes: number) =>
  minutesToTime((timeToMinutes(time) - minutes + 1440) % 1440)

/** The status of a market by its trade sections; breaks count as trading. */
export function sectionStatus(sections: readonly TradeSection[], clock: Clock): MarketStatus {
  const { weekday, time } = clock
  const day = tradingDay(sections)
  // After midnight, Saturday still trades; on Monday nothing was opened the evening before.
  if (isNightTrading(day, time) && weekday !== 0) {
    return weekday === 1 ? MarketStatus.BeforeOpen : MarketStatus.Trading
  }
  if (isWeekend(clock)) return MarketStatus.Closed
  if (isTradingTime(day, time)) return MarketStatus.Trading
  if (minutesPassed(day, time) === 0) return MarketStatus.BeforeOpen
  return minutesPassed(day, earlier(time, SETTLING)) === day.minutes
    ? MarketStatus.AfterClose
    : MarketStatus.Trading
}
