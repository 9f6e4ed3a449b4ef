/*
 * Loads the prices of a spread's legs, as minutes of one trading day or as rows of days. Stamps of
 * minutes become running counts since 1970, so differences stay plain subtraction across midnight.
 * For a past day the long leg fixes the date by which the short one is asked for.
 */
import type { TimedPrice } from '@/dictionaries/series/align'
import { rowsOf } from '@/dictionaries/series/rowsOf'
import { timeToMinutes } from '@/dictionaries/time/sessions'
import { getBarRows } from '@/market_data/history/bars'
import { getSpreadTrendData, type TrendRequest } from '@/market_data/history/fetches'
import { sessionsOf } from '../sessions'

/** The minutes of both legs on one trading day, each on its own clock, in minutes since 1970. */
export type LegMinutes = [long: TimedPrice[], short: TimedPrice[]]

export type DayRow = [date: number, close: number, settlement?: number]

/** Minutes since 1970 at YYYYMMDDHHMM. */
function minuteOfStamp(stamp: number) {
  // Cuts two digits out of the stamp: for 202612242357 the units 1e6 and 1e4 give 12 and 24. The
  // month is then lowered by one because `Date.UTC` counts months from 0.
  const part = (unit: number) => Math.floor(stamp / unit) % 100
  const day = Date.UTC(Math.floor(stamp / 1e8), part(1e6) - 1, part(1e4))
  return day / 60_000 + timeToMinutes(stamp % 10_000)
}

/** YYYYMMDDHHMM */
export const stampOfMinute = (minute: number) =>
  Number(new Date(minute * 60_000).toISOString().replace(/\D/g, '').slice(0, 12))

const dateOf = ([minute]: TimedPrice) => Math.floor(stampOfMinute(minute) / 10_000)

async function minutesOf(request: TrendRequest): Promise<TimedPrice[]> {
  const { trendData } = await getSpreadTrendData({ ...request, fields: 'last_px' })
  return rowsOf(trendData.data.trend, request.symbol).flatMap(([stamp, price]): TimedPrice[] =>
    price === undefined ? [] : [[minuteOfStamp(stamp), price]],
  )
}

/** The long leg's day, so many days before its newest, and the short leg's of that date or the last before it. */
export async function getSingleDayTrendData(
  symbol1: string,
  symbol2: string,
  dateOffset: number,
): Promise<LegMinutes> {
  const long = await minutesOf({ symbol: symbol1, dateOffset })
  if (!long.length) return [long, await minutesOf({ symbol: symbol2, dateOffset })]
  const sessions = await sessionsOf(symbol1)
  // Where the first session opens later on the clock than the last, as 2100 against 1000, the day
  // starts on an earlier evening, so its date is read from the last row instead of the first.
  const beginsAtNight = sessions[0]!.open_time > sessions.at(-1)!.open_time
  const date = dateOf(long.at(beginsAtNight ? -1 : 0)!)
  const short = await minutesOf({ symbol: symbol2, ...(dateOffset !== 0 && { date }) })
  // A short leg without rows is returned as it is, with no second request.
  const isLater = short[0] && dateOf(short[0]) > date
  return [long, isLater ? await minutesOf({ symbol: symbol2, date, dateOffset: -1 }) : short]
}

export async function getDayRows(symbol: string, start_date?: string, end_date?: string) {
  const range = { get_type: 'range' as const, start_date, end_date }
  const fields = 'close_px,settlement'
  return (await getBarRows({ symbol, period: 6, mode: 1, fields, ...range })) as unknown as DayRow[]
}
