/*
 * Answers requests about one trading day, or five in a row, with rows per security: by minute in
 * `trends`, by trade in `ticks`. Both settle which day is meant, turn the asked field names into
 * readers from a lookup table, and run these on the data of each row. The time comes first in a
 * row, the other columns in the order asked. A name without a reader gives NO_VALUE, and a key
 * that finds no security is left out.
 */
import { NO_VALUE, type FieldValue } from '@/contract/security'
import { list, number, text, type Params } from '../http/call'
import { beatsPerMinute } from '../market/day/beats'
import { unitOf } from '../market/history/closes'
import { isSettling } from '../market/quote'
import { isContract, isIndex, type Security } from '../market/security'
import { dateOfDay, dayOfDate } from '../market/time/calendar'
import {
  lateMinutes,
  lateMinutesPassed,
  lateOpening,
  lateVolumeAfter,
} from '../market/time/lateSession'
import { minuteAfter, spansOf, stampOf } from '../market/time/moments'
import { calendarFor, hoursOn } from '../market/time/rules'
import { dealsOf, ticksOf, type Tick } from '../market/trading/ticks'
import type { HistoryTable } from './history'
import { interestAt } from './interest'
import { hasLeadingLine, leadingLine, moneyOf, round } from './numbers'
import { seriesAsked, type QuoteSource } from './source'

/** The trading day that a request names, by its date or by how many days it lies back. */
export function dayIndexOf(source: QuoteSource, security: Security, params: Params): number {
  // A date after today counts as today, and a date of 0 as none given. The sign of the offset does
  // not matter: with today at 103 and a date at 100, offsets of 2 and -2 both give 98.
  const today = source.market.moment(security).dayIndex
  const date = number(params, 'date')
  const from = date ? Math.min(today, calendarFor(security).indexAt(dayOfDate(date))) : today
  return from - Math.abs(number(params, 'date_offset'))
}

interface MinutePoint {
  price: number
  volume: number
  turnover: number
  security: Security
  dayIndex: number
  /** The whole minutes that are over. */
  minute: number
  /** The minute that is going on. */
  isLast: boolean
  source: QuoteSource
}

/**
 * The minute going on is read live, those that are over come from the day's list by their number.
 * Callers turn undefined into 0.
 */
function breadthAt({ source: { sectors }, security, dayIndex, minute, isLast }: MinutePoint) {
  if (!isIndex(security) || !sectors.membersOf(security).length) return undefined
  return isLast ? sectors.breadthOf(security) : sectors.breadthsOf(security, dayIndex)[minute]
}

function average(point: MinutePoint) {
  const { price, volume, turnover, security, dayIndex, source } = point
  if (isIndex(security)) {
    const breadth = breadthAt(point)
    return breadth && hasLeadingLine(security, source.sectors.membersOf(security))
      ? leadingLine(security, source.market.path(security, dayIndex).previous, breadth)
      : 0
  }
  // Without volume the division has no meaning, so the price stands in. Otherwise the average gets
  // one decimal more than prices: a turnover of 105,250 over 10,000 with multiplier 1 and 2
  // decimals gives 10.525.
  const { multiplier, decimals, volume: typical } = security.kind
  return volume && typical ? round(turnover / volume / multiplier, decimals + 1) : price
}

const talliesAt = ({ security, volume, dayIndex }: MinutePoint) =>
  security.pricing?.().tallies?.(volume, dayIndex)

const pointFields: Record<string, (point: MinutePoint) => FieldValue> = {
  last_px: ({ price }) => price,
  avg_px: average,
  wavg_px: average,
  business_amount: (point) => talliesAt(point)?.[0] ?? point.volume,
  business_balance: (point) => talliesAt(point)?.[1] ?? moneyOf(point.security, point),
  business_amount_am: () => 0,
  index_rise_trend: (point) => breadthAt(point)?.rising ?? 0,
  index_fall_trend: (point) => breadthAt(point)?.falling ?? 0,
  amount: ({ security, dayIndex, minute, source }) =>
    isContract(security) ? interestAt(source, security, dayIndex, minute) : 0,
}

