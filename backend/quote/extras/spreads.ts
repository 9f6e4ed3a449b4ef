import { calendarOf, dateOfDay, dayOfDate } from '../../market/calendar'
import { regionOf, unitOf } from '../../market/closes'
import type { Security } from '../../market/security'
import { trends } from '../day'
import { round } from '../numbers'
import type { QuoteSource } from '../source'

/** What a terminal asks about the price difference of two securities. */
export interface SpreadQuery {
  prod_code: string
  /** 1 minutes, 2 days. */
  qsp_query_type: number
  underlying_prod_code: [long: string, short: string]
  /** Coefficients and constants are given in thousandths. */
  qsp_long_coefficient: number
  qsp_long_const_value: number
  qsp_short_coefficient: number
  qsp_short_const_value: number
  /** 1 difference, 2 ratio. */
  qsp_calc_model: number
  /** Trading days of minutes. */
  qsp_period_value: number
  start_date: number
  end_date: number
}

interface Point {
  date: number
  /** HHMM, of minutes. */
  data_timestamp?: number
  qsp_value: number
  qsp_long_close_price: number
  qsp_short_close_price: number
}

/** Prices by time: YYYYMMDD or YYYYMMDDHHMM. */
type Series = Map<number, number>

function daySeries(source: QuoteSource, security: Security, from: number, to: number): Series {
  const { days, indexAt } = calendarOf(regionOf(security))
  const today = source.market.moment(security).dayIndex
  const series: Series = new Map()
  const first = Math.max(source.market.closes.listingIndex(security), indexAt(dayOfDate(from)))
  for (let day = first; day <= Math.min(today, indexAt(dayOfDate(to))); day++) {
    const bar = source.bars.dayBar(security, day)
    if (bar) series.set(dateOfDay(days[day]!), bar.close / unitOf(security))
  }
  return series
}

function minuteSeries(source: QuoteSource, key: string, days: number): Series {
  const series: Series = new Map()
  for (let back = days - 1; back >= 0; back--) {
    const params = { prod_code: key, fields: 'last_px', date_offset: back }
    for (const [time, price] of (trends(source, params, false)[key] ?? []) as number[][]) {
      series.set(time!, price!)
    }
  }
  return series
}

/** Figures that describe where a series stands now. */
function statistics(points: Point[]) {
  const last = points.at(-1)
  if (!last) return {}
  const values = points.map(({ qsp_value }) => qsp_value)
  const sorted = [...values].sort((a, b) => a - b)
  const mean = values.reduce((sum, value) => sum + value, 0) / values.length
  const deviation = Math.sqrt(
    values.reduce((sum, value) => sum + (value - mean) ** 2, 0) / values.length,
  )
  const [low, high] = [sorted[0]!, sorted.at(-1)!]
  const timeOf = (value: number) => {
    const { date, data_timestamp } = points[values.indexOf(value)]!
    return data_timestamp === undefined ? date : date * 10_000 + data_timestamp
  }
  return {
    qsp_avg_value: mean,
    qsp_min_value: sorted[sorted.length >> 1],
    qsp_md_value: last.qsp_value - mean,
    qsp_percent_value:
      (sorted.filter((value) => value <= last.qsp_value).length / sorted.length) * 100,
    qsp_std_value: deviation,
    qsp_md_std_value: deviation ? (last.qsp_value - mean) / deviation : 0,
    qsp_high_value: high,
    qsp_high_value_date: timeOf(high),
    qsp_low_value: low,
    qsp_low_value_date: timeOf(low),
  }
}

/** The series of a spread at the times that both securities have, with its statistics. */
export function spreadOf(source: QuoteSource, query: SpreadQuery) {
  const legs = query.underlying_prod_code.map((key) => source.market.universe.find(key))
  const isDaily = query.qsp_query_type === 2
  const [long, short] = legs.map((security, leg) => {
    if (!security) return new Map<number, number>()
    return isDaily
      ? daySeries(source, security, query.start_date, query.end_date)
      : minuteSeries(source, query.underlying_prod_code[leg]!, Math.max(1, query.qsp_period_value))
  })

  const points = [...long!].flatMap(([time, longPrice]): Point[] => {
    const shortPrice = short!.get(time)
    if (shortPrice === undefined) return []
    const a = (longPrice * query.qsp_long_coefficient + query.qsp_long_const_value) / 1000
    const b = (shortPrice * query.qsp_short_coefficient + query.qsp_short_const_value) / 1000
    const value = round(query.qsp_calc_model === 2 ? a / (b || 1) : a - b, 6)
    const prices = { qsp_long_close_price: longPrice, qsp_short_close_price: shortPrice }
    return isDaily
      ? [{ date: time, qsp_value: value, ...prices }]
      : [
          {
            date: Math.floor(time / 10_000),
            data_timestamp: time % 10_000,
            qsp_value: value,
            ...prices,
          },
        ]
  })
  return { trend_grp: points, ...statistics(points) }
}
