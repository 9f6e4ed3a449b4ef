import type { StockCodeKey } from '@/contract/security'
import type { KlineBar } from '@/dictionaries/series/bars'
import { getBars } from '@/market_data/history/bars'
import { getTrendData } from '@/market_data/history/fetches'
import { Period } from '../hub/periods'
import { readMinutes, type DayEntry } from './entries'

const NOT_ADJUSTED = 0

/** A trading day of the past with its minutes. */
export interface PastDay extends Pick<KlineBar, 'date' | 'yclose' | 'open' | 'high' | 'low'> {
  minute: DayEntry[]
}

export interface PastDays {
  /** The newest first. */
  days: PastDay[]
  /** Asks again for each day that did not come. */
  missing: (() => Promise<PastDay>)[]
}

/** The trading days before a date, if need be since another one. One that fails takes none of the others with it. */
export async function loadPastDays(
  key: string,
  security: StockCodeKey,
  { count, before, since = 0 }: { count: number; before: number; since?: number },
): Promise<PastDays> {
  const page = { mode: NOT_ADJUSTED, count: count + 1, date: before }
  const bars = await getBars(security, { symbol: key, period: Period.Day, ...page })
  const loads = bars
    .filter(({ date }) => date >= since && date < before)
    .slice(-count)
    .reverse()
    .map((day) => () => loadDay(key, security, day))
  const answers = await Promise.allSettled(loads.map((load) => load()))
  return {
    days: answers.flatMap((answer) => (answer.status === 'fulfilled' ? [answer.value] : [])),
    missing: loads.filter((_, i) => answers[i]!.status === 'rejected'),
  }
}

async function loadDay(key: string, security: StockCodeKey, day: KlineBar): Promise<PastDay> {
  const { trendData } = await getTrendData({ symbol: key, date: day.date })
  const { date, yclose, open, high, low } = day
  const minute = readMinutes(trendData.data.trend, key, security, yclose)
  return { date, yclose, open, high, low, minute }
}
