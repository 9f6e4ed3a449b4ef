import { fundPeriods, subscriptionWays } from '@/components/quotes/charts/kline/netValues'
import type { StockCodeKey } from '@/contract/security'
import { keyOf } from '@/dictionaries/identity/securities'
import { IsFund } from '@/dictionaries/market/recordTests'
import { formatNumberTime, todayYmd } from '@/dictionaries/time/dates'
import { getBarRows } from '@/market_data/history/bars'
import { getFundKLineData } from '@/market_data/history/fetches'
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
  count?: number
}

export const DAYS = 6
const PAGE = 1_000

async function askCandles(
  { security, period, mode }: Subject,
  group: number | undefined,
  { before, count = PAGE }: PageRange,
): Promise<BarPage> {
  const symbol = keyOf(security)
  const anchor = before && { date: dateOf(before), minTime: String(before.time).slice(8) }
  const rows = await getBarRows({ symbol, period, mode, count, business_type: group, ...anchor })
  const bars = rows.map(readBar)
  return { bars, hasOlder: bars.length >= count }
}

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
  const EndDate = shifted(until, 0, -1)
  const { data } = await getFundKLineData({
    symbol: keyOf(security),
    BeginDate: shifted(before ? until : EndDate, -years, 0),
    EndDate,
    period: name,
    mode: subscriptionWays[mode],
  })
  const bars = readNetValues(answeredRecords(data.rows))
  return { bars, hasOlder: name === 'Day' && bars.length > 0 }
}

/** A page of one series, oldest first. Every page is asked for as the first one was. */
export const askPage = (subject: Subject, group: number | undefined, range: PageRange = {}) =>
  IsFund(subject.security) ? askNetValues(subject, range) : askCandles(subject, group, range)