/** Minute by minute: the opening, then the end of every minute; the last one is still going on. */
function trendOf(source: QuoteSource, security: Security, dayIndex: number, fields: string[]) {
  const path = source.market.path(security, dayIndex)
  const rule = hoursOn(security, dayIndex)
  const spans = spansOf(rule, dayIndex)
  const isPresent = dayIndex === source.market.moment(security).dayIndex
  // A past day has no quote: it counts as complete and gets neither a running minute nor late
  // rows.
  const quote = isPresent ? source.market.quote(security) : undefined
  if (quote && (!quote.hasPrice || isSettling(quote))) return []

  const unit = unitOf(security)
  const readers = fields.map((name) => pointFields[name])
  const rows: FieldValue[][] = []
  const whole = quote?.minute ?? rule.minutes
  const add = (minute: number, price: number, volume: number, turnover: number) => {
    // With 30 minutes over, the running row is number 31: its time uses 31, but lookups by minute
    // are held at 30 and `isLast` is set. Late rows are held back the same way.
    const over = Math.min(minute, whole)
    const point = {
      price: price / unit,
      volume,
      turnover,
      security,
      dayIndex,
      minute: over,
      isLast: minute > whole,
      source,
    }
    rows.push([
      stampOf(minuteAfter(spans, minute)),
      ...readers.map((read) => (read ? read(point) : NO_VALUE)),
    ])
  }
  // Both ends count, as entry 0 is the opening: 30 whole minutes make 31 rows. The path must reach
  // at least `whole`.
  for (let i = 0; i <= whole; i++) add(i, path.prices[i]!, path.volumes[i]!, path.turnovers[i]!)
  if (quote?.moment.status === 'TRADE' && whole < rule.minutes) {
    add(whole + 1, quote.last, quote.volume, quote.turnover)
  }
  const passed = quote ? lateMinutesPassed(quote, source.market.clock.now()) : -1
  if (quote && passed >= 0) {
    // If 2.4 late minutes have passed, rows 0 to 3 appear, and row 3 holds the volume at 2.4
    // instead of one still to come. `lateMinutes` caps the count.
    const newest = Math.min(lateMinutes, Math.floor(passed) + 1)
    for (let minute = 0; minute <= newest; minute++) {
      const late = lateVolumeAfter(quote, Math.min(minute, passed))
      const turnover = quote.turnover + (late * quote.last) / unit
      add(whole + lateOpening + minute, quote.last, quote.volume + late, turnover)
    }
  }
  return rows
}

const defaultTrend = 'last_px,avg_px,business_amount,business_balance'

export function trends(source: QuoteSource, params: Params, isToday: boolean): HistoryTable {
  const asked = list({ fields: text(params, 'fields') || defaultTrend }, 'fields')
  const fields = asked.filter((name) => name !== 'min_time')
  const table: HistoryTable = { fields: ['min_time', ...fields] }
  for (const key of list(params, 'prod_code')) {
    const security = source.market.universe.find(key)
    if (!security) continue
    const dayIndex = isToday
      ? source.market.moment(security).dayIndex
      : dayIndexOf(source, security, params)
    table[key] = trendOf(source, security, dayIndex, fields)
  }
  return table
}

/** Five days in one table, oldest first. */
export function fiveDays(source: QuoteSource, params: Params): HistoryTable {
  // `date_offset` follows the spread and so replaces one from the request; the days count back
  // from the request's date, or from today.
  const days = [4, 3, 2, 1, 0].map((date_offset) =>
    trends(source, { ...params, date_offset }, false),
  )
  // The oldest table is extended in place. It must hold the same keys as the later ones, which
  // works because keys are looked up without regard to the day.
  const table = days[0]!
  for (const day of days.slice(1)) {
    for (const key of Object.keys(day)) {
      if (key !== 'fields') (table[key] as FieldValue[][]).push(...(day[key] as FieldValue[][]))
    }
  }
  return table
}

/** YYYYMMDDHHMMSS */
function secondOf(time: number): number {
  // No time zone is applied. 34,200 seconds into a day give 9 * 10,000 + 30 * 100 + 0 = 93,000,
  // which is 09:30:00 behind the eight digits of the date.
  const day = Math.floor(time / 86_400_000)
  const seconds = Math.floor(time / 1000) % 86_400
  const clock =
    Math.floor(seconds / 3600) * 10_000 + (Math.floor(seconds / 60) % 60) * 100 + (seconds % 60)
  return dateOfDay(day) * 1_000_000 + clock
}

