import dayjs from 'dayjs'
import {
  SpreadChartType,
  type SpreadDataPacket,
  type SpreadDayPacket,
  type SpreadPoint,
} from '@/chart_engine'
import type { PriceDiffPoint, PriceDiffRecord, SpreadQuery } from '@/contract/spreads'
import { keyOf } from '@/dictionaries/identity/securities'
import { isFigure } from '@/dictionaries/market/values'
import { Timeline } from '@/dictionaries/series/align'
import { splitDays } from '@/dictionaries/series/mergeSessions'
import {
  minutesPassed,
  tradingDay,
  type TradeSection,
  type TradingDay,
} from '@/dictionaries/time/sessions'
import { DAILY, securitiesOf, type SpreadConfig } from './config'

export const chartTypeOf = ({ tabType }: SpreadConfig) =>
  tabType === DAILY ? SpreadChartType.Days : SpreadChartType.Minutes

/** Counts in thousandths, without what multiplying leaves behind: 1.1 is 1100. */
const thousandths = (value: number) => Number((value * 1000).toFixed(2))

export const queryOf = (config: SpreadConfig, code: string): SpreadQuery => ({
  prod_code: code,
  code,
  qsp_query_type: chartTypeOf(config),
  underlying_prod_code: securitiesOf(config).map(keyOf) as [string, string],
  qsp_long_coefficient: thousandths(config.multiW),
  qsp_long_const_value: thousandths(config.multiC),
  qsp_short_coefficient: thousandths(config.shortW),
  qsp_short_const_value: thousandths(config.shortC),
  qsp_long_price_type: config.multiPriceType,
  qsp_short_price_type: config.shortPriceType,
  qsp_calc_model: config.calculateType,
  qsp_currency_unit: config.CNYType ? 1 : 0,
  qsp_time_type: config.timelineType === Timeline.Union ? 2 : 1,
  qsp_period_value: config.tabType,
  qsp_date_range_type: config.dateRangeType,
  start_date: Number(config.startDate),
  end_date: Number(config.endDate),
})

/** The time is YYYYMMDD or YYYYMMDDHHMM. */
export function spreadPoint(
  time: number,
  price: number,
  priceStr: string,
  [Data1, Data2]: (number | undefined)[],
): SpreadPoint {
  const DateTime = String(time).replace(/^(\d{8})(\d{4})$/, '$1 $2')
  return { Time: time, Date: time, DateTime, price, Close: price, priceStr, Data1, Data2 }
}

/** Leaves out points that lack a value or a time: one of them would cost the chart its scale, or its days. */
export function withSoundPoints(record: PriceDiffRecord, chartType: number): PriceDiffRecord {
  const isSound = (row?: PriceDiffPoint) =>
    isFigure(row?.qsp_value) &&
    row.date > 0 &&
    (chartType === SpreadChartType.Days || Number(row.data_timestamp ?? NaN) >= 0)
  return { ...record, trend_grp: record.trend_grp?.filter(isSound) }
}

function pointOf(row: PriceDiffPoint, chartType: number) {
  const isDay = chartType === SpreadChartType.Days
  const time = isDay ? Number(row.date) : row.date * 10_000 + Number(row.data_timestamp ?? 0)
  return spreadPoint(time, row.qsp_value, String(row.qsp_value), [
    row.qsp_long_close_price || row.qsp_long_open_price,
    row.qsp_short_close_price || row.qsp_short_open_price,
  ])
}

/** A day that begins the evening before bears the date of its end. */
export const dayPacket = (dataArray: SpreadPoint[], px_precision: number): SpreadDayPacket => ({
  date: String(dataArray.at(-1)?.Date ?? '').slice(0, 8),
  dataArray,
  count: dataArray.length,
  px_precision,
})

/** Days, from Sunday on. */
const TO_NEXT_WEEKDAY = [1, 1, 1, 1, 1, 3, 2]

/** In the evening, a new trading day still has the date of the one before. Nights are only traded before such a day. */
function withOwnDate([newest, ...older]: SpreadDayPacket[]): SpreadDayPacket[] {
  if (newest!.date !== older[0]?.date) return [newest!, ...older]
  const evening = dayjs(newest!.date)
  const date = evening.add(TO_NEXT_WEEKDAY[evening.day()]!, 'day').format('YYYYMMDD')
  return [{ ...newest!, date }, ...older]
}

/** The points of an answer by trading day, the newest day first; daily values are one packet. */
export function daysOf(
  rows: readonly PriceDiffPoint[],
  chartType: number,
  sections: readonly TradeSection[],
  precision: number,
): SpreadDayPacket[] {
  if (!rows.length) return []
  const points = rows.map((row) => pointOf(row, chartType))
  const isDaily = chartType === SpreadChartType.Days
  const days = isDaily ? [points] : splitDays(points, sections, ({ Time }) => Time % 10_000)
  return withOwnDate(days.reverse().map((day) => dayPacket(day, precision)))
}

/**
 * How a point follows the newest one. Minutes go by their place in the trading day, whose evening bears its date or the
 * one before: it may seem later than its morning.
 */
function stepTo(point: SpreadPoint, newest: SpreadPoint, axis?: TradingDay) {
  const [time, last] = [point.Time, newest.Time]
  const placeOf = (stamp: number) => (axis ? minutesPassed(axis, stamp % 10_000) : 0)
  const minutes = placeOf(time) - placeOf(last)
  if (minutes > 0 && Math.floor(time / 10_000) >= Math.floor(last / 10_000)) return 'later'
  if (time <= last) return time < last ? 'older' : 'same'
  return minutes < 0 ? 'newDay' : 'later'
}

/**
 * Pushed points replace the newest one, or follow it. Older ones are left out. Answers nothing where they begin a new
 * trading day, which is to be asked for.
 */
export function withPushed(
  packet: SpreadDataPacket,
  rows: readonly PriceDiffPoint[],
  chartType: number,
  sections: readonly TradeSection[],
): SpreadDataPacket | undefined {
  const axis = chartType === SpreadChartType.Days ? undefined : tradingDay(sections)
  const [newest, ...older] = packet.data ?? []
  const points = [...(newest?.dataArray ?? [])]
  for (const point of rows.map((row) => pointOf(row, chartType))) {
    const last = points.at(-1)
    const step = last ? stepTo(point, last, axis) : 'later'
    if (step === 'newDay') return undefined
    if (step === 'older') continue
    if (step === 'same') points.pop()
    points.push(point)
  }
  if (!points.length) return packet
  return { ...packet, data: withOwnDate([dayPacket(points, packet.precision), ...older]) }
}

/** The oldest first. */
export const pointsOf = ({ data = [] }: SpreadDataPacket) =>
  ([] as SpreadPoint[]).concat(...data.map(({ dataArray }) => dataArray).reverse())
