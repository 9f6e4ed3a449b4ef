import type { DayBar } from '@/components/analysis/useDayQuotes'
import { Period } from '@/components/quotes/charts/hub/periods'
import { isFigure } from '@/dictionaries/market/values'
import { joinPages } from '@/dictionaries/series/joinPages'
import { getKLineData } from '@/market_data/history/fetches'

export type Bar = Omit<DayBar, 'volume'>

const PAGE = 1000
/** Servers may leave out the day which a page is asked for, and damaged rows are dropped. */
const FULL_PAGE = PAGE - 50
const FORWARD_ADJUSTED = 1

async function fetchDailyKLine(symbol: string, date?: number): Promise<Bar[]> {
  const fields = 'high_px,low_px,close_px'
  const request = { symbol, date, fields, period: Period.Day, mode: FORWARD_ADJUSTED, count: PAGE }
  const rows = (await getKLineData(request)).data.candle[symbol] ?? []
  return (rows as [number, number, number, number][]).map(([day, high, low, close]) => ({
    date: day,
    high: isFigure(high) ? high : close,
    low: isFigure(low) ? low : close,
    close,
  }))
}

/** The days up to the newest, from `startDate` or before it. A history that begins later begins with the listing. */
export async function loadHistory(symbol: string, startDate: number): Promise<Bar[]> {
  const pages: Bar[][] = []
  for (let before: number | undefined; ;) {
    const page = await fetchDailyKLine(symbol, before)
    pages.unshift(page)
    const oldest = page[0]?.date
    if (page.length < FULL_PAGE || oldest! <= startDate || oldest === before) break
    before = oldest
  }
  return joinPages(pages, ({ date }) => date).filter(({ close }) => isFigure(close))
}

/** A history with the present day in its last bar, or behind it. */
export function withDay(bars: readonly Bar[], day?: Bar): readonly Bar[] {
  const last = bars.at(-1)
  if (!day || !last || day.date < last.date) return bars
  return day.date > last.date ? [...bars, day] : bars.with(-1, day)
}
