import { log } from '@/app_shell/utils/log'
import { failureText } from '@/app_shell/utils/failureText'
import { barFields } from '@/dictionaries/series/bars'
import { barsOf, type HistoryRow, rowsOf } from '@/dictionaries/series/rowsOf'
import { joinByTime } from '@/dictionaries/time/joinByTime'
import { queryInBody, quote } from '../requests/quote'
import { keepToday } from './ofToday'
import { requireData } from './soundReply'

const KLINE_FIELDS = Object.values(barFields).join()
const TREND_FIELDS =
  'min_time,last_px,avg_px,business_amount,business_balance,business_amount_am,index_rise_trend,index_fall_trend,amount'

/** Leaves out the members that nobody gave. */
const given = (record: Record<string, unknown>) =>
  Object.fromEntries(Object.entries(record).filter(([, value]) => value))

export interface KlineRequest {
  symbol: string
  period: number
  mode?: number
  /** Bars before (or after) this date, and minute. */
  date?: number | string
  minTime?: number | string
  /** All bars of a range: both or none. */
  start_date?: number | string
  end_date?: number | string
  count?: number
  get_type?: 'offset' | 'range'
  business_type?: number
  search_direction?: number
  fields?: string
}

export type KlineReply = Awaited<ReturnType<typeof quote.getKline>>

export async function getKLineData(request: KlineRequest): Promise<KlineReply> {
  const { symbol, period, mode, start_date, end_date, count = 1_000 } = request
  const isRange = request.get_type === 'range' || !!(start_date && end_date)
  const span = isRange
    ? { get_type: 'range', start_date, end_date }
    : {
        get_type: request.get_type ?? 'offset',
        data_count: count,
        ...given({
          date: request.date,
          min_time: request.minTime,
          search_direction: request.search_direction,
        }),
      }
  try {
    const reply = await quote.getKline({
      prod_code: symbol,
      candle_period: period,
      fields: request.fields ?? KLINE_FIELDS,
      candle_mode: mode,
      ...span,
      ...given({ business_type: request.business_type }),
    })
    return requireData(reply, 'candle')
  } catch (error) {
    log(`获取K线接口失败 错误信息：${failureText(error)}`, 'error')
    throw error
  }
}

export interface TrendRequest {
  symbol: string
  date?: number | string
  /** Trading days back. */
  dateOffset?: number
  fields?: string
}

/** The minutes of today, or of a day that is over. */
export async function getTrendData({
  symbol,
  date,
  dateOffset = 0,
  fields = TREND_FIELDS,
}: TrendRequest) {
  const isPast = !!date || dateOffset !== 0
  const parameters = {
    prod_code: symbol,
    fields,
    ...given({ date, date_offset: dateOffset }),
  }
  const reply = await (isPast ? quote.getTrend(parameters) : quote.getRealTrend(parameters))
  const trendData = requireData(reply, 'trend')
  if (!isPast) await keepToday(trendData.data.trend, symbol)
  return { trendData }
}

/** A leg of a spread asks as any other security does. */
export const getSpreadTrendData = getTrendData

type TickRequest = Record<string, unknown> & { prod_code: string }

/** Ticks of today. */
export async function getTickData(parameters: TickRequest) {
  try {
    const tickData = requireData(await quote.getTick(parameters), 'tick')
    await keepToday(tickData.data.tick, parameters.prod_code)
    return { tickData }
  } catch (error) {
    log(`获取Tick接口失败 错误信息：${failureText(error)}`, 'error')
    throw error
  }
}

/** All ticks of a day, by the calendar. */
export const getTicksOfDay = async (prod_code: string, date: number, business_type?: number) =>
  requireData(
    await quote.getTickRange({
      prod_code,
      start_date_time: `${date}000000`,
      end_date_time: `${date}235959`,
      fields: 'business_time,hq_px',
      ...given({ business_type }),
    }),
    'tick',
  ).data.tick

/** Repo ticks know no average: a second list has it. A trade gets the last one until its time. */
export async function getInterbankRepoTickData(parameters: TickRequest) {
  const [trades, averages] = await Promise.all([
    quote.getTick({ ...parameters, business_type: 1 }),
    quote.getTick({ ...parameters, business_type: 2, fields: 'business_time,hq_px' }),
  ])
  const { tick } = requireData(trades, 'tick').data
  const lists = [tick, requireData(averages, 'tick').data.tick].map((table) =>
    rowsOf(table, parameters.prod_code),
  )
  let average: number | undefined
  for (const { items } of joinByTime(lists, ([time]) => time)) {
    const [trade, mean] = items
    average = mean?.[1] ?? average
    if (average !== undefined) trade?.push(average)
  }
  tick.fields.push('avg_px')
  await keepToday(tick, parameters.prod_code)
  return { tickData: trades }
}

export interface FundKlineRequest {
  symbol: string
  BeginDate: string
  EndDate: string
  period: unknown
  mode: unknown
}

export const getFundKLineData = async (request: FundKlineRequest) =>
  requireData(
    await queryInBody({
      ApiName: 'FT.Fundamentals.Fund.MarketTrend',
      WriteType: 'json2',
      Compress: false,
      GilCode: request.symbol,
      BeginDate: request.BeginDate,
      EndDate: request.EndDate,
      TimePeriod: request.period,
      SubscriptionWay: request.mode,
      Sorts: [{ Sort: 'asc', Field: 'InfoDate' }],
    }),
  )

/** A page that is full may have older bars before it. */
const PAGE = 2_000

export interface KlineRangeRequest {
  symbol: string
  period: number
  startDate: number
  endDate: number
  mode?: number
  fields?: string
}

/** YYYYMMDD, also of bars within a day. */
const dateOf = (time: number) => Number(String(time).slice(0, 8))

/** All bars of a range, the oldest first, however many requests that takes. */
export async function getKLineDataByDateRange(request: KlineRangeRequest): Promise<HistoryRow[]> {
  const { symbol, period, startDate, endDate, mode = 1, fields = 'close_px' } = request
  let bars: HistoryRow[] = []
  let oldest = Infinity
  for (let end = endDate; ;) {
    const range = { get_type: 'range' as const, start_date: startDate, end_date: end }
    const { candle } = (await getKLineData({ symbol, period, mode, fields, ...range })).data
    const page = rowsOf(candle, symbol)
    // A day may lie on two pages, so that a page ends with bars that the one before began with.
    bars = [...barsOf(candle, symbol).filter(([time]) => time < oldest), ...bars]
    const [first = Infinity] = page[0] ?? []
    if (page.length < PAGE || first >= oldest) return bars
    oldest = first
    end = dateOf(first)
  }
}
