import type { PriceDiffPoint, SpreadQuery } from '@/contract/spreads'
import {
  alignDays,
  alignSeries,
  Timeline,
  type PricePair,
  type TimedPrice,
} from '@/dictionaries/series/align'
import { joinPages } from '@/dictionaries/series/joinPages'
import { mergeSessions, splitDays } from '@/dictionaries/series/mergeSessions'
import { priceOfDay, PriceType } from '@/dictionaries/series/spread'
import { isTradingTime, minutesToTime, tradingDay } from '@/dictionaries/time/sessions'
import { listingIndex } from '../../market/history/tradedDays'
import type { Security } from '../../market/security'
import { seenDay } from '../../market/seenDay'
import { dateOfDay } from '../../market/time/calendar'
import { daysMeant } from '../../market/time/clock'
import { minuteAfter } from '../../market/time/moments'
import { calendarFor, tradeRules } from '../../market/time/rules'
import { aheadOfBeijing, beijingSpans } from '../../market/time/timeline'
import { settlementOf } from '../settlement'
import type { QuoteSource } from '../source'
import { dayCloses, pricesAsToday } from './dayCloses'

export type Legs = [long: Security, short: Security]

/** The prices of both legs on one line of times. */
export interface SpreadLine {
  /** All pairs until now, or those from the time of a known one on. */
  pairs(since?: PricePair): PricePair[]
  /** A time as terminals are told it. */
  stampOf(time: number): Pick<PriceDiffPoint, 'date' | 'data_timestamp'>
  /** The minute, in Beijing, whose exchange rate holds for a time. */
  rateMinuteOf(time: number): number
}

const DAY = 1440
/** The rate at Shanghai's close counts for a day that is over. */
const CLOSE = 900

const timelineOf = ({ qsp_time_type }: SpreadQuery) =>
  qsp_time_type === 2 ? Timeline.Union : Timeline.Intersection

const presentMinute = ({ market }: QuoteSource) => Math.floor(market.clock.now() / 60_000)

/** Where a leg has no price at the time of a known pair, it still stands at the one that it had there. */
function alignSince(since: PricePair, legs: TimedPrice[][], timeline: number) {
  const [long, short] = legs.map((rows, leg): TimedPrice[] => [
    [-Infinity, since[leg + 1]!],
    ...rows.filter(([time]) => time >= since[0]),
  ])
  return alignSeries(long!, short!, timeline).slice(1)
}

/** Times are days since 1970. */
export function dayLine(source: QuoteSource, legs: Legs, query: SpreadQuery): SpreadLine {
  const priceTypes = [query.qsp_long_price_type, query.qsp_short_price_type]
  const [first, last] = daysMeant(source.market.clock, query.start_date, query.end_date)

  function pricesOf(security: Security, type: number, from: number): TimedPrice[] {
    const calendar = calendarFor(security)
    const range = [from - 1, last].map((day) => calendar.indexAt(day))
    const { days, prices } = dayCloses(source, security, range[0]! + 1, range[1]!)
    return days.map((day, i) => {
      const settlement =
        type === PriceType.Settlement ? settlementOf(source, security, day) : undefined
      return [calendar.days[day]!, priceOfDay(type, prices[i]!, settlement)]
    })
  }

  return {
    pairs(since) {
      const from = since?.[0] ?? first
      const rows = legs.map((security, leg) => pricesOf(security, priceTypes[leg]!, from))
      return since
        ? alignSince(since, rows, timelineOf(query))
        : alignDays(rows[0]!, rows[1]!, timelineOf(query))
    },
    stampOf: (day) => ({ date: dateOfDay(day) }),
    rateMinuteOf: (day) => Math.min(presentMinute(source), day * DAY + CLOSE),
  }
}

/** The opening of a day, then the end of every minute; the last one is still going on. */
function minutePrices(source: QuoteSource, security: Security, day: number): TimedPrice[] {
  const seen = seenDay(source.market, security, day)
  if (!seen) return []
  const prices = [...seen.path.prices.subarray(0, seen.minutes + 1)]
  if (seen.next) prices.push(seen.next.last)
  const spans = beijingSpans(security, day)
  const show = pricesAsToday(source, security)(day)
  return prices.map((price, minute) => [minuteAfter(spans, minute), show(price)])
}

/** Times are Beijing's minutes since 1970; terminals are told them on the clock of the long leg. */
export function minuteLine(source: QuoteSource, legs: Legs, query: SpreadQuery): SpreadLine {
  const { market } = source
  const timeline = timelineOf(query)
  const dayCount = Math.min(10, Math.max(1, query.qsp_period_value))
  const asked = presentMinute(source)
  const { date } = market.moment(legs[0])
  const [ahead, shortAhead] = legs.map((leg) => aheadOfBeijing(leg.market, date)) as [
    number,
    number,
  ]
  const [long, short] = legs.map(({ kind }) => tradeRules[kind.rule].sections)
  const sections = mergeSessions(long!, short!, timeline, shortAhead - ahead)
  const axis = tradingDay(sections)

  const clockOf = ([minute]: PricePair) => minutesToTime((minute + ahead) % DAY)
  /** The opening of a later session shares its place with the close before it. */
  const isOnAxis = (time: number) =>
    isTradingTime(axis, time) && sections.findIndex(({ open_time }) => open_time === time) < 1

  const presentDays = () => legs.map((leg) => market.moment(leg).dayIndex)
  /** The day of each leg at the last look. */
  let seenDays = presentDays()

  function rowsFrom(firstDays: number[]) {
    seenDays = presentDays()
    return legs.map((security, leg) => {
      const first = Math.max(firstDays[leg]!, listingIndex(security))
      const days = Array.from(
        { length: Math.min(seenDays[leg]! - first, dayCount) + 1 },
        (_, back) => minutePrices(source, security, seenDays[leg]! - back),
      )
      return joinPages(days.reverse(), ([minute]) => minute)
    })
  }

  return {
    pairs(since) {
      // One day more: a leg that opens later stands at its close of the day before.
      const rows = rowsFrom(since ? seenDays : presentDays().map((day) => day - dayCount))
      const pairs = since
        ? alignSince(since, rows, timeline)
        : alignSeries(rows[0]!, rows[1]!, timeline)
      const shown = pairs.filter((pair) => isOnAxis(clockOf(pair)))
      return since ? shown : splitDays(shown, sections, clockOf).slice(-dayCount).flat()
    },
    stampOf: (minute) => ({
      date: dateOfDay(Math.floor((minute + ahead) / DAY)),
      data_timestamp: minutesToTime((minute + ahead) % DAY),
    }),
    rateMinuteOf: () => asked,
  }
}
