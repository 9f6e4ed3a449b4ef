/*
 * Asks for one page of a series and turns the answer into bars: net values for funds, candles for
 * the rest. askPage chooses between the two by the security. The first page needs no range; a
 * later one gets the oldest held bar as before, and the anchor or the end date is derived from it.
 * Bars by minutes are dated anew on arrival and keep the served date beside the new one, because
 * the next request needs it.
 */
import { dateNights, type DatedEnd } from '@/components/quotes/charts/frame/nightDates'
import { stampOf } from '@/components/quotes/charts/kline/bars'
import { fundPeriods, subscriptionWays } from '@/components/quotes/charts/kline/netValues'
import { sectionsOf } from '@/components/quotes/detail/security'
import type { StockCodeKey } from '@/contract/security'
import { keyOf } from '@/dictionaries/identity/securities'
import { IsFund } from '@/dictionaries/market/recordTests'
import { barsOf, rowsOf } from '@/dictionaries/series/rowsOf'
import { formatNumberTime, todayYmd } from '@/dictionaries/time/dates'
import { barMinutes } from '@/dictionaries/time/periods'
import type { TradeSection } from '@/dictionaries/time/sessions'
import { getFundKLineData, getKLineData } from '@/market_data/history/fetches'
import { answeredRecords } from '@/market_data/requests/answeredRecords'
import { type Bar, dateOf, readBar, readNetValues } from './bars'

/** Which bars are meant. */
export interface Subject {
  security: StockCodeKey
  period: number
  /** The adjustment: 0 none, 1 forward, 2 backward. */
  mode: number
}

export interface BarPage {
  bars: Bar[]
  hasOlder: boolean
}

interface PageRange {
  /** The oldest bar that is held; without one, the newest page. */
  before?: Bar
  /**
   * Only candles heed it, with 1,000 as the default; net values are limited by a span of years.
   */
  count?: number
}

export const DAYS = 6
const PAGE = 1_000

/** Minutes with times that ascend, however their server dates a night. */
function inAscent(bars: readonly Bar[], sections: readonly TradeSection[]): Bar[] {
  // The time is stamped down to the minute, so its last four digits are the clock: 202401020930 %
  // 10,000 is 930.
  const ends: DatedEnd[] = bars.map((bar) => ({ date: dateOf(bar), time: bar.time % 10_000 }))
  // Works on ends in place: the new dates and servedDate are read from them below.
  dateNights(ends, sections)
  return bars.map((bar, i) => {
    const { servedDate, ...end } = ends[i]!
    return { ...bar, time: stampOf(end), servedDate }
  })
}

async function askCandles(
  { security, period, mode }: Subject,
  group: number | undefined,
  { before, count = PAGE }: PageRange,
): Promise<BarPage> {
  const symbol = keyOf(security)
  // The anchor goes back with the date the server gave, as inAscent may have put another one into
  // time.
  const date = before && (before.servedDate ?? dateOf(before))
  const anchor = before && { date, minTime: String(before.time).slice(8) }
  // Periods that are not of minutes get an empty list of sections, and then their times stay as
  // they were read.
  const [{ data }, sections] = await Promise.all([
    getKLineData({ symbol, period, mode, count, business_type: group, ...anchor }),
    barMinutes[period] ? sectionsOf(security) : [],
  ])
  const bars = barsOf(data.candle, symbol).map(readBar)
  // A page that is not full is the last one: 999 rows for a count of 1,000 end the history.
  return {
    bars: sections.length ? inAscent(bars, sections) : bars,
    hasOlder: rowsOf(data.candle, symbol).length >= count,
  }
}

/**
 * Reckons in UTC, as a date without a time is parsed, so the local time zone cannot move the day.
 * Days roll over months: 2024-03-01 with -1 day gives 2024-02-29.
 */
function shifted(date: string, years: number, days: number) {
  const day = new Date(date)
  day.setUTCFullYear(day.getUTCFullYear() + years, day.getUTCMonth(), day.getUTCDate() + days)
  return day.toISOString().slice(0, 10)
}

async function askNetValues(
  { security, period, mode }: Subject,
  { before }: PageRange,
): Promise<BarPage> {
  const [name, years] = fundPeriods[period] ?? ['Day', 4]
  const until = before ? formatNumberTime(before.time, 'yyyy-MM-dd')! : todayYmd()
  // Ends the day before the oldest held bar, so that bar is not answered twice; the first page
  // ends yesterday.
  const EndDate = shifted(until, 0, -1)
  const { data } = await getFundKLineData({
    symbol: keyOf(security),
    BeginDate: shifted(before ? until : EndDate, -years, 0),
    EndDate,
    period: name,
    mode: subscriptionWays[mode],
  })
  const bars = readNetValues(answeredRecords(data.rows))
  // Only the daily series goes back page by page, until a page comes empty.
  return { bars, hasOlder: name === 'Day' && bars.length > 0 }
}

/** A page of one series, oldest first. Every page is asked for as the first one was. */
export const askPage = (subject: Subject, group: number | undefined, range: PageRange = {}) =>
  IsFund(subject.security) ? askNetValues(subject, range) : askCandles(subject, group, range)
