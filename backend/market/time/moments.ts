import { minutesToTime, timeToMinutes } from '@/dictionaries/time/sessions'
import { calendarOf, dateOfDay } from './calendar'
import { ruleOn, lengthOf, type TradeRule } from './rules'

export type TradeStatus = 'START' | 'PRETR' | 'OCALL' | 'TRADE' | 'BREAK' | 'ENDTR'

/** Where a rule's trading day stands. */
export interface Moment {
  rule: TradeRule
  /** The trading day's index in its region's calendar. */
  dayIndex: number
  /** YYYYMMDD; an evening counts to the next trading day. */
  date: number
  status: TradeStatus
  /** Trading milliseconds passed; breaks take no time. */
  elapsed: number
  /** How much of the opening auction has passed, from 0 to 1. */
  auctionShare: number
  /** Market time of the newest data, in ms since 1970, as if the market's clock were UTC. */
  time: number
}

const MINUTE = 60_000

/** Yesterday's quotes stay until so many minutes before the first opening. */
const resetBefore = 45

export interface Span {
  /** Minutes since 1970 on the market's clock. */
  open: number
  close: number
  /** Trading minutes of the day before the span. */
  before: number
}

/** Places a trading day's sections on the market's clock. */
export function spansOf(rule: TradeRule, dayIndex: number): Span[] {
  const { days } = calendarOf(rule.region)
  const day = days[dayIndex]!
  const evening = days[dayIndex - 1] ?? day - 1
  let before = 0
  const { sections, nightSections } = ruleOn(rule, dayIndex)
  return sections.map((section, index) => {
    const start = (index < nightSections ? evening : day) * 1440
    const open = start + timeToMinutes(section.open_time)
    const length = lengthOf(section)
    const span = { open, close: open + length, before }
    before += length
    return span
  })
}

const MONTHLY_DAY = 20

/** The last day until this one on which a rule had its hours: a monthly one on the 20th, or on the next working day. */
export function lastDayOf({ isMonthly, region }: TradeRule, dayIndex: number): number {
  if (!isMonthly) return dayIndex
  const { days, indexAt } = calendarOf(region)
  const day = days[dayIndex]! - MONTHLY_DAY + 1
  return indexAt(day - (dateOfDay(day) % 100) + MONTHLY_DAY - 1) + 1
}

export function momentOf(rule: TradeRule, time: number): Moment {
  const calendar = calendarOf(rule.region)
  const now = time / MINUTE
  // The evening of one day may already be the next trading day.
  let dayIndex = lastDayOf(rule, calendar.indexAt(Math.floor(now / 1440)) + 1)
  let spans = spansOf(rule, dayIndex)
  const gap = rule.minutes >= 1380 || rule.isFixing ? 0 : resetBefore
  while (spans[0]!.open - gap > now) {
    dayIndex = lastDayOf(rule, dayIndex - 1)
    spans = spansOf(rule, dayIndex)
  }

  const today = ruleOn(rule, dayIndex)
  const first = spans[0]!
  const date = dateOfDay(calendar.days[dayIndex]!)
  let status: TradeStatus = 'ENDTR'
  let elapsed = today.minutes
  let auctionShare = 1
  let newest = now
  if (now < first.open) {
    const left = first.open - now
    const isAuction = left <= rule.auction
    // American shares are dealt before the opening, too.
    const isNear = rule.region === 'america' || left <= rule.auction + 15
    status = isAuction ? 'OCALL' : isNear ? 'PRETR' : 'START'
    auctionShare = Math.min(1, Math.max(0, rule.auction - left) / Math.max(1, rule.auctionOrders))
    elapsed = 0
  } else {
    // In a break and after the close, nothing is newer than the last section.
    newest = spans.findLast((span) => span.close <= now)?.close ?? now
    const next = spans.find((span) => now < span.close)
    if (next) {
      status = now < next.open ? 'BREAK' : 'TRADE'
      elapsed = next.before + Math.max(0, now - next.open)
    }
  }
  return {
    rule: today,
    dayIndex,
    date,
    status,
    elapsed: Math.round(elapsed * MINUTE),
    auctionShare,
    time: status === 'BREAK' || status === 'ENDTR' ? newest * MINUTE : time,
  }
}

/** The market time, in minutes since 1970, at which so many trading minutes of a day have passed. */
export function minuteAfter(spans: Span[], minutes: number): number {
  let span = spans[0]!
  for (const next of spans) {
    if (next.before >= minutes) break
    span = next
  }
  return span.open + minutes - span.before
}

/** YYYYMMDDHHMM */
export function stampOf(minute: number): number {
  const day = Math.floor(minute / 1440)
  return dateOfDay(day) * 10_000 + minutesToTime(minute - day * 1440)
}

/** HHMMSSmmm of a market time in ms. */
export function timestampOf(time: number): number {
  const ms = time % 86_400_000
  const minute = Math.floor(ms / MINUTE)
  return minutesToTime(minute) * 100_000 + (ms - minute * MINUTE)
}