interface TickContext {
  source: QuoteSource
  security: Security
  dayIndex: number
  unit: number
}

const tickPrice = ({ price }: Tick, { unit }: TickContext) => price / unit

const tickFields: Record<string, (tick: Tick, context: TickContext) => FieldValue> = {
  hq_px: tickPrice,
  last_px: tickPrice,
  business_amount: ({ volume }) => volume,
  business_balance: (tick, { security }) => moneyOf(security, tick),
  business_count: (tick, { security }) => dealsOf(tick, security),
  business_direction: ({ side }) => side,
  // With n beats to a minute, changes up to n fall into minute 0 and n + 1 into minute 1. The
  // lower bound keeps a change of 0 from giving minute -1.
  amount: ({ change }, { source, security, dayIndex }) =>
    isContract(security)
      ? interestAt(source, security, dayIndex, Math.floor(Math.max(0, change - 1) / beatsPerMinute))
      : 0,
}

const defaultTick =
  'hq_px,business_amount,business_balance,business_count,business_direction,amount'

/** The most ticks of one answer. */
const longestTickList = 10_000

type ChooseTicks = (ticks: Tick[], params: Params) => Tick[]

/** A page counted from the newest tick, or from the oldest one when searching forward. */
export const pageOfTicks: ChooseTicks = (ticks, params) => {
  const start = number(params, 'start_pos')
  const wanted = number(params, 'data_count', longestTickList)
  const count = wanted < 0 ? longestTickList : Math.min(wanted, longestTickList)
  if (number(params, 'search_direction') === 2) return ticks.slice(start, start + count)
  // Of 100 ticks, a start of 10 and a count of 20 give those from 70 up to 90, still oldest first.
  // Without the check for an end below 0, `slice` would count from the back.
  const end = ticks.length - start
  return end <= 0 ? [] : ticks.slice(Math.max(0, end - count), end)
}

export const ticksBetween: ChooseTicks = (ticks, params) => {
  // A time of twelve digits stands for its whole minute.
  const secondAsked = (name: string, second: string) =>
    Number(text(params, name).replace(/^\d{12}$/, `$&${second}`))
  // 202612250930 becomes 20261225093000 as a start and 20261225093059 as an end, so both minutes
  // are covered in full.
  const from = secondAsked('start_date_time', '00')
  // An end that comes to 0 or NaN leaves the range open.
  const to = secondAsked('end_date_time', '59') || Number.MAX_SAFE_INTEGER
  const first = ticks.findIndex(({ time }) => secondOf(time) >= from)
  const last = ticks.findLastIndex(({ time }) => secondOf(time) <= to)
  return first < 0 ? [] : ticks.slice(first, last + 1)
}

/** Trades of the opening auction: what would be matched while orders come in. */
export const auctionTicks: ChooseTicks = (ticks) => {
  // Forty rows are made from the first tick, 15 seconds apart, and the last one keeps that tick's
  // time and volume. An opening volume of 4,000 grows as 100, 200 and so on, starting 9 minutes 45
  // seconds before.
  const [opening] = ticks
  if (!opening) return []
  return Array.from({ length: 40 }, (_, i) => ({
    ...opening,
    time: opening.time - (39 - i) * 15_000,
    volume: Math.round((opening.volume * (i + 1)) / 40),
  }))
}

export function ticks(source: QuoteSource, params: Params, choose: ChooseTicks): HistoryTable {
  const asked = list({ fields: text(params, 'fields') || defaultTick }, 'fields')
  const fields = asked.filter((name) => name !== 'business_time')
  const table: HistoryTable = { fields: ['business_time', ...fields] }
  // A start time sets the day by its first eight digits, and the request's own date and offset are
  // then ignored.
  const day = text(params, 'start_date_time').slice(0, 8)
  const readers = fields.map((name) => tickFields[name])
  for (const key of list(params, 'prod_code')) {
    const security = seriesAsked(source, key, params)
    if (!security) continue
    const dayIndex = dayIndexOf(source, security, day ? { date: day } : params)
    const context = { source, security, dayIndex, unit: unitOf(security) }
    table[key] = choose(ticksOf(source.market, security, dayIndex), params).map((tick) => [
      secondOf(tick.time),
      ...readers.map((read) => (read ? read(tick, context) : NO_VALUE)),
    ])
  }
  return table
}
