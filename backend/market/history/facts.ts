import type { IndexTrades } from '../day/indexTrades'
import { dayVolume, seedOfVariety } from '../day/volumes'
import { wobble } from '../models/walk'
import { deviation } from '../random'
import { isFuture, isIndex, isSettledOnMean, type Security } from '../security'
import { calendarFor, dateOfIndex, hoursOn } from '../time/rules'
import { type Closes } from './closes'
import { dealtOn, lastIndex, listingIndex, monthsOn, tradeOn } from './tradedDays'

/** What a security's past says about its present day; the same all day long. */
export interface Facts {
  dayIndex: number
  /** Days in a row that the price had risen before today; negative for a fall. */
  streak: number
  /** What a minute of the last five days has traded on the mean, short days among them; 0 on a first day. */
  minuteVolume: number
  /** What the change of the year is measured from. */
  lastYear: number
  previousInterest: number
}

const yearLength = 244

/** Some varieties are held far more than others. */
const holdingOf = (code: string) => Math.exp(0.55 * deviation(seedOfVariety(code), 85))

export function createFacts(
  closes: Closes,
  indexTradeOf: IndexTrades,
  meanOfDay: (security: Security, dayIndex: number) => number,
) {
  const held: Facts[] = []

  /** Goods and their options settle on the mean price of the day, other contracts on the last hour alone. */
  function settlementOf(security: Security, dayIndex: number): number {
    if (isSettledOnMean(security)) return meanOfDay(security, dayIndex)
    const settlement = security.pricing?.().settlement
    if (settlement) return closes.closeBy(settlement, security, dayIndex)
    const close = closes.closeOf(security, dayIndex)
    return Math.round(close + (closes.previousClose(security, dayIndex) - close) * 0.03)
  }

  /**
   * What a day's changes are measured from. A main contract that has changed is measured as its new month is, and
   * an index as if it had held its new months before.
   */
  function settlementBefore(security: Security, dayIndex: number): number {
    const before = dayIndex - 1
    const settled = settlementOf(dealtOn(security, dayIndex), before)
    const asOn = security.pricing?.().asOn
    if (!asOn) return settled
    const asToday = asOn(calendarFor(security).days[dayIndex]!)
    const close = closes.closeOf(security, before)
    return Math.round((settled * closes.closeBy(asToday, security, before)) / close)
  }

  /** Positions are built up and closed over weeks; once a contract has ended, they stay as they were. */
  function interestOf(security: Security, dayIndex: number): number {
    const months = isFuture(security) && monthsOn(security, dayIndex)
    if (months) return months.reduce((sum, month) => sum + interestOf(month, dayIndex), 0)
    const day = Math.min(dayIndex, lastIndex(security))
    const { kind, seed } = tradeOn(security, day)
    const drift = 0.8 * wobble(seed, day, 23) + 0.25 * wobble(seed, day, 3)
    return Math.round(kind.volume * holdingOf(security.code) * (1.16 + 0.06 * Math.tanh(drift)))
  }

  function volumeOf(security: Security, dayIndex: number): number {
    if (isIndex(security) && !security.pricing) return indexTradeOf(security, dayIndex).volume
    const change = closes.closeOf(security, dayIndex) / closes.previousClose(security, dayIndex) - 1
    return dayVolume(security, dayIndex, change)
  }

  function build(security: Security, dayIndex: number): Facts {
    const first = Math.max(listingIndex(security), dayIndex - yearLength)
    let streak = 0
    for (let day = dayIndex - 1; day > first; day--) {
      const sign = Math.sign(closes.closeOf(security, day) - closes.previousClose(security, day))
      if (!sign || (streak && sign !== Math.sign(streak))) break
      streak += sign
    }

    const since = Math.max(first, dayIndex - 5)
    let volume = 0
    let minutes = 0
    for (let day = since; day < dayIndex; day++) {
      volume += volumeOf(security, day)
      minutes += hoursOn(security, day).minutes
    }

    const { indexAt } = calendarFor(security)
    const year = Math.floor(dateOfIndex(security, dayIndex) / 10_000)
    const newYear = indexAt(Date.UTC(year, 0, 1) / 86_400_000 - 1)
    return {
      dayIndex,
      streak,
      minuteVolume: volume / Math.max(1, minutes),
      lastYear: closes.closeSince(security, newYear, dayIndex),
      previousInterest: interestOf(dealtOn(security, dayIndex), dayIndex - 1),
    }
  }

  return {
    settlementOf,
    settlementBefore,
    interestOf,
    factsOf(security: Security, dayIndex: number): Facts {
      const known = held[security.index]
      if (known?.dayIndex === dayIndex) return known
      return (held[security.index] = build(security, dayIndex))
    },
  }
}
