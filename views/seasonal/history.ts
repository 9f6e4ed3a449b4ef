import type { DayBar } from '@/components/analysis/useDayQuotes'
import { Period } from '@/components/quotes/charts/hub/periods'
import { AddYearsClamped, TodayRangeNumber } from '@/dictionaries/time/ranges'
import { getKLineDataByDateRange } from '@/market_data/history/fetches'

export type Bar = Omit<DayBar, 'volume'>

/** The days since a date, and a year before it: until a share that rests trades again, it stands at its last close. */
export async function loadHistory(symbol: string, startDate: number): Promise<Bar[]> {
  const rows = await getKLineDataByDateRange({
    symbol,
    period: Period.Day,
    startDate: AddYearsClamped(startDate, -1),
    endDate: TodayRangeNumber(),
    fields: 'high_px,low_px,close_px',
  })
  return rows.map(([date, high, low, close]) => ({ date, high, low, close }) as Bar)
}

/** A history with the present day in its last bar, or behind it. */
export function withDay(bars: readonly Bar[], day?: Bar): readonly Bar[] {
  const last = bars.at(-1)
  if (!day || !last || day.date < last.date) return bars
  return day.date > last.date ? [...bars, day] : bars.with(-1, day)
}
