import type { StockCodeKey } from '@/contract/security'
import { getKLineData, getTrendData } from '@/market_data/history/fetches'
import { readBars, type KlineBar } from '../kline/bars'
import { Period } from '../hub/periods'
import { readMinutes, type DayEntry } from './entries'

const NOT_ADJUSTED = 0

/** A trading day of the past with its minutes. */
export interface PastDay extends Pick<KlineBar, 'date' | 'preclose' | 'open' | 'high' | 'low'> {
  minute: DayEntry[]
}

/** The trading days before a date, the newest first. */
export async function loadPastDays(
  key: string,
  security: StockCodeKey,
  { count, before }: { count: number; before: number },
): Promise<PastDay[]> {
  const reply = await getKLineData({
    symbol: key,
    period: Period.Day,
    mode: NOT_ADJUSTED,
    count: count + 1,
    date: before,
  })
  const days = readBars(reply.data.candle, key, security)
    .filter(({ date }) => date < before)
    .slice(-count)
    .reverse()
  return Promise.all(days.map((day) => loadDay(key, security, day)))
}

/** One more try keeps a load of ten days from failing for one of them. */
async function loadDay(key: string, security: StockCodeKey, day: KlineBar): Promise<PastDay> {
  const ask = () => getTrendData({ symbol: key, date: day.date })
  const { trendData } = await ask().catch(ask)
  const { date, preclose, open, high, low } = day
  const minute = readMinutes(trendData.data.trend, key, security, preclose)
  return { date, preclose, open, high, low, minute }
}
