/*
 * Builds the minute chart of a day, or of five days joined into one table. For each key, trends
 * settles the day and pointsOf turns the market's path into points with running totals: the
 * finished minutes, the one under way, then any trading after the close. The format reads its
 * columns from a point and its day. Averages and breadth look values up again by the point's
 * minute, so that number has to stay within the day's path.
 */
import type { FieldValue } from '@/contract/security'
import type { Params } from '../http/call'
import { unitOf } from '../market/history/closes'
import { seenDay } from '../market/seenDay'
import { isContract, isIndex, type Security } from '../market/security'
import { lateMinutesPassed, lateOpening, lateVolumeAfter } from '../market/time/lateSession'
import { minuteAfter, spansOf, stampOf } from '../market/time/moments'
import { historyTable, type HistoryTable, type RowFormat } from './historyTable'
import { interestAt } from './interest'
import { countOf, hasLeadingLine, leadingLine, moneyOf, round } from './numbers'
import { dayIndexOf, type QuoteSource } from './source'

interface Point {
  /** YYYYMMDDHHMM */
  time: number
  price: number
  /** Totals of the day so far. */
  volume: number
  turnover: number
  /** The whole minutes that are over. */
  minute: number
  /** The minute that is going on. */
  isLast: boolean
  /** Behind the close: what was traded until then, whose mean price stands. */
  untilClose?: Pick<Point, 'volume' | 'turnover'>
}

interface Day {
  source: QuoteSource
  security: Security
  dayIndex: number
}

type ReadPoint = (point: Point, day: Day) => FieldValue

/**
 * Gives undefined for anything but an index with known members, which the trend columns turn into
 * 0. The live point takes the current breadth, an earlier one the breadth stored for its minute.
 */
function breadthAt({ minute, isLast }: Point, { source: { sectors }, security, dayIndex }: Day) {
  if (!isIndex(security) || !sectors.membersOf(security).length) return undefined
  return isLast ? sectors.breadthOf(security) : sectors.breadthsOf(security, dayIndex)[minute]
}

const average: ReadPoint = (point, day) => {
  // A point without untilClose stands in for itself, so its own totals are used. A late point
  // takes the totals at the close, which keeps its average still while its volume goes on rising.
  const { price, untilClose: { volume, turnover } = point } = point
  const { source, security, dayIndex } = day
  if (isIndex(security)) {
    const breadth = breadthAt(point, day)
    return breadth && hasLeadingLine(security, source.sectors.membersOf(security))
      ? leadingLine(security, source.market.path(security, dayIndex).previous, breadth)
      : 0
  }
  const { multiplier, decimals, volume: typical } = security.kind
  const { means } = source.market.path(security, dayIndex)
  if (means) return round(means[point.minute]!, decimals + 1)
  // A turnover of 1,000,000 over a volume of 100 with multiplier 10 averages 1,000. Before the
  // first trade there is nothing to divide by, so the price stands in.
  return volume && typical ? round(turnover / volume / multiplier, decimals + 1) : price
}

const talliesAt = ({ volume }: Point, { security, dayIndex }: Day) =>
  security.pricing?.().tallies?.(volume, dayIndex)

const format: RowFormat<Point, Day> = {
  time: ['min_time', ({ time }) => time],
  fields: {
    last_px: ({ price }) => price,
    avg_px: average,
    wavg_px: average,
    business_amount: (point, day) =>
      talliesAt(point, day)?.[0] ?? countOf(day.security, point.volume),
    business_balance: (point, day) => talliesAt(point, day)?.[1] ?? moneyOf(day.security, point),
    business_amount_am: () => 0,
    index_rise_trend: (point, day) => breadthAt(point, day)?.rising ?? 0,
    index_fall_trend: (point, day) => breadthAt(point, day)?.falling ?? 0,
    amount: ({ minute }, { source, security, dayIndex }) =>
      isContract(security) ? interestAt(source, security, dayIndex, minute) : 0,
  },
  usual: ['last_px', 'avg_px', 'business_amount', 'business_balance'],
}

/** Minute by minute: the opening, then the end of every minute; the last one is still going on. */
function pointsOf({ market }: QuoteSource, security: Security, dayIndex: number): Point[] {
  const day = seenDay(market, security, dayIndex)
  if (!day) return []
  const { path, rule, minutes, quote, next } = day
  const spans = spansOf(rule, dayIndex)
  const unit = unitOf(security)
  // The stamp uses the minute as given, while the stored minute is capped at the finished ones.
  // The live and late points thus look up the last finished minute instead of running past the end
  // of the day's lists.
  const pointAt = (minute: number, last: number, volume: number, turnover: number): Point => ({
    time: stampOf(minuteAfter(spans, minute)),
    price: last / unit,
    volume,
    turnover,
    minute: Math.min(minute, minutes),
    isLast: minute > minutes,
  })
  // One more than the finished minutes, because entry 0 is the opening.
  const points = Array.from({ length: minutes + 1 }, (_, minute) =>
    pointAt(minute, path.prices[minute]!, path.volumes[minute]!, path.turnovers[minute]!),
  )
  if (next) points.push(pointAt(minutes + 1, next.last, next.volume, next.turnover))
  // The -1 for a day without a quote skips the late session below.
  const passed = quote ? lateMinutesPassed(quote, market.clock.now()) : -1
  if (quote && passed >= 0) {
    // Rounding up adds a row for the late minute under way. With 2.4 minutes passed there are rows
    // 0 to 3, and the last one counts volume only up to 2.4.
    const newest = Math.ceil(passed)
    for (let minute = 0; minute <= newest; minute++) {
      const late = lateVolumeAfter(quote, Math.min(minute, passed))
      // Late trades change hands at the quote's last price, so turnover grows by their volume
      // times that price.
      const turnover = quote.turnover + (late * quote.last) / unit
      const point = pointAt(
        minutes + lateOpening + minute,
        quote.last,
        quote.volume + late,
        turnover,
      )
      points.push({ ...point, untilClose: quote })
    }
  }
  return points
}

export const trends = (source: QuoteSource, params: Params, isToday: boolean): HistoryTable =>
  historyTable(params, format, (key) => {
    const security = source.market.universe.find(key)
    if (!security) return undefined
    // For today the params are left out, so a date in the request has no effect.
    const dayIndex = dayIndexOf(source, security, isToday ? {} : params)
    return {
      rows: pointsOf(source, security, dayIndex),
      context: { source, security, dayIndex },
    }
  })

/** Five days in one table, oldest first. */
export function fiveDays(source: QuoteSource, params: Params): HistoryTable {
  // The offset comes after the spread params and so replaces one sent by the caller.
  const days = [4, 3, 2, 1, 0].map((date_offset) =>
    trends(source, { ...params, date_offset }, false),
  )
  const table = days[0]!
  // The rows of the later days are appended to the first table in place, key by key, so the order
  // of the offsets is the order of the rows. The fields entry is not a list of rows and is kept
  // once.
  for (const day of days.slice(1)) {
    for (const key of Object.keys(day)) {
      if (key !== 'fields') (table[key] as FieldValue[][]).push(...(day[key] as FieldValue[][]))
    }
  }
  return table
}
