import { hash, fraction } from '../random'
import type { Security, Trade } from '../security'
import { dayOfDate } from '../time/calendar'
import { calendarFor } from '../time/rules'

export type DayKind = 'trades' | 'silent' | 'suspended' | 'ended'

/** Days in which a new share finds its price, without a limit. */
export const FREE_DAYS = 5

export const listingIndex = (security: Security) =>
  Math.max(1, calendarFor(security).indexAt(security.listed - 1) + 1)

/** The day of its first price: what was founded on a Saturday is listed on Monday. */
export const listingDay = (security: Security) =>
  calendarFor(security).days[listingIndex(security)]!

/** The last day of a contract. */
export const lastIndex = (security: Security) =>
  security.expiry ? calendarFor(security).indexAt(dayOfDate(security.expiry)) : Infinity

/** Whether a price finds itself without a limit. */
export function isFree(security: Security, dayIndex: number): boolean {
  if (security.bond) return dayIndex === listingIndex(security)
  if (security.region < 0) return false
  const age = dayIndex - listingIndex(security)
  return age >= 0 && age < FREE_DAYS
}

/** How a security traded on a day: what many deal in today may have been quiet before, and the other way round. */
export const tradeOn = (security: Security, dayIndex: number): Trade =>
  security.tradeOn?.(calendarFor(security).days[dayIndex]!) ?? security

/** What is dealt in under a security's code on a day: of a main contract, the month that it was. */
export const dealtOn = (security: Security, dayIndex: number) =>
  security.pricing?.().month?.(calendarFor(security).days[dayIndex]!) ?? security

/** What a variety's index has held on a day. */
export const monthsOn = (security: Security, dayIndex: number) =>
  security.pricing?.().months?.(calendarFor(security).days[dayIndex]!)

/** A security as it was on a day. */
export function asOn(security: Security, dayIndex: number): Security {
  const { kind, seed } = tradeOn(security, dayIndex)
  if (kind === security.kind && seed === security.seed) return security
  const then = { ...security }
  then.kind = kind
  then.seed = seed
  return then
}

export function dayKind(security: Security, dayIndex: number): DayKind {
  const { seed: own, bond } = security
  if (dayIndex > lastIndex(security)) return 'ended'
  if (bond && calendarFor(security).days[dayIndex]! >= bond().matures) return 'ended'
  const isShare = security.region >= 0
  if (isShare && hash(own, Math.floor(dayIndex / 5), 71) % 150 === 0) {
    return dayIndex === listingIndex(security) ? 'trades' : 'suspended'
  }
  const { kind, seed } = tradeOn(security, dayIndex)
  if (dayIndex === kind.silentDay) return 'silent'
  return kind.silence && fraction(seed, dayIndex, 72) < kind.silence ? 'silent' : 'trades'
}

/** The newest day until one that brought a trade. What is never dealt has only its quotes, on each day. */
export function lastTradedIndex(security: Security, dayIndex: number): number {
  let day = Math.max(1, dayIndex)
  const isDealt = security.kind.silence < 1
  while (isDealt && day > 1 && dayKind(security, day) !== 'trades') day--
  return day
}
