import type { DayBar } from '@/components/analysis/useDayQuotes'
import { Period } from '@/components/quotes/charts/hub/periods'
import { isFigure } from '@/dictionaries/market/values'
import { AddYearsClamped, TodayRangeNumber } from '@/dictionaries/time/ranges'
import { getKLineDataByDateRange } from '@/market_data/history/fetches'

export type Bar = Omit<DayBar, 'volume'>

const fetchDailyKLine = (symbol: string, startDate: number) =>
  getKLineDataByDateRange({
    symbol,
    period: Period.Day,
    startDate,
    endDate: TodayRangeNumber(),
    fields: 'high_px,low_px,close_px',
  }) as Promise<[number, number, number, number][]>

/** The days since a date, and a year before it: until a share that rests trades again, it stands at its last close. */
export async function loadHistory(symbol: string, startDate: number): Promise<Bar[]> {
  const rows = await fetchDailyKLine(symbol, AddYearsClamped(startDate, -1))
  return rows
    .filter(([, , , close]) => isFigure(close))
    .map(([date, high, low, close]) => ({
      date,
      high: isFigure(high) ? high : close,
      low: isFigure(low) ? low : close,
      close,
    }))
}

/** A history with the present day in its last bar, or behind it. */
export function withDay(bars: readonly Bar[], day?: Bar): readonly Bar[] {
  const last = bars.at(-1)
  if (!day || !last || day.date < last.date) return bars
  return day.date > last.date ? [...bars, day] : bars.with(-1, day)
}
